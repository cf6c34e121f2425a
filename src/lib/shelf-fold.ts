/**
 * The `set_id` of a book that the family keeps on its own, though the catalogue puts it into a set.
 */
export const SET_NONE = '00000000-0000-0000-0000-000000000000';

/** The sets that books can be shown under. */
export interface FoldSets {
  familySets: ReadonlySet<string>;
  catalogSets: ReadonlySet<string>;
  /**
   * Catalogue sets that this phone knows at least one book of. Such a set has a card of its own.
   */
  splitSets: ReadonlySet<string>;
}

interface FoldBook {
  id: string;
  kind: string;
  set_id: string | null;
  parent_id: string | null;
}

export interface SetTarget {
  to: 'family' | 'catalog';
  id: string;
}

/** The card that the shelf shows a book under. */
type FoldTarget = SetTarget | { to: 'self' };

export function ownerOf(book: FoldBook, sets: FoldSets): SetTarget | null {
  const { id, kind, set_id: filed, parent_id: parent } = book;
  if (kind === 'set' && sets.splitSets.has(id)) return null;
  if (filed === SET_NONE) return null;
  if (filed && sets.familySets.has(filed)) return { to: 'family', id: filed };
  if (filed && filed !== id && kind !== 'set' && sets.catalogSets.has(filed)) {
    return { to: 'catalog', id: filed };
  }
  return parent === null ? null : { to: 'catalog', id: parent };
}

export const foldOf = (book: FoldBook, sets: FoldSets): FoldTarget =>
  ownerOf(book, sets) ?? { to: 'self' };

/** Splits into runs of digits and of anything else; full-width digits count as digits. */
const runsOf = (text: string): (string | number)[] =>
  (
    text
      .normalize('NFKC')
      .toLowerCase()
      .match(/[0-9]+|[^0-9]+/g) ?? []
  ).map((run) => (/^[0-9]/.test(run) ? Number(run) : run));

/** "Vol 2" before "Vol 10". */
export function naturalCompare(a: string, b: string): number {
  const [runsA, runsB] = [runsOf(a), runsOf(b)];
  const at = runsA.findIndex((run, index) => index < runsB.length && run !== runsB[index]);
  if (at < 0) return runsA.length - runsB.length;
  const [runA, runB] = [runsA[at]!, runsB[at]!];
  if (typeof runA === 'number' && typeof runB === 'number') return runA - runB;
  return String(runA) < String(runB) ? -1 : 1;
}

interface MemberBook {
  parent_id: string | null;
  volume_no: number | null;
  title: string;
}

/** Volumes of one set by their numbers, anything else by title. */
export function compareMembers(a: MemberBook, b: MemberBook): number {
  const areSiblings = a.parent_id !== null && a.parent_id === b.parent_id;
  return areSiblings && a.volume_no !== null && b.volume_no !== null
    ? a.volume_no - b.volume_no
    : naturalCompare(a.title, b.title);
}
