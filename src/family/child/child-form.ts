import { Limits } from '@/constants/limits';
import { parseYmd } from '@/lib/day';
import { clampWidth } from '@/lib/text-width';
import { type Child, type ChildProfile } from '@/store/children';

import { type OwnPhoto } from './own-photo';

export type AvatarChange = OwnPhoto | 'remove' | null;

/** A child's profile as the user is editing it. */
export interface ChildForm extends ChildProfile {
  avatar: AvatarChange;
}

export const formOf = (child: Child | null): ChildForm => ({
  name: child?.name ?? '',
  birthday: child?.birthday ?? null,
  gender: child?.gender ?? null,
  avatar: null,
});

/**
 * Cuts a name that is too long. One with Latin letters stays whole until it is saved: they may be
 * pinyin, from which the keyboard is still composing a Chinese character. If they were cut, letters
 * would stay in the name instead of that character.
 */
export const typedName = (text: string): string =>
  /[a-z]/i.test(text) ? text : clampWidth(text, Limits.childNameWidth);

export const savedName = (text: string): string =>
  clampWidth(text.trim(), Limits.childNameWidth).trim();

/**
 * The birthday at noon, so that no time zone moves it to another day; null for a text that is no
 * date.
 */
export function birthdayDate(birthday: string | null): Date | null {
  const [year, month, day] = parseYmd(birthday) ?? [];
  return year && month && day ? new Date(year, month - 1, day, 12) : null;
}

/** The photo that the form shows; null if there is none. */
export function shownAvatar(change: AvatarChange, child: Child | null): string | null {
  if (change === 'remove') return null;
  return change?.uri ?? child?.avatar_url ?? null;
}

/** The change to save when the user removes the photo: none if no photo was saved before. */
export const withoutAvatar = (child: Child | null): AvatarChange =>
  child?.avatar_url ? 'remove' : null;
