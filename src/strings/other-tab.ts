/*
 * Holds the message shown when the app is already open in another tab, in Chinese and in English.
 */
import { type Texts } from './texts';

export const otherTabZh = {
  title: '蓝鹊小屋已在另一个标签页打开',
  body: '一次只能在一个标签页里使用，这样你家的记录才不会乱。先关掉那一个，再回来这里。',
  again: '在这里打开',
};

export const otherTabEn: Texts<typeof otherTabZh> = {
  title: 'Wrenfold is open in another tab',
  body: 'One tab at a time keeps your family’s records in order. Close the other one, then come back here.',
  again: 'Open it here',
};
