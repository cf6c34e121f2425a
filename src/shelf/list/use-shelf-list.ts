/*
 * Turns the shelf's content and the user's settings into the rows to draw. The books are folded
 * into sets, arranged, narrowed by language, search and filter, and then laid out as rows. The
 * order matters, since each step works on the result of an earlier one.
 */
import { useWindowDimensions } from 'react-native';

import { ageFit } from '@/api/current-child';
import { type AgeRange } from '@/lib/insight';
import { searchTokens } from '@/lib/search-tokens';
import { type Child } from '@/store/children';
import { useGridCols } from '@/ui/grid-columns';
import { useStrings } from '@/ui/use-strings';

import { useShelfView, useShuffleSeed } from '../view-settings';
import { arrange, displayBooks } from './arrange';
import {
  type BookFilter,
  bookRules,
  countChips,
  inLanguage,
  type LanguageFilter,
  searchShelf,
} from './filters';
import { foldShelf, type ShelfContent, type ShelfEntry, viewSetsOf } from './fold';
import { gridCell, isExpanded, letterRows, listedVolumes, rowOffsets, shelfRows } from './rows';

export interface ShelfListInput {
  content: ShelfContent;
  readIds: ReadonlySet<string>;
  currentChild: Child | null;
  query: string;
  filter: BookFilter;
  language: LanguageFilter;
  /**
   * While books are being selected, no set shows its volumes, whatever the toggles say.
   */
  selecting: boolean;
  /** Sets that were opened or closed by hand. */
  toggles: ReadonlySet<string>;
}

/** The shelf as it is drawn. Each step runs again only when what it reads has changed. */
export function useShelfList({
  content: { shelfBooks, partialSets, familySets, foldSets },
  readIds,
  currentChild,
  query,
  filter,
  language,
  selecting,
  toggles,
}: ShelfListInput) {
  const { untitled } = useStrings().familySet;
  const view = useShelfView();
  const seed = useShuffleSeed();
  const columns = useGridCols();
  // The cell depends on the window's width and the number of columns, so turning the device
  // changes the row offsets too.
  const cell = gridCell(useWindowDimensions().width, columns);

  const shelf = foldShelf({ shelfBooks, partialSets, familySets, foldSets }, untitled);
  const viewSets = viewSetsOf(shelf);
  const displayed = displayBooks(shelf, view);
  const arranged = arrange(displayed, shelf, view, seed);

  const fits = ({ min, max }: AgeRange) => ageFit(currentChild, min, max) === 'fit';
  const rules = bookRules(shelf, { readIds, fits });
  const passes = rules[filter];

  const tokens = searchTokens(query);
  const searched = searchShelf(inLanguage(arranged.books, language, shelf), tokens, shelf);
  // Counted before the chosen filter is applied, so each chip's number stays the same whichever
  // chip is chosen.
  const counts = countChips(searched, rules);
  const filtered = filter === 'all' ? searched : searched.filter(passes);

  // An open set lists only volumes that pass the chosen filter, just like the books around it.
  const volumesUnder = ({ id }: ShelfEntry) =>
    !selecting && isExpanded(id, view, toggles) ? listedVolumes(shelf, id, passes) : [];
  const { layout } = view;
  const { sections } = arranged;
  const rows = shelfRows({ books: filtered, sections, layout, columns, volumesUnder });
  // Offsets and letters are worked out from these same rows and fit no others. The searched count
  // is null without a search and 0 when a search finds nothing. It, too, ignores the chosen
  // filter.
  return {
    ...{ view, seed, columns, cell, shelf, viewSets, displayed, counts, filtered, rows },
    offsets: rowOffsets(rows, cell.height),
    letters: letterRows(rows),
    searchedCount: tokens.length > 0 ? searched.length : null,
  };
}

export type ShelfList = ReturnType<typeof useShelfList>;
