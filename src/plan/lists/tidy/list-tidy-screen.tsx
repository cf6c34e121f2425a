/*
 * Lets the user reorder a list, edit the notes and remove books, with one page action for both
 * saving and removing. The screen loads the list with its items and hands them to `Arranging`,
 * which copies them into its own state and works on that copy. `finish` writes the order and notes
 * back and leaves, while `remove` deletes the picked books and then takes them out of the copy.
 * Going back without `finish` drops the new order and the notes.
 */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { toggled } from '@/lib/toggled';
import { useAction } from '@/lib/use-action';
import { useLoad } from '@/lib/use-load';
import { getBookList, type ListSummary } from '@/store/book-lists';
import { type ListItem, listBookListItems } from '@/store/list-items';
import { sync } from '@/sync';
import { leavePageOr } from '@/ui/leave-page';
import { BackButton } from '@/ui/back-button';
import { PageState } from '@/ui/page-state';
import { Text } from '@/ui/text';
import { Column, Font, themedStyles, useCapsuleInset } from '@/ui/theme';
import { usePageAction } from '@/ui/use-page-action';
import { useStrings } from '@/ui/use-strings';

import { isOfficial } from '../list-facts';
import { removeItemsIfSure } from '../page/list-actions';
import { saveTidied } from './save-tidied';
import { TidyList } from './tidy-list';

/**
 * Null stands for a list that is missing or official and so can't be tidied here. The screen tells
 * it from undefined, which means that there is no result yet.
 */
async function load(id: string) {
  const [list, items] = await Promise.all([getBookList(id), listBookListItems(id, null)]);
  return list && !isOfficial(list) ? { list, items } : null;
}

/** Puts one of the family's lists in order. */
export function ListTidyScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const s = useStyles();
  const { bookLists: t } = useStrings();
  const insets = useSafeAreaInsets();
  const loaded = useLoad(() => load(id), id);
  // Serves the back button as well as the end of `finish`, and saves nothing itself.
  const leave = () => leavePageOr(`/list/${id}`);
  // `Arranging` reads the items into its state only when it mounts, so `key={id}` is needed:
  // without it, another list would be shown with the order and notes of the one before.
  return (
    <View style={[s.page, { paddingTop: insets.top + 12 }]}>
      <View style={s.header}>
        <BackButton onPress={leave} />
        <Text accessibilityRole="header" numberOfLines={1} style={s.title}>
          {t.tidying}
        </Text>
      </View>
      {loaded.data ? (
        <Arranging key={id} {...loaded.data} onDone={leave} />
      ) : loaded.data === null ? (
        <Text style={s.gone}>{t.listGone}</Text>
      ) : (
        <PageState of={loaded} embedded />
      )}
    </View>
  );
}

interface ArrangingProps {
  list: ListSummary;
  items: ListItem[];
  onDone: () => void;
}

/** The new order and the notes are stored once the user is done; removed books are gone at once. */
function Arranging({ list, items, onDone }: ArrangingProps) {
  const { bookLists: t, common } = useStrings();
  const bottom = useCapsuleInset();
  // Holds the ids of the books still on the list, in their new order. `items` keeps the loaded
  // state, removed books included.
  const [order, setOrder] = useState(() => items.map((item) => item.book_id));
  // A missing note becomes an empty text, so each loaded book has an entry.
  const [notes, setNotes] = useState<ReadonlyMap<string, string>>(
    () => new Map(items.map((item) => [item.book_id, item.note ?? ''])),
  );
  const [picked, setPicked] = useState<ReadonlySet<string>>(new Set());
  // Built from `items` and not from `order`, so each id in `order` has an entry here. The `!` in
  // `remove` relies on that.
  const byId = new Map(items.map((item) => [item.book_id, item]));

  // Books removed meanwhile are still in `items` and are left out here. With items a, b, c, b
  // removed and c moved up, `kept` is a, c and `order` is c, a. The sync starts after saving, so
  // that it finds the changes, and isn't waited for.
  const finish = useAction(async (live) => {
    const kept = items.filter((item) => order.includes(item.book_id));
    await saveTidied(list.id, { order, items: kept, notes });
    void sync();
    if (live()) onDone();
  });
  // If the removal does not go through, the picks stay as they are. The update works on `was` and
  // not on the `order` from before the question, so a move made in the meantime is kept.
  const remove = useAction(async () => {
    const books = order.filter((id) => picked.has(id));
    const gone = books.map((id) => byId.get(id)!);
    if (!(await removeItemsIfSure(list, gone))) return;
    setOrder((was) => was.filter((id) => !books.includes(id)));
    setPicked(new Set());
  });
  // While books are picked, the button removes them and can't save. The user has to remove or
  // unpick them before the button for being done comes back.
  usePageAction({
    key: 'list-tidy',
    // Only this button saves, so an open question must not take its place in the capsule.
    urgent: true,
    ...(picked.size > 0
      ? {
          label: t.tidyRemove(picked.size),
          icon: 'remove',
          busy: remove.busy,
          onPress: remove.run,
        }
      : { label: common.done, icon: 'check', busy: finish.busy, onPress: finish.run }),
  });
  // Notes and picks are replaced by new collections instead of being changed in place, since React
  // would not notice a change inside the same Map or Set. Picking all takes the ids from `order`,
  // so removed books are not picked again.
  return (
    <TidyList
      order={order}
      setOrder={setOrder}
      byId={byId}
      notes={notes}
      onNote={(id, note) => setNotes((was) => new Map(was).set(id, note))}
      picked={picked}
      onTogglePick={(id) => setPicked((was) => toggled(was, id))}
      onPickAll={(on) => setPicked(new Set(on ? order : []))}
      bottomPad={bottom}
    />
  );
}

const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.ground },
  header: {
    ...Column,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingBottom: 12,
  },
  title: { flex: 1, fontFamily: Font.bold, fontSize: 22, lineHeight: 30, color: c.ink },
  gone: {
    paddingTop: 60,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 22,
    color: c.ink3,
    textAlign: 'center',
  },
}));
