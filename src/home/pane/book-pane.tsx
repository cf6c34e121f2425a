/*
 * Joins the header, the four lists, the page action and the sheets of the book pane. The snapshot
 * and the delayed query go through `useShelfList`, whose result feeds the shelf, the selection and
 * the cover prefetch. Only the body of the current tab is mounted, so state that must outlast a
 * change of tab, such as the filter for books away, is kept here. The wish and book lists report
 * back through callbacks, and `shelfAction` picks what the page action offers from the tab, the
 * selection and the access rights.
 */
import { useDeferredValue, useEffect, useRef, useState } from 'react';
import { View } from 'react-native';

import { useHandler } from '@/lib/use-handler';
import { BookListsBody, type ListsBody } from '@/plan/lists/tab/book-lists-body';
import { WishlistBody } from '@/plan/wishlist/wishlist-body';
import { clipped } from '@/platform/browser-styles';
import { usePickedBooks } from '@/sync/use-picked-books';
import { openRoute } from '@/ui/open-route';
import { usePullDown } from '@/ui/pull-down';
import { useKeepSwipe } from '@/ui/swipes';
import { themedStyles } from '@/ui/theme';
import { useBackButton } from '@/ui/use-back-button';
import { type PageActionSpec } from '@/ui/use-page-action';
import { useStrings } from '@/ui/use-strings';

import { AwayBody } from '../away/away-body';
import { type AwayFilter } from '../away/rows';
import { countBooks, shelfFlags } from '../facts/facts';
import { type ShelfEntry } from '../facts/fold';
import { type ShelfSnapshot } from '../facts/snapshot';
import { type FamilyFacts } from '../facts/use-family-facts';
import { type useShelfSnapshot } from '../facts/use-snapshot';
import { completeSets, incompleteSets } from '../list/complete-sets';
import { ShelfBody } from '../list/shelf-body';
import { useCoverPrefetch } from '../list/use-cover-prefetch';
import { useShelfList } from '../list/use-shelf-list';
import { ShelfViewSheet } from '../list/view-sheet';
import { SearchHistoryPanel } from '../search/search-history-panel';
import { type Search } from '../search/use-search';
import { SetNameSheet } from '../selection/set-name-sheet';
import { useSelection } from '../selection/use-selection';
import { Rising, useBodyFrame } from './body-frame';
import { mainAction, shelfAction, ShelfPageAction } from './page-action';
import { PaneHeader, type PaneHeaderProps } from './pane-header';
import { useAskedView } from './use-asked-view';
import { useChildEditor } from './use-child-editor';
import { type Pane } from './use-pane';
import { useSubTabs } from './use-sub-tabs';

/**
 * One constant array, so that its identity stays the same from render to render while another tab
 * is shown.
 */
const NO_BOOKS: ShelfEntry[] = [];

interface BookPaneProps extends Omit<ReturnType<typeof useShelfSnapshot>, 'snapshot'> {
  /**
   * Replaces the hook's own `snapshot` type, so the pane can rely on having a snapshot and needs
   * no case for a missing one.
   */
  snapshot: ShelfSnapshot;
  family: FamilyFacts;
  pane: Pane;
  search: Search;
  dock: Pick<PaneHeaderProps, 'dockWidth' | 'dockRef' | 'onDockLayout'>;
}

/** The family's books in four lists: on the shelf, wished for, in book lists, and away. */
export function BookPane(props: BookPaneProps) {
  const { snapshot, reload, noteCount, family, pane, search, dock } = props;
  const t = useStrings();
  const s = useStyles();
  const { access } = family;

  const [awayFilter, setAwayFilter] = useState<AwayFilter>('all');
  // Null means that nobody is selecting; an empty set means that selecting has begun with no book
  // chosen yet. Tests for the mode must compare with null, not look at the size.
  const [picked, setPicked] = usePickedBooks();
  const [arranging, setArranging] = useState(false);
  // Set by the wishlist. While it isn't null, it takes over the page action on the wish tab and
  // keeps sideways swipes from changing the list.
  const [wishTidy, setWishTidy] = useState<PageActionSpec | null>(null);
  // The bottom of the search row as measured by the header, used as the top of the search history
  // panel.
  const [searchRowEnd, setSearchRowEnd] = useState(0);
  // Filled only while the book lists are mounted, hence the optional call in `createList`.
  const lists = useRef<ListsBody>(null);
  const child = useChildEditor(reload);
  // The selection belongs to the shelf, so this callback ends it along with the search focus.
  const { subTab, show, swipes } = useSubTabs(pane, () => {
    search.blur();
    setPicked(null);
  });

  // The lists follow the search a little later, so that typing never waits for thousands of books.
  const query = useDeferredValue(search.query);
  const list = useShelfList(snapshot, query, picked !== null);
  const selection = useSelection({
    picked,
    setPicked,
    list,
    content: snapshot,
    blurSearch: search.blur,
    canPick: access.perms.inventory,
  });
  // Other tabs pass no books, so covers of the shelf aren't fetched ahead while it is out of
  // sight.
  useCoverPrefetch(subTab === 'shelf' ? list.filtered : NO_BOOKS, list.cell.width);

  const { shelf } = list;
  // `void` keeps the result from being returned to React, which would take it for a cleanup
  // function.
  useEffect(() => void completeSets(incompleteSets(snapshot, shelf)), [snapshot, shelf]);

  // 'unread' isn't a tab but a filter of the shelf. Asked for it, the pane shows 'shelf', empties
  // the search, sets the filter to 'unread' and the language to 'all', since an old search or
  // language could hide unread books. 'away' likewise drops its old filter.
  const visits = useAskedView((asked) => {
    show(asked === 'unread' ? 'shelf' : asked);
    search.setQuery('');
    if (asked === 'away') setAwayFilter('all');
    if (asked === 'unread') {
      list.setFilter('unread');
      list.setLanguage('all');
    }
    pane.raiseAtOnce();
  });
  // While books are being selected, the back button ends the selection.
  useBackButton(picked !== null, selection.end);

  const pull = usePullDown(pane.lower);
  // A finger that slips sideways would go to another list, which forgets the picked books.
  const keepPicked = useKeepSwipe({ enabled: picked !== null || wishTidy !== null });
  const { filter, view, seed } = list;
  // The parts are joined into one string, so the frame compares by value: going from 'shelf' to
  // 'wish' or changing the filter replays the entrance and brings back the chips. The query is
  // left out, so typing doesn't replay it. Of the overrides only the number counts.
  const frame = useBodyFrame(
    [
      subTab,
      filter,
      awayFilter,
      list.language,
      visits,
      view.order,
      view.layout,
      view.sets,
      Object.keys(view.overrides).length,
      seed,
    ].join(),
  );

  // The search is recorded before the route opens. An entry with a family set's card opens the
  // set's page; any other id, including one missing from the map, opens as a book.
  const openBook = useHandler((id: string) => {
    search.record();
    const isFamilySet = shelf.setById.get(id)?.card;
    openRoute(isFamilySet ? `/family-set/${id}` : `/book/${id}`);
  });

  const createList = useHandler(() => lists.current?.openCreate());
  const flags = shelfFlags({ ...family, snapshot, subTab, filter });
  // `mainAction` is only the fallback: a selection on the shelf, tidying the wishlist and the bulk
  // scans come before it.
  const action = shelfAction({
    t,
    access,
    subTab,
    selection,
    wishTidy,
    returning: filter === 'borrowed',
    hasAway: snapshot.awayBooks.length > 0,
    main: mainAction({
      t,
      access,
      flags,
      createList,
      fillChild: () => child.edit(snapshot.currentChild),
    }),
  });

  // Shared by the wish and book lists, which are never mounted together. The shelf and the away
  // list get `pull.list` itself instead.
  const embedded = { embedded: true, query, ...pull.list(0) } as const;
  return (
    <View style={s.pane} {...swipes}>
      <PaneHeader
        pane={pane}
        search={search}
        {...dock}
        onSearchRowEnd={setSearchRowEnd}
        subTab={subTab}
        counts={{
          shelf: countBooks(snapshot.shelfBooks),
          wish: snapshot.wishCount,
          lists: snapshot.listsCount,
          away: countBooks(snapshot.awayBooks),
        }}
        onSubTab={(tab) => (tab === subTab ? search.blur() : show(tab))}
      />
      <View style={s.body} {...pull.around} {...keepPicked}>
        {subTab === 'shelf' && (
          <ShelfBody
            snapshot={snapshot}
            family={family}
            list={list}
            selection={selection}
            frame={frame}
            query={query.trim()}
            pullDown={pull.list}
            flags={flags}
            onView={() => {
              search.blur();
              setArranging(true);
            }}
            onBook={openBook}
          />
        )}
        {subTab === 'wish' && (
          <Rising frame={frame}>
            <WishlistBody
              {...embedded}
              onCount={(wishCount) => noteCount('wishCount', wishCount)}
              onTidyAction={setWishTidy}
            />
          </Rising>
        )}
        {subTab === 'lists' && (
          <Rising frame={frame}>
            <BookListsBody
              {...embedded}
              handle={lists}
              onCount={(listsCount) => noteCount('listsCount', listsCount)}
            />
          </Rising>
        )}
        {subTab === 'away' && (
          <AwayBody
            snapshot={snapshot}
            family={family}
            frame={frame}
            reload={reload}
            query={query}
            pullDown={pull.list}
            filter={awayFilter}
            onFilter={setAwayFilter}
            onBook={openBook}
          />
        )}
      </View>
      {search.panel && <SearchHistoryPanel {...search.panel} top={searchRowEnd} />}
      <ShelfPageAction action={action} pane={pane} searching={search.query.trim() !== ''} />
      {selection.optionSheet}
      <SetNameSheet {...selection.nameSheet} />
      <ShelfViewSheet
        visible={arranging}
        onClose={() => setArranging(false)}
        sets={list.viewSets}
      />
      {child.sheet}
    </View>
  );
}

/**
 * `Rising` is positioned absolutely and adds no height, so the body must take its room through
 * flex.
 */
const useStyles = themedStyles(() => ({
  pane: { flex: 1 },
  body: { ...clipped, flex: 1 },
}));
