/*
 * Shows one book list: a top bar, the scrolling books, the sheets and text field that act on the
 * list, and a main button handed to `usePageAction`. `loadListPage` yields a single page object
 * from which the rows, sheets and actions all read, so one reload refreshes them together.
 * `listOffer` decides what the main button is for, and the switch turns that answer into a label,
 * an icon and a handler. Followers, missing books and the report share one state value, while the
 * book picker and the text field keep their own.
 */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { FlatList, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useMyAccess } from '@/api/access';
import { Limits } from '@/constants/limits';
import { useAction } from '@/lib/use-action';
import { useHandler } from '@/lib/use-handler';
import { type ListSummary } from '@/store/book-lists';
import { type ListItem } from '@/store/list-items';
import { useLocalLoad } from '@/store/use-local-load';
import { leavePage } from '@/ui/leave-page';
import { openRoute } from '@/ui/open-route';
import { useOptionSheet } from '@/ui/option-sheet';
import { PageState } from '@/ui/page-state';
import { PromptModal } from '@/ui/prompt-modal';
import { Text } from '@/ui/text';
import { Column, Font, Radius, themedStyles, useCapsuleInset } from '@/ui/theme';
import { usePageAction } from '@/ui/use-page-action';
import { useReloadOnReturn } from '@/ui/use-reload-on-return';
import { useStrings } from '@/ui/use-strings';

import { findNext } from '../../list-parts/find-next';
import { MissingBooksSheet } from '../../missing/missing-books-sheet';
import { deleteListIfSure } from '../delete-list';
import { isOfficial } from '../list-facts';
import { ListBookPicker } from '../picker/list-book-picker';
import { setFollowers } from './follow-actions';
import { FollowSheet } from './follow-sheet';
import { ChildItemRow, ItemRow } from './item-row';
import {
  askForItem,
  describeList,
  removeItemIfSure,
  renameList,
  toggleStar,
  wishItem,
} from './list-actions';
import { ChildListHead, ListHead } from './list-head';
import { listOffer, type ListPage, loadListPage, nextItem } from './list-page';
import { ListReport } from './list-report';
import { ListTopBar } from './list-top-bar';
import { usePicking } from './use-picking';

/**
 * Opening one of these replaces another, since a single state value names the open one. The book
 * picker isn't among them, as `usePicking` tracks its visibility.
 */
type Sheet = 'followers' | 'missing' | 'report';

/** One book list: of the family's own, or of the service. */
export function BookListScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const s = useStyles();
  const t = useStrings();
  const insets = useSafeAreaInsets();
  const access = useMyAccess();
  // What is loaded depends on both ids, so the second argument joins them: the same list gives
  // another text for another child.
  const loaded = useLocalLoad(() => loadListPage(id, access.childId), `${id} ${access.childId}`);
  useReloadOnReturn(loaded.reload);
  // Three cases matter below: a page object, null when the list isn't there, and undefined, for
  // which `PageState` shows how the load stands. Actions therefore test `page` before they use it.
  const page = loaded.data;

  const options = useOptionSheet();
  const [sheet, setSheet] = useState<Sheet | null>(null);
  /**
   * The open text field, with the list as it was when the field opened. If the other parent changes
   * the list in the meantime, a text that the user has left as it was doesn't undo that.
   */
  const [prompt, setPrompt] = useState<{ of: 'rename' | 'desc'; list: ListSummary } | null>(null);
  const picking = usePicking(page?.list ?? null);

  // Whether this adds or takes away the star follows from `starred` in the loaded list, not from a
  // fresh look into the store.
  const star = useAction(async () => page && toggleStar(page.list));
  const follow = useAction(async (_, childIds: string[]) => page && setFollowers(page, childIds));
  // The order of the tests matters. `live()` is asked after the wait for the answer and the
  // deletion, so it speaks for the moment of leaving and not for the moment when the question
  // opened. A "no" makes `deleteListIfSure` answer false, and the page stays.
  const remove = useAction(async (live) => {
    if (page && (await deleteListIfSure(page.list)) && live()) leavePage();
  });
  // Closes the field before saving. The code after `setPrompt(null)` can still read `prompt`,
  // because a state setter doesn't change the value that this function has already captured.
  const edit = useAction(async (_, text: string) => {
    if (!prompt) return;
    setPrompt(null);
    await (prompt.of === 'rename' ? renameList : describeList)(prompt.list, text);
  });

  const offer = listOffer(page, access);
  // `as const` keeps `icon` and `tone` as literal types, which would otherwise widen to `string`.
  const action = (() => {
    const { bookLists: words } = t;
    switch (offer.kind) {
      case 'back':
        return { label: t.common.back, icon: 'back', onPress: leavePage } as const;
      case 'addBooks':
        return { label: words.addBooks, icon: 'plus', onPress: picking.open } as const;
      case 'star':
        return { label: words.starAction, icon: 'star', onPress: star.run } as const;
      case 'followWho':
        // With more than one child to choose from, the button can't act by itself, so it opens the
        // sheet. `followOne` below skips the sheet and saves at once.
        return {
          label: words.followWho,
          icon: 'follow',
          tone: 'accent',
          onPress: () => setSheet('followers'),
        } as const;
      // `setFollowers` takes the complete set, so the present followers must go along. If a and b
      // follow and c is offered, it gets [a, b, c]; with [c] alone, a and b would be taken off.
      // `page!` presumes that this kind is offered only when a page is loaded.
      case 'followOne': {
        const followers = page!.list.followers.map(({ child_id }) => child_id);
        return {
          label: words.followOne(offer.child.name),
          icon: 'follow',
          tone: 'accent',
          busy: follow.busy,
          onPress: () => follow.run([...followers, offer.child.id]),
        } as const;
      }
      case 'fillMissing':
        return {
          label: words.fillMissing(offer.count),
          icon: 'playlist',
          onPress: () => setSheet('missing'),
        } as const;
    }
  })();
  // An open question may take this button's place in the capsule only while it is the back button,
  // because the page has another back button at its top.
  usePageAction({ key: 'book-list', urgent: offer.kind !== 'back', ...action });

  // Clears the shared value whichever sheet is open, so the three sheets can use the same
  // function.
  const closeSheet = () => setSheet(null);
  return (
    <View style={[s.page, { paddingTop: insets.top + 12 }]}>
      <ListTopBar
        page={page}
        access={access}
        ask={options.show}
        onStar={star.run}
        menu={{
          tidy: () => openRoute(`/list-tidy/${id}`),
          chooseFollowers: () => setSheet('followers'),
          rename: () => page && setPrompt({ of: 'rename', list: page.list }),
          describe: () => page && setPrompt({ of: 'desc', list: page.list }),
          remove: remove.run,
          report: () => setSheet('report'),
        }}
      />
      {page ? (
        <Books page={page} />
      ) : page === null ? (
        <Text style={s.hint}>{t.bookLists.listGone}</Text>
      ) : (
        <PageState of={loaded} embedded />
      )}
      {options.element}
      {page && (
        <>
          <FollowSheet
            visible={sheet === 'followers'}
            list={page.list}
            kids={page.kids}
            followingOf={page.follows}
            onClose={closeSheet}
            onSave={(childIds) => {
              // Closes at once and doesn't wait for the save. `childIds` is the full set of ticked
              // children, which `setFollowers` compares with the present followers.
              closeSheet();
              follow.run(childIds);
            }}
          />
          <MissingBooksSheet
            visible={sheet === 'missing'}
            listId={id}
            listTitle={page.list.title}
            childId={page.viewChildId}
            onClose={closeSheet}
            onChanged={loaded.reload}
          />
          <ListBookPicker
            visible={picking.visible}
            list={page.list}
            inList={new Set(page.items.map((item) => item.book_id))}
            onToggle={picking.toggle}
            onAddSet={picking.addSet}
            onClose={picking.close}
            onSearchWeb={(query) => openRoute(`/book-search?q=${encodeURIComponent(query)}`)}
          />
          <ListReport list={page.list} visible={sheet === 'report'} onClose={closeSheet} />
        </>
      )}
      <PromptModal
        visible={prompt !== null}
        title={prompt?.of === 'desc' ? t.bookLists.editDesc : t.bookLists.rename}
        placeholder={
          prompt?.of === 'desc' ? t.bookLists.descPlaceholder : t.bookLists.titlePlaceholder
        }
        initialValue={(prompt?.of === 'desc' ? prompt.list.description : prompt?.list.title) ?? ''}
        maxLength={prompt?.of === 'desc' ? Limits.listDesc : Limits.listTitle}
        multiline={prompt?.of === 'desc'}
        onSubmit={edit.run}
        onCancel={() => setPrompt(null)}
      />
    </View>
  );
}

/**
 * The three row actions in `Books` are keyed with this, so an item counts by its book id, the same
 * key that the list uses for its rows.
 */
const bookOf = (item: ListItem) => item.book_id;

/**
 * Lists the books between a head and a foot, in one form for grown-ups and another for a child. It
 * is mounted only when a page is loaded, so it needs no test for a missing one.
 */
function Books({ page }: { page: ListPage }) {
  const s = useStyles();
  const { bookLists: t } = useStrings();
  const bottom = useCapsuleInset();
  const { pending, isChild, childId } = useMyAccess();
  const { list, items, kids, viewChildId } = page;
  const official = isOfficial(list);
  // `next.at` is an index into `items`: at 2, the third row gets the child's name and the other
  // rows get null. The rows of a child have no place for it, so nothing is worked out there.
  const next = isChild ? null : nextItem(page);

  // With a child id from the access, the wish goes to the grown-ups as a request. Without one it
  // is added directly, for the child whose view the page shows, and that id may be null.
  const wish = useAction(
    (_, item: ListItem) => (childId ? askForItem(item, childId) : wishItem(item, viewChildId)),
    bookOf,
  );
  // `findNext` can answer with another book than the tapped one; if it finds none, the tapped book
  // opens. `live()` is asked after the search, so that a late answer doesn't change the page when
  // the action no longer counts.
  const read = useAction(async (live, { book_id: id }: ListItem) => {
    const book = await findNext(id, childId);
    if (live()) openRoute(`/coread/${book?.id ?? id}`);
  }, bookOf);
  const remove = useAction((_, item: ListItem) => removeItemIfSure(list, item), bookOf);
  // The rows are memoised. A callback with a new identity at each render would make every row
  // render again, so the rows get these wrapped handlers and not the `run` functions themselves.
  const onWish = useHandler(wish.run);
  const onRead = useHandler(read.run);
  const onRemove = useHandler(remove.run);
  // The footnote belongs to the summaries, which `ItemRow` shows on official lists in place of a
  // note. One such book is enough: nine with notes and one with just a summary still bring it up.
  // A child's rows show no summaries, hence no footnote.
  const explains = official && !isChild && items.some((item) => !item.note && item.summary);
  // A list with one book has index 0 as both first and last, so its row gets both roundings and no
  // dividing line. Leaving out `onWish` or `onLongPress` is what switches wishing or removing off:
  // both while access is pending, and removing also on an official list.
  return (
    <FlatList
      data={items}
      keyExtractor={(item) => item.book_id}
      renderItem={({ item, index }) => (
        <View style={[s.row, index === 0 && s.first, index === items.length - 1 ? s.last : s.line]}>
          {isChild ? (
            <ChildItemRow item={item} onWish={onWish} onRead={onRead} />
          ) : (
            <ItemRow
              item={item}
              no={index + 1}
              kids={kids}
              nextOf={next?.at === index ? next.child.name : null}
              official={official}
              onWish={pending ? undefined : onWish}
              onLongPress={official || pending ? undefined : onRemove}
            />
          )}
        </View>
      )}
      initialNumToRender={8}
      contentContainerStyle={[s.content, { paddingBottom: bottom }]}
      showsVerticalScrollIndicator={false}
      ListHeaderComponent={isChild ? <ChildListHead {...page} /> : <ListHead page={page} />}
      ListEmptyComponent={
        <Text style={s.hint}>{official ? t.emptyOfficialItems : t.emptyItems}</Text>
      }
      ListFooterComponent={explains ? <Text style={s.footnote}>{t.aiFootnote}</Text> : null}
    />
  );
}

/**
 * The rows have no common container of their own. They look like one card because `first` rounds
 * the top, `last` rounds the bottom and `line` separates the rows between.
 */
const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.ground },
  content: Column,
  row: { paddingHorizontal: 14, backgroundColor: c.surface },
  first: { paddingTop: 4, borderTopLeftRadius: Radius.card, borderTopRightRadius: Radius.card },
  last: {
    paddingBottom: 4,
    borderBottomLeftRadius: Radius.card,
    borderBottomRightRadius: Radius.card,
  },
  line: { borderBottomWidth: 1, borderColor: c.line },
  hint: {
    paddingTop: 40,
    paddingHorizontal: 24,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 22,
    color: c.ink3,
    textAlign: 'center',
  },
  footnote: {
    marginTop: 12,
    paddingHorizontal: 4,
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 17,
    color: c.ink3,
  },
}));
