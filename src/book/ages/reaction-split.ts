import { type CommunityStats, type ReactionCounts } from '@/api/books';
import { type UiStrings } from '@/strings';

const OLDEST_YEAR = 10;
/**
 * With fewer answers than this from children of one age, the page shows those of all ages. The
 * service may set another number.
 */
const ENOUGH = 10;

export const sumOf = (counts: Record<string, number> | ReactionCounts): number =>
  Object.values(counts).reduce((sum, count) => sum + count, 0);

export const percent = (part: number, whole: number): number =>
  whole > 0 ? Math.round((part / whole) * 100) : 0;

interface ReactionSplit {
  counts: ReactionCounts;
  total: number;
  /** Whose answers these are. */
  label: string;
}

/** How other children liked the book: those of the same age, if enough have answered, or all. */
export function reactionSplit(
  community: CommunityStats | null,
  years: number | null,
  { ageReal: t }: UiStrings,
): ReactionSplit | null {
  const all = community?.reaction_split;
  if (!community?.enough || !all) return null;
  if (years !== null) {
    const year = Math.min(OLDEST_YEAR, Math.max(0, Math.floor(years)));
    const counts = community.reaction_by_year?.[year];
    const total = counts ? sumOf(counts) : 0;
    if (counts && total >= (community.min_children ?? ENOUGH)) {
      return { counts, total, label: t.bandYear(year) };
    }
  }
  const total = sumOf(all);
  return total > 0 ? { counts: all, total, label: t.bandAll } : null;
}
