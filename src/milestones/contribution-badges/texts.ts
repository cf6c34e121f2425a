import { type ContribBadge, type FamilyBadges } from '@/api/wire/contributions';
import { type UiStrings } from '@/strings';

import { type ContribSeries, isOnceKey, isTitleKey, TITLE_BADGES } from './rules';

type Progress = Pick<FamilyBadges, 'guide_near' | 'allround' | 'tiers'>;

/**
 * How many other families must have used a book for `c_guide`, and how many kinds of contributions
 * `c_allround` takes, if the service hasn't said so.
 */
const GUIDE_FAMILIES = 20;
const ALLROUND_KINDS = 4;

const isSeries = (table: object, key: string): key is ContribSeries => Object.hasOwn(table, key);

/** The name of a badge; empty for one that only a newer version of the app knows. */
export function contribTitle(
  { contribBadges: t }: UiStrings,
  { key, tier }: Pick<ContribBadge, 'key' | 'tier'>,
): string {
  if (isOnceKey(key)) return t.once[key];
  return isSeries(t.title, key) ? t.title[key](tier ?? 0) : '';
}

function howFrom(
  table: UiStrings['contribBadges']['how' | 'shareHow'],
  key: string,
  tier: number | null | undefined,
  of: Progress | null,
): string {
  if (isTitleKey(key)) {
    const { series, tier: step } = TITLE_BADGES[key];
    return table[series](step);
  }
  switch (key) {
    case 'c_safety':
    case 'c_idea':
    case 'c_founder':
      return table[key];
    case 'c_guide':
      return table.c_guide(of?.guide_near?.need ?? GUIDE_FAMILIES);
    case 'c_allround':
      return table.c_allround(of?.allround.need ?? ALLROUND_KINDS);
  }
  return isSeries(table, key) ? table[key](tier ?? of?.tiers[key]?.[0] ?? 1) : '';
}

/** How a badge is earned, in words for the family itself. */
export const contribHow = (
  { contribBadges: t }: UiStrings,
  key: string,
  tier?: number | null,
  of: Progress | null = null,
): string => howFrom(t.how, key, tier, of);

/** How a badge is earned, in words for others, on a shared card. */
export const contribShareHow = (
  { contribBadges: t }: UiStrings,
  key: string,
  tier?: number | null,
): string => howFrom(t.shareHow, key, tier, null);
