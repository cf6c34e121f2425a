import { type AnalyticsLog } from '@/store/analytics-logs';

/** What a child collects in steps, each worth a badge. */
export const TIERS = {
  count: [10, 50, 100, 200, 365, 500, 1000],
  books: [25, 50, 100, 200, 365, 500, 1000],
  streak: [7, 14, 30, 60, 100, 200, 365],
  months: [3, 6, 12, 24, 36],
  plan: [1, 5, 10, 25, 50],
  /** Readings of one and the same book. */
  reread: [5, 10, 20, 50],
};

export type TieredKey = keyof typeof TIERS;

/** Badges without steps; some can be earned again and again. */
export type OnceKey =
  | 'first'
  | 'set'
  | 'list'
  | 'six'
  | 'family'
  | 'english'
  | 'solo'
  | 'genres'
  | 'birthday'
  | 'relay';

export type BadgeKey = TieredKey | OnceKey;

export const isTiered = (key: string): key is TieredKey => key in TIERS;

/** The name of the badge's picture. */
export const artKey = (key: string, tier?: number | null): string =>
  tier == null ? key : `${key}-${tier}`;

export interface BadgeBook {
  book_id: string;
  title: string;
  cover_url: string | null;
}

export interface EarnedBadge {
  id: string;
  key: BadgeKey;
  tier: number | null;
  date: string;
  /** The reading that earned it. */
  log: AnalyticsLog;
  /** The book, set or list that it is about. */
  book: BadgeBook | null;
  /** For a birthday badge: how old the child became. */
  age: number | null;
  /** For a list badge: how many books the list has, and on which day the first one was read. */
  count?: number;
  since?: string;
}

export interface NextTarget {
  key: TieredKey;
  tier: number;
  have: number;
  remaining: number;
  /** How much of the way from the previous tier to this one is done, 0 to 1. */
  progress: number;
  book: BadgeBook | null;
}

export const dayOf = ({ read_at }: AnalyticsLog): string => read_at.slice(0, 10);

export const bookOf = ({ book_id, title, cover_url }: AnalyticsLog): BadgeBook => ({
  book_id,
  title,
  cover_url,
});

export const earnedAt = (
  key: BadgeKey,
  tier: number | null,
  log: AnalyticsLog,
  extra: Partial<EarnedBadge> = {},
): EarnedBadge => ({
  id: artKey(key, tier),
  key,
  tier,
  date: dayOf(log),
  log,
  book: null,
  age: null,
  ...extra,
});
