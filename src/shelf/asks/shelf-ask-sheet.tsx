/*
 * Asks through one bottom sheet that has two faces: the question, with an optional book head and a
 * row for each set, and a picker for the lender of a borrowed book. A local flag decides which
 * face shows, while the parent alone decides through `visible` whether the sheet is open. Nothing
 * is stored here. An answer leaves through `onShelve`, and the parent has to act on it and hide
 * the sheet.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { BottomSheet } from '@/ui/bottom-sheet';
import { CoverThumb } from '@/ui/cover-thumb';
import { MaybeButton } from '@/ui/maybe-button';
import { MIcon } from '@/ui/symbols';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type LenderPick, useLenderPicker } from '../lenders/use-lender-picker';
import { askRows, type SetAsk } from './set-ask';
import { SetCover } from './set-cover';

export interface AskedBook {
  title: string;
  author: string | null;
  cover_url: string | null;
}

/** `one`: the book by itself. `pick`: with the set whose button was tapped. */
export type ShelveHow = 'one' | 'pick';

interface ShelfAskSheetProps {
  visible: boolean;
  /**
   * Null if no set comes into question. The main button then reads `t.add` instead of
   * `t.onlyThis`, and no rows appear.
   */
  set: SetAsk | null;
  /** Shown at the top of the sheet, for pages that don't show the book themselves. */
  book?: AskedBook | null;
  /**
   * True if left out. With `assign`, the borrowing button is missing whatever this says.
   */
  borrowable?: boolean;
  /** The book is on the shelf, and only its set is in question. */
  assign?: boolean;
  /**
   * Counts only together with `assign`: the row of this set then shows a label where the others
   * have their button.
   */
  currentSetId?: string | null;
  /**
   * `setId` comes with `pick` alone, and a lender with `one` alone.
   */
  onShelve: (lender: LenderPick | null, how: ShelveHow, setId?: string) => void;
  /**
   * Without it, the rows have no chevron and pass no press handler on.
   */
  onPreview?: (setId: string) => void;
  onDismiss: () => void;
  onClosed: () => void;
}

/** Asks whether a book belongs on the family's shelf, and with which set. */
export function ShelfAskSheet(props: ShelfAskSheetProps) {
  // `SetRows` is given the raw `props`, without these defaults, so there a missing `book` or
  // `assign` is undefined.
  const { visible, set, book = null, borrowable = true, assign = false } = props;
  const { onShelve, onDismiss, onClosed } = props;
  const { shelfAsk: t } = useStrings();
  const s = useStyles();
  const [isLending, setIsLending] = useState(false);
  const [wasVisible, setWasVisible] = useState(visible);
  // Setting state while rendering makes React start over before it shows the old face. The flag is
  // reset on opening, not on closing: a sheet dismissed at the lender picker keeps that face while
  // it goes, and starts with the question next time. `wasVisible` has to follow at once, or this
  // would repeat without end.
  if (visible !== wasVisible) {
    setWasVisible(visible);
    if (visible) setIsLending(false);
  }
  // This hook must stay above the early return, since hooks have to run in the same order on each
  // render. `active` is what keeps it idle while the question shows.
  const lending = useLenderPicker({
    active: visible && isLending,
    // A borrowed book is shelved by itself, even if a set was offered.
    onPick: (lender) => onShelve(lender, 'one'),
  });

  // Both faces have a `BottomSheet` at their root, so React keeps the same sheet and changes its
  // content when the flag flips.
  if (isLending) {
    return (
      <BottomSheet
        visible={visible}
        onClosed={onClosed}
        onClose={onDismiss}
        scroll
        avoidKeyboard
        action={lending.action}
        secondary={{ label: t.back, kind: 'text', onPress: () => setIsLending(false) }}
      >
        <SheetTitle>{t.lenderTitle}</SheetTitle>
        {lending.body}
      </BottomSheet>
    );
  }
  const setTitle = assign ? t.whichSetTitle : t.setAskTitle;
  return (
    <BottomSheet
      visible={visible}
      onClosed={onClosed}
      onClose={onDismiss}
      scroll
      avoidKeyboard
      action={{
        label: set ? t.onlyThis : t.add,
        icon: 'plus',
        onPress: () => onShelve(null, 'one'),
      }}
      dismiss={{ label: assign ? t.close : t.notNow, icon: 'close', onPress: onDismiss }}
      secondary={
        borrowable && !assign
          ? { label: t.borrowed, kind: 'text', onPress: () => setIsLending(true) }
          : null
      }
    >
      <SheetTitle>{set ? setTitle : t.title}</SheetTitle>
      {book && <BookHead book={book} />}
      {set ? <SetRows {...props} set={set} /> : !book && <Text style={s.intro}>{t.sub}</Text>}
    </BottomSheet>
  );
}

/**
 * `!!author` makes an empty author count as missing, since a bare string must not end up directly
 * in a `View`.
 */
function BookHead({ book: { title, author, cover_url } }: { book: AskedBook }) {
  const s = useStyles();
  return (
    <View style={s.book}>
      <CoverThumb uri={cover_url} title={title} width={44} radius={6} />
      <View style={s.texts}>
        <Text numberOfLines={2} style={s.bookTitle}>
          {title}
        </Text>
        {!!author && (
          <Text numberOfLines={1} style={s.meta}>
            {author}
          </Text>
        )}
      </View>
    </View>
  );
}

/**
 * The sentence above the rows depends on their number and on `book`. One row without a book head
 * gives `t.inSet` with the volume's title; two rows below a book head give `t.inSomeSets`, as the
 * title is already in view. The set ids serve as keys, so `askRows` must not return a set twice.
 */
function SetRows({ set, book, ...props }: ShelfAskSheetProps & { set: SetAsk }) {
  const { shelfAsk: t } = useStrings();
  const s = useStyles();
  const rows = askRows(set);
  const isOne = rows.length === 1;
  const named = isOne ? t.inSet : t.inSets;
  const unnamed = isOne ? t.inOneSet : t.inSomeSets;
  return (
    <>
      <Text style={s.intro}>{book ? unnamed : named(set.volumeTitle)}</Text>
      <View style={s.card}>
        {rows.map((row, at) => (
          <View key={row.setId} style={[s.row, at > 0 && s.line]}>
            <SetRow row={row} onPreview={props.onPreview} />
            {props.assign && row.setId === props.currentSetId ? (
              <Text style={s.current}>{t.current}</Text>
            ) : (
              <Pressable
                accessibilityRole="button"
                accessibilityLabel={`${props.assign ? t.countHere : t.wholeSet}, ${row.title}`}
                hitSlop={8}
                onPress={() => props.onShelve(null, 'pick', row.setId)}
                style={s.pill}
              >
                <Text style={s.pillText}>{props.assign ? t.countHere : t.wholeSet}</Text>
              </Pressable>
            )}
          </View>
        ))}
      </View>
    </>
  );
}

/**
 * If there is no `onPreview`, `MaybeButton` receives undefined rather than a function that does
 * nothing.
 */
function SetRow({ row, onPreview }: { row: SetAsk; onPreview?: (setId: string) => void }) {
  const { shelfAsk: t } = useStrings();
  const s = useStyles();
  const { chevron } = useColors();
  return (
    <MaybeButton onPress={onPreview && (() => onPreview(row.setId))} style={s.main}>
      <SetCover uri={row.cover_url} title={row.title} />
      <View style={s.texts}>
        <Text numberOfLines={2} style={s.setTitle}>
          {row.title}
        </Text>
        <View style={s.metaLine}>
          <Text numberOfLines={1} style={s.meta}>
            {t.rowMeta(row.total, row.heldN)}
          </Text>
          {onPreview && <MIcon name="chevronRight" size={16} color={chevron} />}
        </View>
      </View>
    </MaybeButton>
  );
}

/**
 * `meta` may shrink, so a long line is cut short and the chevron beside it keeps its place.
 */
const useStyles = themedStyles((c) => ({
  intro: { marginTop: 6, fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink2 },
  book: { flexDirection: 'row', alignItems: 'center', gap: 14, marginTop: 14 },
  texts: { flex: 1, gap: 3 },
  bookTitle: { fontFamily: Font.semibold, fontSize: 16, lineHeight: 22, color: c.ink },
  meta: { flexShrink: 1, fontFamily: Font.regular, fontSize: 13, color: c.ink3 },
  metaLine: { flexDirection: 'row', alignItems: 'center', gap: 2 },
  card: { marginTop: 12, borderRadius: Radius.inner, backgroundColor: c.surface },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingRight: 14 },
  line: { borderTopWidth: 1, borderTopColor: c.line },
  main: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 12,
    paddingLeft: 14,
  },
  setTitle: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 20, color: c.ink },
  pill: {
    paddingHorizontal: 14,
    paddingVertical: 8,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  pillText: { fontFamily: Font.semibold, fontSize: 13, color: c.tintInk },
  current: { paddingHorizontal: 8, fontFamily: Font.medium, fontSize: 13, color: c.ink3 },
}));
