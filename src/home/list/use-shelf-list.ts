import { useMemo, useState } from 'react';

import { ageFit } from '@/api/current-child';
import { ShelfColumn } from '@/constants/metrics';
import { type AgeRange } from '@/lib/insight';
import { searchTokens } from '@/lib/search-tokens';
import { toggled } from '@/lib/toggled';
import { useShelfView, useShuffleSeed } from '@/shelf/view-settings';
import { type Child } from '@/store/children';
import { useGridCols } from '@/ui/grid-columns';
import { useColumn } from '@/ui/use-column';
import { useStrings } from '@/ui/use-strings';

import {
  type BookFilter,
  bookRules,
  countChips,
  inLanguage,
  type LanguageFilter,
  searchShelf,
} from '../facts/filters';
import { foldShelf, type ShelfContent, type ShelfEntry, viewSetsOf } from '../facts/fold';
import { arrange, displayBooks } from './arrange';
import { gridCell, isExpanded, letterRows, listedVolumes, rowOffsets, shelfRows } from './rows';

/** Whether books for an age suit the child. Many books share a range, so the answers are kept. */
function fitsFor(child: Child | null): (age: AgeRange) => boolean {
  const known = new Map<string, boolean>();
  return ({ min, max }) => {
    const key = `${min}-${max}`;
    const fits = known.get(key) ?? ageFit(child, min, max) === 'fit';
    known.set(key, fits);
    return fits;
  };
}

interface ShelfLibrary extends ShelfContent {
  readIds: ReadonlySet<string>;
  currentChild: Child | null;
}

/**
 * The shelf as it is drawn, after its filter chips and the search. The result of each step is kept,
 * and a step runs again only when its own input has changed. So a search sorts nothing, and a
 * filter puts no books into their sets again.
 */
export function useShelfList(library: ShelfLibrary, query: string, selecting: boolean) {
  const { shelfBooks, partialSets, familySets, foldSets, readIds, currentChild } = library;
  const [filter, setFilter] = useState<BookFilter>('all');
  const [language, setLanguage] = useState<LanguageFilter>('all');
  /** Sets that were opened or closed by hand. */
  const [toggles, setToggles] = useState<ReadonlySet<string>>(new Set<string>());
  const { untitled } = useStrings().familySet;
  const view = useShelfView();
  const seed = useShuffleSeed();
  const columns = useGridCols();
  const cell = gridCell(useColumn(ShelfColumn).width, columns);

  const shelf = useMemo(
    () => foldShelf({ shelfBooks, partialSets, familySets, foldSets }, untitled),
    [shelfBooks, partialSets, familySets, foldSets, untitled],
  );
  const viewSets = useMemo(() => viewSetsOf(shelf), [shelf]);
  const displayed = useMemo(() => displayBooks(shelf, view), [shelf, view]);
  const { books, sections } = useMemo(
    () => arrange(displayed, shelf, view, seed),
    [displayed, shelf, view, seed],
  );
  const rules = useMemo(
    () => bookRules(shelf, { readIds, fits: fitsFor(currentChild) }),
    [shelf, readIds, currentChild],
  );

  const spoken = useMemo(() => inLanguage(books, language, shelf), [books, language, shelf]);
  const searched = useMemo(
    () => searchShelf(spoken, searchTokens(query), shelf),
    [spoken, query, shelf],
  );
  const counts = useMemo(() => countChips(searched, rules), [searched, rules]);
  const borrowed = useMemo(() => books.filter(rules.borrowed).length, [books, rules]);
  const filtered = useMemo(
    () => (filter === 'all' ? searched : searched.filter(rules[filter])),
    [searched, rules, filter],
  );

  const hasAges = useMemo(() => shelfBooks.some((book) => book.listen_age), [shelfBooks]);

  const { layout } = view;
  const rows = useMemo(() => {
    const volumesUnder = ({ id }: ShelfEntry) =>
      !selecting && isExpanded(id, view, toggles) ? listedVolumes(shelf, id, rules[filter]) : [];
    return shelfRows({ books: filtered, sections, layout, columns, volumesUnder });
  }, [filtered, sections, layout, columns, selecting, view, toggles, shelf, rules, filter]);
  const offsets = useMemo(() => rowOffsets(rows, cell.height), [rows, cell.height]);
  const letters = useMemo(() => letterRows(rows), [rows]);
  return {
    filter,
    setFilter,
    language,
    setLanguage,
    isOpen: (setId: string) => isExpanded(setId, view, toggles),
    toggle: (setId: string) => setToggles((ids) => toggled(ids, setId)),
    view,
    seed,
    columns,
    cell,
    shelf,
    viewSets,
    displayed,
    counts,
    /** Whether any book on the shelf says for which ages it is. */
    hasAges,
    /** How many entries of the shelf are borrowed, whatever the search and the filters say. */
    borrowed,
    filtered,
    rows,
    offsets,
    letters,
    searchedCount: query.trim() ? searched.length : null,
  };
}

export type ShelfList = ReturnType<typeof useShelfList>;
