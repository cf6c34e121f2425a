/*
 * Lets the user put one or several books, or the whole set of a volume, on lists or take them off.
 * `useListMarks` loads which lists hold what; a tap changes these marks at once, writes, and loads
 * them again. Successful changes raise a flag, and `flush` turns it into one `onChanged` and one
 * sync when the sheet has closed or unmounts. A new list takes another path: the sheet closes
 * first, then a prompt asks for the name, and `create` reports by itself.
 */
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';

import { fetchRelatedBookIds, relatedQuery } from '@/api/related-books';
import { notify } from '@/capsule';
import { Limits } from '@/constants/limits';
import { failureSlot } from '@/lib/failure';
import { ScopeLeft, scopeGuard } from '@/lib/scope';
import { toggled } from '@/lib/toggled';
import { useLatest } from '@/lib/use-latest';
import {
  createListWith,
  type ListMarks,
  loadListMarks,
  setOnList,
  setWholeSetOnList,
} from '@/plan/list-parts/list-marks';
import { type ListSummary } from '@/store/book-lists';
import { sync } from '@/sync';
import { BottomSheet } from '@/ui/bottom-sheet';
import { FadeScroll } from '@/ui/fade-scroll';
import { PageState } from '@/ui/page-state';
import { PromptModal } from '@/ui/prompt-modal';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useAfterSheet } from '@/ui/use-after-sheet';
import { useStrings } from '@/ui/use-strings';

import { SheetHead } from '../page/sheet-head';
import { ListChoiceRow } from './list-choice-row';

/** The sync after a new list waits a moment, so that it also sends what the user does next. */
const SYNC_AFTER_MS = 1500;

interface AddToListSheetProps {
  visible: boolean;
  bookId: string;
  /** Several books at once, in place of `bookId`. */
  bookIds?: string[];
  /** How the notices name the book or books. */
  bookTitle: string;
  onClose: () => void;
  /** Called when the sheet has closed after changes, and when a new list has been made. */
  onChanged?: () => void;
}

/** Puts a book into the family's own lists, or takes it out again. */
export function AddToListSheet(props: AddToListSheetProps) {
  const { visible, bookId, bookIds, bookTitle, onClose, onChanged } = props;
  const s = useStyles();
  const { sheet } = useColors();
  const t = useStrings();
  // What the list toggle and a new list write. The whole-set toggle uses the id of the set
  // instead.
  const targets = bookIds ?? [bookId];
  const { marks, setMarks, error, load } = useListMarks(visible, bookId, bookIds);
  const [naming, setNaming] = useState(false);
  const after = useAfterSheet();
  // A ref, because raising the flag needs no render.
  const changed = useRef(false);

  // Lowering the flag before reporting makes a second call harmless: closing and then unmounting
  // reports once.
  const flush = useLatest(() => {
    if (!changed.current) return;
    changed.current = false;
    onChanged?.();
    void sync();
  });
  // Covers a page that goes away before the sheet has reported itself closed.
  useEffect(() => () => flush.current(), [flush]);

  /** Shows at once what a tap does, then writes it. After a failure, it shows what is stored. */
  const change = async (
    shown: Partial<ListMarks>,
    list: ListSummary,
    removes: boolean,
    write: () => Promise<string>,
  ) => {
    // Taken before the first await, and used for the write as well as the reload.
    const guard = scopeGuard();
    // Merges just the marks that the tap touches; without loaded marks there is nothing to change.
    setMarks((was) => was && { ...was, ...shown });
    try {
      const detail = await guard(write());
      // The stored marks replace the guessed ones. This matters for a whole set, whose write may
      // also take its volumes off the list.
      await guard(load());
      changed.current = true;
      const { removedToast, addedToast } = t.bookLists;
      notify(removes ? removedToast(list.title) : addedToast(list.title), {
        tone: removes ? 'info' : 'success',
        detail,
        route: `/list/${list.id}`,
      });
    } catch (failure) {
      // Once the scope has been left, neither a message nor a reload follows.
      if (failure instanceof ScopeLeft) return;
      // Undoes the guess by showing what is stored. A failure of this reload is swallowed, so that
      // the message is about the write.
      await load().catch(() => undefined);
      failureSlot.call(failure);
    }
  };
  const toggle = ({ holding }: ListMarks, list: ListSummary) => {
    // The direction comes from the marks as drawn when the row was tapped, so the write does what
    // the user saw.
    const removes = holding.has(list.id);
    void change({ holding: toggled(holding, list.id) }, list, removes, async () => {
      await setOnList(list.id, targets, !removes);
      return t.common.bookTitle(bookTitle);
    });
  };
  const toggleSet = ({ covering, setOfVolume }: ListMarks, list: ListSummary) => {
    // Books without a set have nothing to toggle here.
    if (!setOfVolume) return;
    const { id, title } = setOfVolume;
    const removes = covering.has(list.id);
    void change({ covering: toggled(covering, list.id) }, list, removes, async () => {
      const merged = await setWholeSetOnList(list.id, id, !removes);
      // `merged` is the result of the write: if it is zero, the notice names just the set,
      // otherwise it passes the number on as well.
      return merged ? t.bookLists.setMergedDetail(title, merged) : t.common.bookTitle(title);
    });
  };

  // Makes a list that holds the books from the start. The prompt closes before the name is
  // checked, so a blank name simply ends it.
  const create = async (text: string) => {
    setNaming(false);
    const name = text.trim();
    if (!name) return;
    try {
      const listId = await scopeGuard()(createListWith(name, targets));
      // Not awaited, so the notice doesn't depend on it.
      void fetchRelatedBookIds(relatedQuery(name));
      // Called directly rather than through the flag: the sheet has already closed, so no `flush`
      // from closing is still to come.
      onChanged?.();
      notify(t.bookLists.addedToast(name), {
        tone: 'success',
        detail: t.common.bookTitle(bookTitle),
        route: `/list/${listId}`,
      });
      setTimeout(() => void sync(), SYNC_AFTER_MS);
    } catch (failure) {
      if (!(failure instanceof ScopeLeft)) failureSlot.call(failure);
    }
  };

  return (
    <>
      <BottomSheet
        visible={visible}
        onClose={onClose}
        onClosed={() => {
          // Reports changes first, then runs what was waiting for the sheet to close, such as the
          // prompt for a name.
          flush.current();
          after.onClosed();
        }}
        action={{
          label: t.bookLists.sheetNew,
          icon: 'plus',
          onPress: () => {
            // Registered before `onClose`, so that it is in place when the sheet reports itself
            // closed.
            after.then(() => setNaming(true));
            onClose();
          },
        }}
        dismiss={{ label: t.common.cancel, onPress: onClose }}
      >
        <SheetHead title={t.bookLists.sheetTitle} />
        {marks?.setOfVolume && (
          <Text style={s.line}>
            {t.bookLists.setOf(marks.setOfVolume.title, marks.setOfVolume.count)}
          </Text>
        )}
        {bookIds && <Text style={s.line}>{t.familySet.listAll(bookIds.length)}</Text>}
        {!marks && !!error && (
          <PageState
            embedded
            of={{ data: undefined, error, loading: false, reload: () => void load().catch(ignore) }}
          />
        )}
        {marks?.lists.length === 0 && <Text style={s.empty}>{t.bookLists.sheetEmpty}</Text>}
        {marks && marks.lists.length > 0 && (
          <FadeScroll
            fadeColor={sheet}
            containerStyle={s.lists}
            showsVerticalScrollIndicator={false}
          >
            <View style={s.rows}>
              {marks.lists.map((list) => (
                <ListChoiceRow
                  key={list.id}
                  list={list}
                  holds={marks.holding.has(list.id)}
                  covers={marks.covering.has(list.id)}
                  ofSet={!!marks.setOfVolume}
                  onToggle={() => toggle(marks, list)}
                  onToggleSet={() => toggleSet(marks, list)}
                />
              ))}
            </View>
          </FadeScroll>
        )}
      </BottomSheet>
      <PromptModal
        visible={naming}
        title={t.bookLists.newList}
        description={t.bookLists.newListDesc}
        placeholder={t.bookLists.titlePlaceholder}
        maxLength={Limits.listTitle}
        onCancel={() => setNaming(false)}
        onSubmit={(text) => void create(text)}
      />
    </>
  );
}

/** The sheet itself shows why the lists couldn't be loaded. */
const ignore = () => undefined;

/** Which lists hold the book; loaded at each opening, and kept until the next. */
function useListMarks(visible: boolean, bookId: string, bookIds?: string[]) {
  const [marks, setMarks] = useState<ListMarks | null>(null);
  // The sheet shows this just while there are no marks, so an old error doesn't hide lists that
  // loaded later.
  const [error, setError] = useState<unknown>(null);
  // Numbers the loads, so that a slow one can't overwrite a newer one. If load 1 answers after
  // load 2 has begun, 1 no longer equals 2 and its marks are dropped.
  const turn = useRef(0);
  const load = useLatest(async () => {
    const own = ++turn.current;
    try {
      const loaded = await loadListMarks(bookId, bookIds);
      if (own === turn.current) setMarks(loaded);
    } catch (failure) {
      setError(failure);
      // Passed on because callers react differently: a failed change reports it, an opening clears
      // the marks, and a retry ignores it.
      throw failure;
    }
  });
  // The caller may pass a new array on each render. The joined ids, such as `a,b`, change just
  // when the books or their order do, so the effect doesn't load again needlessly.
  const key = (bookIds ?? [bookId]).join();
  useEffect(() => {
    // After a failure, the marks of the last opening must go: they may be those of another book.
    if (visible) load.current().catch(() => setMarks(null));
  }, [visible, key, load]);
  return { marks, setMarks, error, load: () => load.current() };
}

/**
 * The height limit on `lists` makes a long choice scroll inside the sheet.
 */
const useStyles = themedStyles((c) => ({
  line: { marginTop: 4, fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  empty: {
    marginVertical: 28,
    textAlign: 'center',
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 21,
    color: c.ink3,
  },
  lists: { maxHeight: 340, marginTop: 14 },
  rows: { gap: 8 },
}));
