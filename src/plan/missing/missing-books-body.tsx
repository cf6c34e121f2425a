/*
 * Shows the books of a list that are missing at home. Those that can be wished for are checkboxes,
 * and the rest carry a tag that says why not. The books and the choice come from `useMissingBooks`
 * as `m`, and a tap on a checkbox goes back through `m.toggle`. The button that adds the chosen
 * books is `m.action`, which is not drawn here but left to the caller.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { useMyAccess } from '@/api/access';
import { canAddWish, type ListItem } from '@/store/list-items';
import { type UiStrings } from '@/strings';
import { CoverThumb } from '@/ui/cover-thumb';
import { FadeScroll, peekHeight } from '@/ui/fade-scroll';
import { PageState } from '@/ui/page-state';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { Tick } from '../tick';
import { type MissingBooks } from './use-missing-books';

/** How many rows are visible at once. Half a row at the end shows that there are more. */
const ROWS = 4.5;
/**
 * Limits the box until a row has been measured, and also when there are too few books to cut one
 * in half.
 */
const MAX_HEIGHT = 380;

interface MissingBooksBodyProps {
  m: MissingBooks;
  listTitle: string;
  /**
   * If left out, the title with the number of missing books is shown.
   */
  header?: boolean;
  /** True when the books scroll in a box of their own, which shows a few rows at a time. */
  peek?: boolean;
}

export function MissingBooksBody({
  m,
  listTitle,
  header = true,
  peek = true,
}: MissingBooksBodyProps) {
  const s = useStyles();
  const { bookLists: t } = useStrings();
  // Stays 0 until the first row has been laid out.
  const [rowHeight, setRowHeight] = useState(0);
  // Comes after the hooks, because React needs the same hooks in the loading render as in the
  // loaded one. An empty list passes, since an empty array is truthy.
  if (!m.load.data) return <PageState of={m.load} embedded />;

  // Only the first row is measured, and the peek takes its height for every row.
  const rows = m.items.map((item, no) => (
    <View
      key={item.book_id}
      onLayout={no === 0 ? ({ nativeEvent }) => setRowHeight(nativeEvent.layout.height) : undefined}
    >
      <MissingRow
        item={item}
        checked={m.checked.has(item.book_id)}
        onToggle={() => m.toggle(item.book_id)}
      />
    </View>
  ));
  // Four books don't exceed 4.5, so their box just grows with them up to its limit. From five on,
  // the box gets a fixed height that cuts through the fifth row.
  const peeks = rowHeight > 0 && m.items.length > ROWS;
  return (
    <View>
      {header && <SheetTitle>{t.missingTitle(m.items.length)}</SheetTitle>}
      <Text numberOfLines={1} style={s.list}>
        {listTitle}
      </Text>
      {peek ? (
        <FadeScroll
          nestedScrollEnabled
          containerStyle={
            peeks ? { height: peekHeight(rowHeight, ROWS) } : { maxHeight: MAX_HEIGHT }
          }
        >
          {rows}
        </FadeScroll>
      ) : (
        rows
      )}
      {m.canScanIn && (
        <Text style={s.hint}>
          {`${t.missingScanHint} `}
          <Text accessibilityRole="link" onPress={m.scanIn} style={s.link}>
            {t.missingScan}
          </Text>
        </Text>
      )}
    </View>
  );
}

interface MissingRowProps {
  item: ListItem;
  /**
   * Has no effect for a book that can't be wished for, as its row shows no tick.
   */
  checked: boolean;
  onToggle: () => void;
}

function MissingRow({ item, checked, onToggle }: MissingRowProps) {
  const s = useStyles();
  const t = useStrings();
  const { isManager } = useMyAccess();
  const { read_age: age, author } = item;
  // Either part may be absent. The filter drops it, so the dot stands only between two parts; with
  // neither, the whole line is left out.
  const meta = [author, age && t.bookLists.readAge(age.min, age.max)].filter(Boolean).join(' · ');
  const addable = canAddWish(item);
  const content = (
    <>
      <CoverThumb uri={item.cover_url} title={item.title} width={36} radius={5} />
      <View style={s.texts}>
        <Text numberOfLines={1} style={s.book}>
          {item.title}
        </Text>
        {meta !== '' && (
          <Text numberOfLines={1} style={s.meta}>
            {meta}
          </Text>
        )}
      </View>
    </>
  );
  // A plain view can't be pressed, so such a book is never toggled. This agrees with `chosen` in
  // the hook, which leaves these books out as well.
  if (!addable) {
    return (
      <View style={s.row}>
        {content}
        <Text style={s.tag}>{wishTag(item, isManager, t)}</Text>
      </View>
    );
  }
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={item.title}
      accessibilityState={{ checked }}
      aria-checked={checked}
      onPress={onToggle}
      style={s.row}
    >
      {content}
      <Tick on={checked} size={24} />
    </Pressable>
  );
}

/**
 * Says why a book can't be wished for. It is called only when `canAddWish` is false, so the last
 * case takes whatever is neither wished nor pending as declined. `wished` is asked first and wins
 * over any status.
 */
function wishTag(item: ListItem, isManager: boolean, { bookLists, wishReview }: UiStrings): string {
  if (item.wished) return bookLists.wishedAlready;
  return item.wish_status === 'pending'
    ? wishReview.tagPending(wishReview.childFallback, isManager)
    : wishReview.tagDeclined;
}

const useStyles = themedStyles((c) => ({
  list: {
    marginTop: 2,
    marginBottom: 10,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 20,
    color: c.ink3,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 8 },
  texts: { flex: 1, gap: 2 },
  book: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  meta: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 17, color: c.ink3 },
  tag: {
    maxWidth: '46%',
    paddingHorizontal: 8,
    paddingVertical: 3,
    borderRadius: Radius.chip,
    overflow: 'hidden',
    backgroundColor: c.chipSoft,
    fontFamily: Font.medium,
    fontSize: 11,
    lineHeight: 15,
    color: c.inkMid,
  },
  hint: {
    marginTop: 12,
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 19,
    color: c.ink3,
  },
  link: { fontFamily: Font.semibold, color: c.accentText },
}));
