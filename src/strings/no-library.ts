/*
 * Holds the messages for a shelf that can't be opened, and for one that came back after trouble.
 * The four states elsewhere, asleep, insecure and closed share one shape of title, body and again,
 * so one screen can show whichever applies. The entries mended and unsaved are short notices, each
 * with a longer text under the same name plus Detail.
 */
import { type Texts } from './texts';

/** Why there are no books to be seen, and what can be done about it. */
export const noLibraryZh = {
  elsewhere: {
    title: '蓝鹊小屋已在另一个标签页打开',
    body: '一次只能在一个标签页里使用，这样你家的记录才不会乱。先关掉那一个，再回来这里。',
    again: '在这里打开',
  },
  asleep: {
    title: '先关掉另一个标签页',
    body: '它正在休息，你家的书架还在它那儿。关掉它，再回来这里。',
    again: '再试一次',
  },
  insecure: {
    title: '请用 https 开头的网址打开',
    body: '浏览器只在 https 开头的网址下保存你家的书架。这样的网址，请向管理这个服务的人要。',
    again: '再试一次',
  },
  closed: {
    title: '打不开你家的书架',
    body: '书架和记录要存在这台设备上，现在存不了。如果开着浏览器的无痕窗口，请换成普通窗口；如果浏览器禁用了 Cookie，请为这个网址允许；否则看看存储空间是不是满了。',
    again: '再试一次',
  },
  mended: '书架已修复',
  mendedDetail:
    '这台设备上的书架数据坏了。还没同步的改动，能读出来的都留下了；其余的从服务器取回。',
  unsaved: '刚才的记录可能没存上',
  unsavedDetail:
    '页面放得太久，浏览器关掉了你家的书架，蓝鹊小屋只好重新打开。请看看刚才记的还在不在。',
};

/**
 * The three texts under elsewhere also stand word for word in otherTabEn, as the Chinese ones do
 * in otherTabZh, so a change here belongs there too. Only elsewhere offers to open the app here;
 * the other states offer another try.
 */
export const noLibraryEn: Texts<typeof noLibraryZh> = {
  elsewhere: {
    title: 'Wrenfold is open in another tab',
    body: 'One tab at a time keeps your family’s records in order. Close the other one, then come back here.',
    again: 'Open it here',
  },
  asleep: {
    title: 'Close the other tab first',
    body: 'It is asleep and still holds your family’s shelf. Close it, then come back here.',
    again: 'Try again',
  },
  insecure: {
    title: 'Open Wrenfold through https',
    body: 'Browsers keep your family’s books only at an address that begins with https. Whoever runs the service can give it one.',
    again: 'Try again',
  },
  closed: {
    title: 'Your shelf can’t be opened',
    body: 'Wrenfold keeps your family’s books on this device, and can’t do so right now. If this is a private window, use an ordinary one; if the browser blocks cookies, allow them for this address; otherwise see whether the device is full.',
    again: 'Try again',
  },
  mended: 'Your shelf was restored',
  mendedDetail:
    'Its data on this device was damaged. Changes that were not synced yet were kept as far as they could be read; everything else comes back from the service.',
  unsaved: 'Last entry may be lost',
  unsavedDetail:
    'This page had rested for so long that the browser closed your shelf, and Wrenfold had to start again. Please see whether your last entry is there.',
};
