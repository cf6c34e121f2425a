import { Limits } from '@/constants/limits';
import { parseYmd } from '@/lib/day';
import { clampWidth } from '@/lib/text-width';
import { type Child } from '@/store/children';

import { type OwnPhoto } from './own-photo';

export type AvatarChange = OwnPhoto | 'remove' | null;

/** What is being typed. */
export interface ChildForm {
  name: string;
  birthday: string | null;
  gender: Child['gender'];
  avatar: AvatarChange;
}

export const formOf = (child: Child | null): ChildForm => ({
  name: child?.name ?? '',
  birthday: child?.birthday ?? null,
  gender: child?.gender ?? null,
  avatar: null,
});

/** While a Latin name is typed, nothing of it is cut off; saving does that. */
export const typedName = (text: string): string =>
  /[a-z]/i.test(text) ? text : clampWidth(text, Limits.childNameWidth);

export const savedName = (text: string): string =>
  clampWidth(text.trim(), Limits.childNameWidth).trim();

/** The day at noon, which no time zone moves to another one; null for what is no day. */
export function birthdayDate(birthday: string | null): Date | null {
  const [year, month, day] = parseYmd(birthday) ?? [];
  return year && month && day ? new Date(year, month - 1, day, 12) : null;
}

/** The picture that the form shows; null where an initial stands. */
export function shownAvatar(change: AvatarChange, child: Child | null): string | null {
  if (change === 'remove') return null;
  return change?.uri ?? child?.avatar_url ?? null;
}

/** Taking away a photo that was only picked leaves the saved one to be taken away too, if any. */
export const withoutAvatar = (child: Child | null): AvatarChange =>
  child?.avatar_url ? 'remove' : null;
