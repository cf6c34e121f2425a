/*
 * Draws each kind of row that the picker's list can hold, from headings and books to placeholders
 * and messages. PickerRowView chooses by the row's type and gives it the height that the list has
 * reckoned with. Books appear as full rows or as covers in a sideways strip, and both take their
 * tick and press behaviour from pickState. No row keeps state: a tap goes to the caller, and the
 * tick changes when a new `inList` comes down.
 */
import { ActivityIndicator, Pressable, ScrollView, View } from 'react-native';

import { type PickableBook } from '@/store/book-picker';
import { CardSkeleton } from '@/ui/card-skeleton';
import { CoverThumb } from '@/ui/cover-thumb';
import { KeepSwipe } from '@/ui/swipes';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { isCovered, isSetVolume, pickMeta, type PickerRow, ROW_HEIGHT } from './picker-rows';

export interface Picking {
  inList: ReadonlySet<string>;
  onToggle: (book: PickableBook) => void;
  /**
   * Left out, no row offers to add a whole set.
   */
  onAddSet?: (book: PickableBook) => void;
  /** Called when the user taps the link above the wishes, which folds and unfolds them. */
  onFold: () => void;
  onSearchWeb: (query: string) => void;
}

export function PickerRowView({ row, ...picking }: Picking & { row: PickerRow }) {
  const s = useStyles();
  const { accent } = useColors();
  const { bookLists: t } = useStrings();
  // The list places rows by this same table, so a row that grew with its content would overlap the
  // next one.
  const height = { height: ROW_HEIGHT[row.type] };
  switch (row.type) {
    // The count is compared with undefined, so that a count of 0 is still shown.
    case 'head':
      return (
        <View style={[s.head, height]}>
          <Text accessibilityRole="header" numberOfLines={1} style={s.headLabel}>
            {row.count === undefined ? row.label : `${row.label}  ${row.count}`}
          </Text>
          {row.busy && <ActivityIndicator size="small" color={accent} />}
          {row.note && <Text style={s.note}>{row.note}</Text>}
          {row.link && (
            <Pressable accessibilityRole="button" hitSlop={10} onPress={picking.onFold}>
              <Text style={s.link}>{row.link}</Text>
            </Pressable>
          )}
        </View>
      );
    // The strip scrolls inside a vertical list, which Android allows only with
    // nestedScrollEnabled. It needs its own keyboardShouldPersistTaps too, or the first tap on a
    // cover would just close the keyboard. All its books are rendered at once, as a ScrollView
    // doesn't recycle them.
    case 'strip':
      return (
        <KeepSwipe style={height}>
          <ScrollView
            horizontal
            nestedScrollEnabled
            keyboardShouldPersistTaps="handled"
            showsHorizontalScrollIndicator={false}
            contentContainerStyle={s.strip}
          >
            {row.books.map((book) => (
              <StripBook key={book.id} book={book} {...picking} />
            ))}
          </ScrollView>
        </KeepSwipe>
      );
    case 'book':
      return <BookRow book={row.book} {...picking} />;
    // Placeholders are hidden from screen readers, since they carry no information.
    case 'skelHead':
    case 'skelSummary':
      return (
        <View aria-hidden style={[s.center, height]}>
          <CardSkeleton height={14} style={s.skelText} />
        </View>
      );
    case 'skeleton':
      return (
        <View aria-hidden style={[s.book, height]}>
          <CardSkeleton height={61} style={s.skelCover} />
          <View style={s.texts}>
            <CardSkeleton height={14} style={s.skelText} />
            <CardSkeleton height={11} style={s.skelMeta} />
          </View>
        </View>
      );
    // The live region lets a screen reader announce new results while the focus stays in the
    // search field. The count is a nested text so that it can be bold within the sentence.
    case 'summary':
      return (
        <View style={[s.center, height]}>
          <Text accessibilityLiveRegion="polite" numberOfLines={1} style={s.summary}>
            {`${row.lead} `}
            <Text style={s.found}>{row.count}</Text>
            {` ${row.tail}`}
          </Text>
        </View>
      );
    // The link passes on the query that found nothing, which may lag behind the search field while
    // the user is typing.
    case 'nomatch':
      return (
        <View style={[s.words, height]}>
          <Text accessibilityLiveRegion="polite" numberOfLines={2} style={s.text}>
            {t.pickNoMatch(row.query)}
          </Text>
          <Pressable
            accessibilityRole="button"
            hitSlop={10}
            onPress={() => picking.onSearchWeb(row.query)}
          >
            <Text style={s.link}>{`${t.pickGoSearch} ›`}</Text>
          </Pressable>
        </View>
      );
    case 'more':
    case 'empty':
      return (
        <View style={[s.words, height]}>
          <Text style={s.text}>{row.text}</Text>
        </View>
      );
  }
}

type BookProps = Pick<Picking, 'inList' | 'onToggle' | 'onAddSet'> & { book: PickableBook };

/**
 * Works out one book's state for both layouts. A covered book is shown as added even when its own
 * id isn't in `inList`, and it can't be tapped, so it can't be taken off by itself.
 */
function pickState({ book, inList, onToggle }: BookProps) {
  const covered = isCovered(book, inList);
  const added = covered || inList.has(book.id);
  // `as const` keeps the role as the literal 'checkbox'; as a plain string it wouldn't fit the
  // type that Pressable expects. `disabled` blocks the tap, while accessibilityState tells screen
  // readers about it.
  return {
    covered,
    added,
    check: {
      accessibilityRole: 'checkbox',
      accessibilityLabel: book.title,
      accessibilityState: { checked: added, disabled: covered },
      'aria-checked': added,
      disabled: covered,
      // The same call puts a book on or takes it off; the receiver decides which.
      onPress: () => onToggle(book),
    } as const,
  };
}

function BookRow(props: BookProps) {
  const { book, inList, onAddSet } = props;
  const s = useStyles();
  const { accentText } = useColors();
  const { bookLists: t } = useStrings();
  const { covered, added, check } = pickState(props);
  // The book, the set button and the badge are separate targets side by side, so a tap on the set
  // button doesn't toggle the book as well. That button passes on the volume, and the receiver
  // finds the set from it. The badge repeats the action of the checkbox for touch, and is
  // therefore hidden from screen readers and skipped by the Tab key.
  return (
    <View style={[s.book, { height: ROW_HEIGHT.book }]}>
      <Pressable {...check} style={s.pick}>
        <CoverThumb uri={book.cover_url} title={book.title} width={44} radius={6} />
        <View style={s.texts}>
          <Text numberOfLines={1} style={s.title}>
            {book.title}
          </Text>
          <Text numberOfLines={1} style={s.meta}>
            {pickMeta(book, inList, t)}
          </Text>
        </View>
      </Pressable>
      {onAddSet && !covered && isSetVolume(book) && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${t.addSet} · ${book.set_title}`}
          hitSlop={8}
          onPress={() => onAddSet(book)}
          style={s.chip}
        >
          <MIcon name="add" size={13} color={accentText} />
          <Text style={s.chipLabel}>{t.addSet}</Text>
        </Pressable>
      )}
      <Pressable aria-hidden tabIndex={-1} disabled={covered} onPress={check.onPress}>
        <AddedBadge added={added} size={34} />
      </Pressable>
    </View>
  );
}

/**
 * The whole cover with its title is one target. There is no room for a set button here, so a
 * volume in the strip can only be toggled by itself.
 */
function StripBook(props: BookProps) {
  const { book } = props;
  const s = useStyles();
  const { added, check } = pickState(props);
  return (
    <Pressable {...check} style={s.stripBook}>
      <View>
        <CoverThumb uri={book.cover_url} title={book.title} width={64} radius={7} />
        <View style={s.stripBadge}>
          <AddedBadge added={added} size={24} />
        </View>
      </View>
      <Text numberOfLines={2} style={s.stripTitle}>
        {book.title}
      </Text>
    </Pressable>
  );
}

/**
 * Everything scales with `size`: 34 gives a radius of 17 and an icon of 20.4, 24 gives 12 and
 * 14.4. The `added` style comes last so that its colours replace those of the plain badge.
 */
function AddedBadge({ added, size }: { added: boolean; size: number }) {
  const s = useStyles();
  const c = useColors();
  return (
    <View
      style={[s.badge, { width: size, height: size, borderRadius: size / 2 }, added && s.added]}
    >
      <MIcon name={added ? 'check' : 'add'} size={size * 0.6} color={added ? c.onAccent : c.ink2} />
    </View>
  );
}

/**
 * Some sizes here repeat numbers used above. skelCover is 44 wide like the cover in BookRow, so
 * the text doesn't shift sideways when a book replaces its placeholder, and stripBook is 64 wide
 * like its cover. The badge in the strip sticks out 5 to the right, which the gap of 12 between
 * books leaves room for.
 */
const useStyles = themedStyles((c) => ({
  head: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingTop: 8 },
  headLabel: { flex: 1, fontFamily: Font.bold, fontSize: 14, lineHeight: 20, color: c.ink },
  note: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
  link: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.accentText },
  strip: { gap: 12 },
  stripBook: { width: 64, gap: 4 },
  stripTitle: { fontFamily: Font.regular, fontSize: 11, lineHeight: 14, color: c.ink2 },
  stripBadge: { position: 'absolute', right: -5, bottom: -4 },
  book: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  pick: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1, gap: 4 },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  meta: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 17, color: c.ink3 },
  chip: {
    height: 28,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 2,
    paddingHorizontal: 9,
    borderRadius: Radius.pill,
    backgroundColor: c.surface,
  },
  chipLabel: { fontFamily: Font.semibold, fontSize: 12, lineHeight: 16, color: c.accentText },
  badge: {
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: c.hairline,
    backgroundColor: c.surface,
  },
  added: { borderColor: c.accent, backgroundColor: c.accent },
  center: { justifyContent: 'center' },
  skelText: { width: '56%', borderRadius: 7 },
  skelMeta: { width: '34%', borderRadius: 6 },
  skelCover: { width: 44, borderRadius: 6 },
  summary: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink3 },
  found: { fontFamily: Font.bold, color: c.ink },
  words: { alignItems: 'center', justifyContent: 'center', gap: 10, paddingHorizontal: 12 },
  text: {
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 20,
    color: c.ink3,
    textAlign: 'center',
  },
}));
