import { ageMonthsAt } from '@/lib/day';
import { listenerSet } from '@/lib/signal';
import { type Child, listChildren } from '@/store/children';
import { kvGet, kvSet } from '@/store/kv';

const CURRENT = 'current_child_id';
/** By how many years a child may miss a book's age range and still fit. */
export const AGE_SLACK = 0.5;
export const SCHOOL_AGE_MONTHS = 84;
export const ADVANCED_PLAN_MONTHS = 72;

const listeners = listenerSet<[childId: string]>();

/** Calls the listener whenever a child is chosen, but not at the beginning. */
export const subscribeCurrentChild = listeners.add;

/** The child that the app shows: the chosen one, or the first. */
export async function getCurrentChild(): Promise<Child | null> {
  const [chosen, children] = await Promise.all([kvGet(CURRENT), listChildren()]);
  return children.find(({ id }) => id === chosen) ?? children[0] ?? null;
}

export const getCurrentChildId = async (): Promise<string | null> =>
  (await getCurrentChild())?.id ?? null;

export async function setCurrentChildId(childId: string): Promise<void> {
  await kvSet(CURRENT, childId);
  listeners.call(childId);
}

/**
 * Where nobody has chosen a child, or the chosen one is gone, makes the first one the choice. Otherwise
 * the app would go over to a sibling, and log its readings, once the other parent changes the order of
 * the children.
 */
export async function keepFirstChild(): Promise<void> {
  const [chosen, children] = await Promise.all([kvGet(CURRENT), listChildren()]);
  const isThere = children.some(({ id }) => id === chosen);
  if (children[0] && !isThere) await kvSet(CURRENT, children[0].id);
}

type Birthday = string | null | undefined;

export const ageMonths = (birthday: Birthday): number | null => ageMonthsAt(birthday);

export function formatAgeMonths(months: number, lang = 'zh'): string {
  const years = Math.floor(months / 12);
  const rest = months % 12;
  if (lang !== 'en') return rest ? `${years}岁${rest}个月` : `${years}岁`;
  if (!years) return `${rest} mo`;
  return rest ? `${years}y ${rest}m` : `${years} yr`;
}

/** The child's age as a text, today or on the day `at`. */
export function formatAge(birthday: Birthday, lang = 'zh', at?: Date): string | null {
  const months = ageMonthsAt(birthday, at);
  return months === null ? null : formatAgeMonths(months, lang);
}

type Aged = { birthday: Birthday } | null | undefined;

export const childAgeKnown = (child: Aged): boolean => ageMonths(child?.birthday) !== null;

export type AgeFit = 'unknown' | 'young' | 'old' | 'fit';

/** Whether a child is too young or too old for an age range in years, or fits. */
export function ageFit(child: Aged, min: number, max: number): AgeFit {
  const months = ageMonths(child?.birthday);
  if (months === null) return 'unknown';
  const years = months / 12;
  if (years < min - AGE_SLACK) return 'young';
  return years > max + AGE_SLACK ? 'old' : 'fit';
}

const isAtLeast = (birthday: Birthday, least: number) => (ageMonths(birthday) ?? -1) >= least;

export const isSchoolAge = (birthday: Birthday): boolean => isAtLeast(birthday, SCHOOL_AGE_MONTHS);
export const canUseAdvancedPlan = (birthday: Birthday): boolean =>
  isAtLeast(birthday, ADVANCED_PLAN_MONTHS);
export const usesAdvancedPlan = (style: string | null | undefined): boolean => style === 'school';
