/*
 * Turns the family's badges into a flat list of cells, ready to be drawn. The builders look for
 * earned badges first and otherwise fill in a locked cell through `pending`, with progress where
 * there is something to count. They keep no state, and `specialCells` alone sets the order by the
 * order of its entries.
 */
import { type FamilyBadges } from '@/api/wire/contributions';
import { type UiStrings } from '@/strings';

import { badgeDate } from '../badge-texts';
import { type ContribBadgePick } from './pick';
import { type ContribOnceKey, haveOf, readyTitles, recentContrib, TITLE_BADGES } from './rules';

interface SpecialCell {
  /**
   * Serves as the React key, so it has to be unique in the whole list.
   */
  id: string;
  /** Names the picture and the badge. */
  key: keyof UiStrings['contribBadges']['once'];
  /**
   * The line under the title, or null if there is nothing to add.
   */
  sub: string | null;
  locked: boolean;
  /**
   * Share of the way done, or null where no progress is counted.
   */
  progress: number | null;
  pick: ContribBadgePick;
}

/**
 * Only `key` and `pick` must be given; the rest falls back on the defaults in `pending`.
 */
type Pending = Pick<SpecialCell, 'key' | 'pick'> & Partial<SpecialCell>;

/**
 * The spread comes last so that a caller can replace any default, as `guides` does with `id`.
 */
const pending = (cell: Pending): SpecialCell => ({
  id: cell.key,
  sub: null,
  locked: true,
  progress: null,
  ...cell,
});

/** The badges without steps, earned or not, in the order in which they are shown. */
export function specialCells(t: UiStrings, of: FamilyBadges): SpecialCell[] {
  return [
    ...founder(t, of),
    repeated(t, of, 'c_safety'),
    ...guides(t, of),
    repeated(t, of, 'c_idea'),
    allround(t, of),
    ...titles(t, of),
  ];
}

/**
 * The cell of an earned badge, with its date, or with the number of times if there were several.
 */
function earnedCell(t: UiStrings, of: FamilyBadges, key: SpecialCell['key']): SpecialCell | null {
  // Sorted newest first, so the first match gives both the date and the badge that a tap opens.
  // Three matches show `times(3)` instead of a date.
  const all = recentContrib(of).filter((badge) => badge.key === key);
  const [newest] = all;
  if (!newest) return null;
  const sub = all.length > 1 ? t.contribBadges.times(all.length) : badgeDate(t, newest.date);
  const pick = { kind: 'badge', badge: newest } as const;
  return { id: key, key, sub, locked: false, progress: null, pick };
}

function founder(t: UiStrings, of: FamilyBadges): SpecialCell[] {
  const key = 'c_founder';
  const earned = earnedCell(t, of, key);
  if (earned) return [earned];
  // Not earned and no open window: the badge gets no cell at all, not even a locked one.
  if (!of.founder_window?.open) return [];
  const sub = t.contribBadges.founderUntil(badgeDate(t, of.founder_window.end));
  return [pending({ key, sub, pick: { kind: 'locked', key } })];
}

const repeated = (t: UiStrings, of: FamilyBadges, key: 'c_safety' | 'c_idea') =>
  earnedCell(t, of, key) ?? pending({ key, pick: { kind: 'locked', key } });

/** One cell for each book that has earned this badge, and one for the next book on its way. */
function guides(t: UiStrings, { badges, guide_near: near }: FamilyBadges): SpecialCell[] {
  const key = 'c_guide' satisfies ContribOnceKey;
  const cells = badges
    .filter((badge) => badge.key === key)
    .map((badge): SpecialCell => {
      const sub = badge.book?.title ?? null;
      const pick = { kind: 'badge', badge } as const;
      // Several cells may share the key `c_guide`, so the badge's own id tells them apart.
      return { id: badge.id, key, sub, locked: false, progress: null, pick };
    });
  // A book on its way gets its cell whether or not others have earned the badge. The plain locked
  // cell appears only when there is neither.
  if (near) {
    const sub = near.book?.title ?? t.contribBadges.guideNear(near.have, near.need);
    const progress = near.have / near.need;
    cells.push(pending({ id: 'near', key, sub, progress, pick: { kind: 'guideNear' } }));
  } else if (cells.length === 0) {
    cells.push(pending({ key, pick: { kind: 'locked', key } }));
  }
  return cells;
}

function allround(t: UiStrings, of: FamilyBadges): SpecialCell {
  // With 3 of 4 kinds done, the progress is 3 / 4 = 0.75.
  const { have, need } = of.allround;
  const sub = t.contribBadges.allroundLocked(have, need);
  const key = 'c_allround';
  return (
    earnedCell(t, of, key) ??
    pending({ key, sub, progress: have / need, pick: { kind: 'allround' } })
  );
}

const titles = (t: UiStrings, of: FamilyBadges): SpecialCell[] =>
  readyTitles().map((key) => {
    const { series, tier } = TITLE_BADGES[key];
    // The count is that of the series behind the title: 120 in `c_first` against the tier 500
    // gives 0.24. It is capped at 1 for a count beyond the tier whose title badge isn't in the
    // list.
    const have = haveOf(of, series);
    const sub = t.contribBadges.of(have, tier);
    return (
      earnedCell(t, of, key) ??
      pending({ key, sub, progress: Math.min(1, have / tier), pick: { kind: 'title', key } })
    );
  });
