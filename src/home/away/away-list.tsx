/*
 * Draws the prepared away rows as one virtualized list and picks the component for each row type.
 * The rows arrive in their final order with their keys; nothing is sorted or filtered here. Each
 * row gets the props of the whole list, and looks up its own numbers in the facts and the away
 * shelf by book or lender id. Presses go back up through the callbacks.
 */
import { type ReactElement, useRef } from 'react';
import { FlatList, type ScrollViewProps } from 'react-native';

import { hidesByScrolling } from '@/platform/keyboard';
import { type AwayBook } from '@/store/away';
import { Text } from '@/ui/text';
import { Font, ShelfColumn, themedStyles, useCapsuleInset } from '@/ui/theme';
import { useBackToTop } from '@/ui/use-back-to-top';
import { useStrings } from '@/ui/use-strings';

import { AwayRow } from './away-row';
import { LenderLane } from './lender-lane';
import { PlaceRow } from './place-row';
import { type AwayListRow, type AwayShelf } from './rows';

/**
 * Looked up by id while a row is drawn. A missing entry is normal: it counts as 0 reads or 0 books
 * at home, and as no scan shot.
 */
interface AwayFacts {
  awayReadStats: ReadonlyMap<string, { count: number }>;
  lenderAtHome: ReadonlyMap<string, number>;
  scanShots: ReadonlyMap<string, string>;
}

interface AwayListProps extends Pick<
  ScrollViewProps,
  'onScroll' | 'onScrollEndDrag' | 'refreshControl'
> {
  /**
   * Keys must be unique within one list, because keyExtractor hands them to FlatList as they are.
   */
  rows: AwayListRow[];
  away: AwayShelf;
  facts: AwayFacts;
  /** The filter and the search. When this changes, the list goes back to its top. */
  content: string;
  top: number;
  canRestore: boolean;
  onBook: (id: string) => void;
  /**
   * Gets null for the line of returned books without a noted lender.
   */
  onLender: (id: string | null) => void;
  onRestore: (book: AwayBook) => void;
  empty: ReactElement;
}

export function AwayList(props: AwayListProps) {
  const { rows, top } = props;
  const s = useStyles();
  const bottom = useCapsuleInset();
  const flatList = useRef<FlatList<AwayListRow>>(null);
  // Jumps without animation, since the rows under the old offset have been replaced. The ref is
  // null until the list is mounted, hence the optional call.
  useBackToTop(props.content, () =>
    flatList.current?.scrollToOffset({ offset: 0, animated: false }),
  );
  return (
    <FlatList
      ref={flatList}
      data={rows}
      keyExtractor={(row) => row.key}
      renderItem={({ item }) => <Row {...props} row={item} />}
      contentContainerStyle={[s.content, { paddingTop: top, paddingBottom: bottom }]}
      {...hidesByScrolling}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
      scrollEventThrottle={16}
      onScroll={props.onScroll}
      onScrollEndDrag={props.onScrollEndDrag}
      refreshControl={props.refreshControl}
      ListEmptyComponent={props.empty}
    />
  );
}

function Row({ row, away, facts, ...props }: AwayListProps & { row: AwayListRow }) {
  const t = useStrings();
  const s = useStyles();
  // A new type in AwayListRow needs a case here, or Row returns nothing for it.
  switch (row.type) {
    case 'header':
      return <Text style={s.header}>{row.text}</Text>;
    case 'intro':
      return <Text style={s.intro}>{row.text}</Text>;
    case 'place':
      return <PlaceRow place={row} onPress={() => props.onLender(row.lenderId)} />;
    case 'lane':
      return (
        <LenderLane
          t={t}
          name={row.name}
          count={row.count}
          lastDate={row.last}
          owe={facts.lenderAtHome.get(row.lenderId) ?? 0}
          books={row.books}
          onOpen={() => props.onLender(row.lenderId)}
          onBook={props.onBook}
        />
      );
    // Only sets that left with volumes have an entry in volumesBySet, so a single book gets 0.
    case 'book':
      return (
        <AwayRow
          book={row.book}
          reads={facts.awayReadStats.get(row.book.id)?.count ?? 0}
          volumes={away.volumesBySet.get(row.book.id)?.length ?? 0}
          canRestore={props.canRestore}
          scanShot={facts.scanShots.get(row.book.id)}
          onPress={props.onBook}
          onRestore={props.onRestore}
        />
      );
  }
}

const useStyles = themedStyles((c) => ({
  content: ShelfColumn,
  header: {
    fontFamily: Font.semibold,
    fontSize: 12,
    color: c.ink3,
    marginTop: 6,
    marginBottom: 8,
  },
  intro: { fontFamily: Font.regular, fontSize: 12, color: c.ink3, marginBottom: 14 },
}));
