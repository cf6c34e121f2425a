import { type ContribBadge, type FamilyBadges } from '@/api/wire/contributions';

import { artKey } from '../badge';
import { BADGE_ART } from '../badge-art';

/** What a family does for the shared catalogue, in the order in which it is shown. */
export const ACTION_ORDER = [
  'c_first',
  'c_covers',
  'c_named',
  'c_fixes',
  'c_pages',
  'c_notes',
  'c_volumes',
] as const;

/** `c_reach` counts the other families that were helped. It is a series too, but shown apart. */
export type ContribSeries = (typeof ACTION_ORDER)[number] | 'c_reach';

const CONTRIB_ONCE_KEYS = ['c_safety', 'c_guide', 'c_allround', 'c_idea', 'c_founder'] as const;
export type ContribOnceKey = (typeof CONTRIB_ONCE_KEYS)[number];

/** Names of honour that come with a high step of a series. */
export const TITLE_BADGES = {
  c_title_first: { series: 'c_first', tier: 500 },
  c_title_named: { series: 'c_named', tier: 50 },
  c_title_covers: { series: 'c_covers', tier: 50 },
  c_title_fixes: { series: 'c_fixes', tier: 50 },
  c_title_pages: { series: 'c_pages', tier: 50 },
  c_title_volumes: { series: 'c_volumes', tier: 50 },
} as const satisfies Record<string, { series: ContribSeries; tier: number }>;

export type TitleKey = keyof typeof TITLE_BADGES;

export const contribArtKey = artKey;

export const isTitleKey = (key: string): key is TitleKey => key.startsWith('c_title_');
export const isOnceKey = (key: string): key is ContribOnceKey | TitleKey =>
  isTitleKey(key) || (CONTRIB_ONCE_KEYS as readonly string[]).includes(key);

/** The titles that this version of the app has a picture of. */
export const readyTitles = (): TitleKey[] =>
  (Object.keys(TITLE_BADGES) as TitleKey[]).filter((key) => BADGE_ART[key]);

/**
 * Puts each title before the badge that it comes with. Only the phone decides on titles: those that
 * the service sends are left out.
 */
export function withTitles(badges: ContribBadge[]): ContribBadge[] {
  const titles = readyTitles();
  return badges
    .filter(({ key }) => !isTitleKey(key))
    .flatMap((badge) => {
      const title = titles.find((key) => {
        const { series, tier } = TITLE_BADGES[key];
        return series === badge.key && tier === badge.tier;
      });
      return title ? [{ ...badge, id: title, key: title, tier: null }, badge] : [badge];
    });
}

const descending = (a: string, b: string) => (a > b ? -1 : Number(a < b));

/** The newest first, a title before the badge that it came with. */
export const recentContrib = ({ badges }: Pick<FamilyBadges, 'badges'>): ContribBadge[] =>
  [...badges].sort(
    (a, b) =>
      descending(a.date, b.date) ||
      Number(isTitleKey(b.key)) - Number(isTitleKey(a.key)) ||
      descending(a.id, b.id),
  );

type TieredBadge = ContribBadge & { tier: number };

export const earnedTiers = ({ badges }: FamilyBadges, key: string): TieredBadge[] =>
  badges
    .filter((badge): badge is TieredBadge => badge.key === key && badge.tier !== null)
    .sort((a, b) => a.tier - b.tier);

const topOf = (of: FamilyBadges, key: string): number => earnedTiers(of, key).at(-1)?.tier ?? 0;

/** How much the family has done, but never less than its highest badge was given for. */
export const haveOf = (of: FamilyBadges, key: string): number =>
  Math.max(of.have[key] ?? 0, topOf(of, key));

interface ContribTarget {
  key: string;
  tier: number;
  have: number;
  remaining: number;
  /** How much of the whole way to the tier is done, 0 to 1. */
  progress: number;
}

export function nextOf(of: FamilyBadges, key: string): ContribTarget | null {
  const top = topOf(of, key);
  const tier = of.tiers[key]?.find((one) => one > top);
  if (tier === undefined) return null;
  const have = haveOf(of, key);
  const remaining = Math.max(0, tier - have);
  return { key, tier, have, remaining, progress: Math.min(1, have / Math.max(1, tier)) };
}

/**
 * A series is shown once the family has begun it. The first analysis is always there, since
 * everybody can begin with it.
 */
export const actionVisible = (of: FamilyBadges, key: string): boolean =>
  key === 'c_first' || haveOf(of, key) > 0;
