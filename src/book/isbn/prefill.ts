import { type IsbnToVolumeCheck, type SetIsbnCheck } from '@/api/wire/sets';

import { emptyRows, filledRows, type TitleRow, titleRow } from '../titles/title-list';

export type Ownership = 'all' | 'this';
type Case = NonNullable<SetIsbnCheck['case']>;

const MOST_EMPTY_ROWS = 12;

/** Titles are the same when only case, spaces and signs differ. */
const foldTitle = (title: string): string => title.toLowerCase().replace(/[\s\p{P}\p{S}]/gu, '');

/** The family's request about this ISBN, while the service hasn't decided it yet. */
export const openCase = (answer: Pick<SetIsbnCheck, 'case'> | null): Case | null =>
  answer?.case?.status === 'open' ? answer.case : null;

const ownEntry = ({ volumes = [], self_no }: Case): string =>
  (self_no ? volumes[self_no - 1] : null) ?? '';

const otherEntries = ({ volumes = [], self_no }: Case): string[] =>
  volumes.filter((_, at) => at + 1 !== self_no);

const emptyFor = (count: number | null | undefined): TitleRow[] =>
  emptyRows(Math.min(MOST_EMPTY_ROWS, Math.max(1, (count ?? 2) - 1)));

/** Rows for the titles, without blank and repeated ones. Titles in `known` are left out, too. */
function newTitles(titles: string[], known: string[] = []): TitleRow[] {
  const seen = new Set(['', ...known.map(foldTitle)]);
  return titles.flatMap((title) => {
    const folded = foldTitle(title);
    if (seen.has(folded)) return [];
    seen.add(folded);
    return titleRow(title);
  });
}

const hasTitle = (rows: TitleRow[]) => filledRows(rows).length > 0;

/** Whether the family has the whole set or only this book, as its open request says. */
export const haveOf = (answer: Pick<SetIsbnCheck, 'case'>): Ownership | null => {
  const open = openCase(answer);
  return open && (open.have_all ? 'all' : 'this');
};

/** Fills in the titles that the service proposes, unless the user has typed some meanwhile. */
export function prefillSetRows(rows: TitleRow[], answer: SetIsbnCheck): TitleRow[] {
  if (hasTitle(rows)) return rows;
  const open = openCase(answer);
  const candidates = [...(open ? otherEntries(open) : []), ...(answer.suggest_volumes ?? [])];
  if (candidates.length === 0) return emptyFor(answer.suggest_count);
  const proposed = newTitles(candidates);
  return proposed.length > 0 ? proposed : rows;
}

export const setTitleIn = (answer: SetIsbnCheck): string =>
  openCase(answer)?.set_title || answer.suggest_title || '';

/** Adds the titles that were read from the back of the box to those in the list. */
export function addFromBox(rows: TitleRow[], suggested: string[] = []): TitleRow[] {
  if (suggested.length === 0) return rows;
  const kept = rows.filter(({ title }) => title.trim());
  const all = [
    ...kept,
    ...newTitles(
      suggested,
      kept.map(({ title }) => title),
    ),
  ];
  return all.length > 0 ? all : rows;
}

interface VolumePrefill {
  /** The volume to tick: its id, "other" if the list lacks it, or null for none. */
  pick: string | null;
  name: string;
  rows: (rows: TitleRow[]) => TitleRow[];
  have: Ownership | null;
}

/** Which volume the ISBN is thought to belong to. */
export function prefillVolume(answer: IsbnToVolumeCheck): VolumePrefill {
  const suggested = String(answer.suggest_volume ?? '');
  const free = (answer.volumes ?? []).filter(({ has_isbn }) => !has_isbn);
  if (free.length > 0) {
    const match = bestMatch(free, suggested);
    return {
      pick: match?.id ?? (suggested ? 'other' : null),
      name: match ? '' : suggested,
      rows: (rows) => rows,
      have: null,
    };
  }
  const open = openCase(answer);
  const others = open ? otherEntries(open) : [];
  return {
    pick: null,
    name: (open && ownEntry(open)) || suggested,
    rows: (rows) => {
      if (hasTitle(rows)) return rows;
      return others.length > 0
        ? others.map((title) => titleRow(title))
        : emptyFor(answer.suggest_count);
    },
    have: haveOf(answer),
  };
}

/**
 * The book whose title the suggestion contains; of several, the one with the longest title: "The Fox
 * Returns" also contains "The Fox".
 */
function bestMatch<T extends { title: string }>(books: T[], suggested: string): T | null {
  const wanted = foldTitle(suggested);
  let best: T | null = null;
  for (const book of books) {
    const folded = foldTitle(book.title);
    if (!folded || !wanted.includes(folded)) continue;
    if (!best || folded.length > foldTitle(best.title).length) best = book;
  }
  return best;
}
