/*
 * Shows the wished-for books as cards that can be searched, tidied, shelved, removed and matched.
 * One local load supplies the items along with their matches, the names and the shelved ids. The
 * search narrows the items, and the tidying, the list and the web results all work from that
 * narrowed list. A touch on a card opens the book, runs an action or sets the match that the sheet
 * shows. The number of unsettled wishes goes to the parent.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';
import { FlatList, View } from 'react-native';

import { useMyAccess } from '@/api/access';
import { subscribeCurrentChild } from '@/api/current-child';
import { useAction } from '@/lib/use-action';
import { useHandler } from '@/lib/use-handler';
import { hidesByScrolling } from '@/platform/keyboard';
import { WebBookResults } from '@/shelf/search/web-book-results';
import { useLocalLoad } from '@/store/use-local-load';
import { type WishItem } from '@/store/wishlist';
import { useAwaitingFirstSync } from '@/sync/first-sync';
import { refreshWishEditions } from '@/sync/wish-editions';
import { EmptyStateArt } from '@/ui/empty-state-art';
import { FirstSyncWait } from '@/ui/first-sync-wait';
import { openRoute } from '@/ui/open-route';
import { PageState } from '@/ui/page-state';
import { Text } from '@/ui/text';
import { Font, ShelfColumn, themedStyles, useCapsuleInset } from '@/ui/theme';
import { type PageActionSpec, usePageAction } from '@/ui/use-page-action';
import { useReloadOnReturn } from '@/ui/use-reload-on-return';
import { useStrings } from '@/ui/use-strings';

import { type BodyProps } from '../body-props';
import { type FoundMatch, MatchSheet, ownedEdition } from './match-sheet';
import { TidyBar } from './tidy-bar';
import { useTidy } from './use-tidy';
import { useWishPlace } from './use-wish-place';
import { removeWishIfSure, shelveWish } from './wish-actions';
import { WishCard } from './wish-card';
import { isSettled, loadWishes, searchWishes } from './wishes';

interface WishlistBodyProps extends Partial<BodyProps> {
  /** What the capsule offers while the list is being tidied. */
  onTidyAction?: (action: PageActionSpec | null) => void;
  /** Given when the wishlist is a page of its own, whose capsule leads back. */
  onBack?: () => void;
}

/**
 * The same id that keys the rows of the list. Both actions and the ids left out of the web results
 * take it from here.
 */
const bookOf = (item: WishItem) => item.book_id;

/** The books that the family means to buy or borrow. */
export function WishlistBody(props: WishlistBodyProps) {
  // What remains in `scroll` is spread last onto the list, so a prop from the parent wins over one
  // of the same name set here.
  const { query = '', onCount, onTidyAction, onBack, embedded, ...scroll } = props;
  const s = useStyles();
  const t = useStrings();
  const inset = useCapsuleInset();
  const { isChild } = useMyAccess();
  const wishes = useLocalLoad(() => loadWishes(isChild), String(isChild));
  const reload = useHandler(wishes.reload);
  useReloadOnReturn(reload);
  // The effect returns what `subscribeCurrentChild` gives back, so React calls that as the
  // cleanup.
  useEffect(() => subscribeCurrentChild(reload), [reload]);
  // `useFocusEffect` runs again whenever it gets a new function. Without `useCallback`, each
  // render in focus would start another refresh.
  useFocusEffect(
    useCallback(() => {
      // Nothing waits for this, so the empty catch keeps a failed refresh from becoming an
      // unhandled rejection.
      if (!isChild) refreshWishEditions({ announce: false }).catch(() => undefined);
    }, [isChild]),
  );

  // Counted before the search: of five wishes with two settled, this gives 3 whatever the query
  // is. It stays undefined until the wishes are loaded.
  const count = wishes.data?.items.filter((item) => !isSettled(item)).length;
  const tellCount = useHandler((now: number) => onCount?.(now));
  useEffect(() => {
    if (count !== undefined) tellCount(count);
  }, [count, tellCount]);

  // The empty list stands in until the data is there, because the hooks below need a value on
  // every render.
  const shown = searchWishes(wishes.data?.items ?? [], query);
  const tidy = useTidy(shown);
  useCapsule(tidy.action, onTidyAction, onBack);

  const place = useWishPlace();
  const [match, setMatch] = useState<FoundMatch | null>(null);
  // The question for a place comes only after the shelving has succeeded, and never for a child.
  const shelve = useAction(async (live, item: WishItem) => {
    await shelveWish(item, isChild);
    if (live() && !isChild) place.ask(item);
  }, bookOf);
  const remove = useAction((_, item: WishItem) => removeWishIfSure(item), bookOf);
  // Each card gets all of these by one spread. `onMatch` asks `ownedEdition` first, then the
  // loaded matches; if neither has one, the match becomes null.
  const touches = {
    onOpen: useHandler(({ book_id }: WishItem) => openRoute(`/book/${book_id}`)),
    onShelve: useHandler(shelve.run),
    onRemove: useHandler(remove.run),
    onMatch: useHandler((item: WishItem) =>
      setMatch(ownedEdition(item) ?? wishes.data?.matches.get(item.book_id) ?? null),
    ),
    onPick: useHandler(tidy.toggle),
  };

  // This has to stay below the hooks, since React needs the same ones on every render. An error
  // shows only while there is no data.
  if (!wishes.data) return wishes.error ? <PageState of={wishes} embedded /> : null;
  const { matches, child, names, shelvedIds } = wishes.data;
  // A query of mere spaces doesn't count as a search, so it brings up no web results.
  const searching = query.trim() !== '';
  const explains = shown.length > 0 && !tidy.isOn;
  return (
    <>
      <FlatList
        data={shown}
        extraData={tidy}
        keyExtractor={(item) => item.book_id}
        renderItem={({ item }) => (
          <WishCard
            item={item}
            child={child}
            names={names}
            matched={matches.has(item.book_id)}
            picked={tidy.isOn ? tidy.isPicked(item) : undefined}
            {...touches}
          />
        )}
        contentContainerStyle={[s.content, { paddingBottom: embedded || onBack ? inset : 40 }]}
        {...hidesByScrolling}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        ListHeaderComponent={
          shown.length > 0 ? (
            <View style={s.head}>
              {explains && <Text style={s.words}>{t.wishlistPage.intro}</Text>}
              {!isChild && <TidyBar tidy={tidy} shown={shown} />}
            </View>
          ) : null
        }
        ListEmptyComponent={<NoWishes searching={searching} />}
        ListFooterComponent={
          searching && !tidy.isOn ? (
            // The catalogue is searched even if some wishes match. Otherwise its results would be
            // gone as soon as the user wishes for one of them.
            <WebBookResults
              query={query}
              child={child}
              excludeIds={new Set(shown.map(bookOf))}
              ownedIds={shelvedIds}
              wishesTitle
            />
          ) : explains ? (
            <Text style={s.foot}>{t.wishlistPage.footNote}</Text>
          ) : null
        }
        {...scroll}
      />
      {place.element}
      <MatchSheet match={match} onClose={() => setMatch(null)} onChanged={wishes.reload} />
    </>
  );
}

type TidyAction = ReturnType<typeof useTidy>['action'];

/**
 * Offers the action for tidying in the capsule. Within the home tab, `tell` passes the action to
 * the tab, which offers it.
 */
function useCapsule(
  action: TidyAction,
  tell: WishlistBodyProps['onTidyAction'],
  onBack: (() => void) | undefined,
) {
  const { common } = useStrings();
  // Without `onBack` this is undefined, and spreading it below adds nothing.
  const back = onBack && { label: common.back, icon: 'back' as const, onPress: onBack };
  // The order matters: a real `onPress` replaces the empty one, and the key stays the same
  // whatever is spread. With `tell`, only the empty press and the key remain. Otherwise the tidy
  // action comes before the way back.
  usePageAction({ onPress: () => {}, ...(tell ? null : (action ?? back)), key: 'wish-tidy' });

  const press = useHandler(() => action?.onPress());
  const { label, icon } = action ?? {};
  // This depends on the label and icon, not on `action` itself, so a new object with the same two
  // doesn't tell the tab again. Without a label, null withdraws the action.
  useEffect(() => {
    tell?.(label ? { key: 'wish-tidy', urgent: true, label, icon, onPress: press } : null);
  }, [tell, label, icon, press]);
  // Kept apart from the effect above. As its cleanup, this would withdraw the action at each
  // change of label, not just when the list goes away or `tell` changes.
  useEffect(() => () => tell?.(null), [tell]);
}

function NoWishes({ searching }: { searching: boolean }) {
  const s = useStyles();
  const { home, wishlistPage } = useStrings();
  const { pending } = useMyAccess();
  const awaitsSync = useAwaitingFirstSync();
  // Used only without a search. While the first sync is awaited, the list can't yet be called
  // empty.
  const none = awaitsSync ? home.preparing : wishlistPage.empty;
  return (
    <FirstSyncWait unless={searching}>
      <View style={s.empty}>
        {!searching && !pending && !awaitsSync && <EmptyStateArt kind="wish" />}
        <Text style={s.emptyText}>{searching ? home.emptyFilter : none}</Text>
      </View>
    </FirstSyncWait>
  );
}

/**
 * `content` has no bottom padding, since the list adds it: the capsule's inset if embedded or with
 * a way back, otherwise 40.
 */
const useStyles = themedStyles((c) => ({
  content: { ...ShelfColumn, gap: 10, paddingTop: 14 },
  head: { gap: 10, marginBottom: 2 },
  words: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  foot: {
    marginTop: 6,
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 18,
    color: c.ink3,
    textAlign: 'center',
  },
  empty: { alignItems: 'center', gap: 18, paddingTop: 44, paddingHorizontal: 24 },
  emptyText: {
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 22,
    color: c.ink3,
    textAlign: 'center',
  },
}));
