/*
 * Words the title of an unbuilt page in both languages.
 */
import { type Texts } from './texts';

export const unbuiltZh = { title: '这一页还没盖好' };

export const unbuiltEn: Texts<typeof unbuiltZh> = { title: 'This page isn’t built yet' };
