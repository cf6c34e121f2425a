/*
 * Puts the shelf's scrolling list on screen together with the chip bar, an optional sub-row below
 * the chips, the letter strip and the language sheet. Rows, offsets and letters arrive ready-made
 * in `list`; choices go back through its setters, through `selection` or through the callbacks in
 * the props. The letter strip reaches the list through a ref, as scrolling is a command and not a
 * state. `top` goes to both the list and the strip, so it has to grow whenever a sub-row appears.
 */
import { useRef } from 'react';

import { useHandler } from '@/lib/use-handler';
import { feelSelection } from '@/platform/haptics';
import { WebBookResults } from '@/shelf/search/web-book-results';
import { useOptionSheet } from '@/ui/option-sheet';
import { type PullDown } from '@/ui/pull-down';
import { useCapsuleInset } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type ShelfFlags } from '../facts/facts';
import { LANGUAGE_FILTERS } from '../facts/filters';
import { type ShelfSnapshot } from '../facts/snapshot';
import { type FamilyFacts } from '../facts/use-family-facts';
import { type BodyFrame, Rising } from '../pane/body-frame';
import { ChipBar, LIST_TOP } from '../pane/chip-bar';
import { EmptyShelf } from '../pane/empty-lists';
import { BorrowedRow, SelectionRow, ShuffleRow, SUB_ROW_HEIGHT } from '../pane/sub-row';
import { type Selection } from '../selection/use-selection';
import { LetterStrip } from './letter-strip';
import { rowOfLetter } from './rows';
import { languageNames, ShelfChips } from './shelf-chips';
import { type ShelfListHandle, ShelfListView } from './shelf-list-view';
import { type ShelfList } from './use-shelf-list';

interface ShelfBodyProps {
  snapshot: ShelfSnapshot;
  family: FamilyFacts;
  flags: ShelfFlags;
  list: ShelfList;
  selection: Selection;
  frame: BodyFrame;
  pullDown: PullDown['list'];
  /** What the user searches for, without spaces at either end. */
  query: string;
  onView: () => void;
  onBook: (id: string) => void;
}

/** The books on the shelf, with the chips that sift them. */
export function ShelfBody(props: ShelfBodyProps) {
  const { snapshot, family, flags, list, selection, frame, query } = props;
  const t = useStrings();
  const bottom = useCapsuleInset();
  const languages = useOptionSheet();
  const scroller = useRef<ShelfListHandle>(null);
  const { currentChild } = snapshot;
  // Null means that no selection is under way. A set with nothing in it is still truthy, so the
  // checks below keep selection mode on until it is ended.
  const { picked } = selection;

  const askLanguage = () =>
    languages.show({
      title: t.home.langMenuTitle,
      options: LANGUAGE_FILTERS.map((key) => ({
        key,
        label: languageNames(t)[key],
        selected: key === list.language,
        chevron: false,
        onPress: () => list.setLanguage(key),
      })),
    });

  // The first row has index 0, so the result is compared with null and not just tested for truth.
  const jumpTo = (letter: string) => {
    const row = rowOfLetter(list.letters, letter);
    if (row === null) return;
    feelSelection();
    // The offsets leave out `top`, which the list adds as padding. With a `top` of 100, a row at
    // offset 500 lies 600 down the content, so scrolling to 500 puts it right below the bar.
    scroller.current?.scrollTo(list.offsets[row]);
  };

  // The same functions throughout. Otherwise all books would be drawn again when a sheet opens.
  const press = useHandler((id: string) => (picked ? selection.toggle(id) : props.onBook(id)));
  const pick = useHandler(selection.pick);

  const returning = list.filter === 'borrowed' && family.access.perms.inventory;
  // One row at most is shown: a selection comes before the borrowed row, and that before the
  // shuffle row. The borrowed count ignores search and filters, while selecting needs a book in
  // the filtered list, so the row can show a count and yet get null for `onSelect`.
  const subRow = picked ? (
    <SelectionRow
      picked={picked.size}
      allPicked={selection.allPicked}
      onAll={selection.toggleAll}
      onCancel={selection.end}
    />
  ) : returning ? (
    <BorrowedRow
      count={list.borrowed}
      onSelect={list.filtered.length > 0 ? selection.startEmpty : null}
    />
  ) : list.view.order === 'shuffle' ? (
    <ShuffleRow />
  ) : null;
  const top = LIST_TOP + (subRow ? SUB_ROW_HEIGHT : 0);
  const isBare = snapshot.shelfBooks.length === 0;
  // Taken from the whole shelf and not from `list.filtered`, so that a book hidden by a chip or
  // the search still counts as present among the web results.
  const shownIds = new Set([...snapshot.shelfBooks, ...snapshot.partialSets].map(({ id }) => id));

  return (
    <>
      <Rising frame={frame}>
        <ShelfListView
          {...props.pullDown(top)}
          handle={scroller}
          list={list}
          facts={snapshot}
          query={query}
          top={top}
          picked={picked}
          onPress={press}
          onLongPress={pick}
          onScroll={frame.bar.onScroll}
          empty={
            <EmptyShelf
              bare={isBare}
              searching={query !== ''}
              // If no book is loaded, but the shelf isn't known to be empty, its books may still
              // be on their way.
              awaitingSync={family.awaitingSync || (isBare && !flags.shelfEmpty)}
              ageless={flags.fitNoAge ? currentChild : null}
              isManager={family.access.isManager}
            />
          }
          footer={
            query ? (
              <WebBookResults query={query} child={currentChild} excludeIds={shownIds} />
            ) : null
          }
        />
      </Rising>
      {list.letters.size > 1 && (
        <LetterStrip top={top} bottom={bottom} present={list.letters} onPick={jumpTo} />
      )}
      <ChipBar bar={frame.bar} below={subRow}>
        <ShelfChips
          list={list}
          currentChild={currentChild}
          selecting={picked !== null}
          onLanguage={askLanguage}
          onView={props.onView}
        />
      </ChipBar>
      {languages.element}
    </>
  );
}
