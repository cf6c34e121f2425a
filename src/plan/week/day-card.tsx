/*
 * Draws one day of the plan as a card: a header with the date, then either a message for a day
 * without books or a block for each book. DayCard hands its own props on to BookBlock, which looks
 * the book up in the day's sets to learn whether it is read or off the shelf. Those two answers
 * decide the tag, the reason, the dimming and the buttons. Nothing is kept in state here: a tap
 * goes out through a callback, and the card changes once it gets a new day.
 */
import { Fragment } from 'react';
import { Pressable, View } from 'react-native';

import { type PlanDay } from '@/store/plan-days';
import { type PickedBook } from '@/store/plan-picks';
import { type PlanBook, type PlanWhy } from '@/store/plans';
import { type UiStrings } from '@/strings';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, Space, themedStyles, useColors } from '@/ui/theme';

import { planReason } from '@/milestones/plan-texts';
import { SourceTag } from './source-tag';
import { TodayCover } from './today-cover';

/**
 * What a tap on a book can do. An optional callback that is left out takes its button off the
 * card.
 */
export interface DayCardActions {
  onOpenBook: (bookId: string) => void;
  /** Only for those who may log a reading. */
  onCoread?: (bookId: string) => void;
  /**
   * isRead is the state before the tap, so true asks to undo the reading. The date is that of the
   * card, which needn't be today.
   */
  onCheck: (bookId: string, isRead: boolean, date: string) => void;
  /** Only for those who may plan. */
  onSwap?: (bookId: string, title: string, why: PlanWhy | null) => void;
}

interface DayCardProps extends DayCardActions {
  day: PlanDay;
  /**
   * Set from outside, as the pager also needs it to work out where the cards snap.
   */
  width: number;
  picks: PickedBook[];
  /**
   * The ids of books that can't be swapped, even on a day still to come.
   */
  pickIds: ReadonlySet<string>;
  /**
   * Titles by list id. A book whose list has no title in here gets no tag.
   */
  listTitles: ReadonlyMap<string, string>;
  t: UiStrings;
}

/** What is read on one day of the plan. */
export function DayCard(props: DayCardProps) {
  const { day, width, t } = props;
  const s = useStyles();
  const { planPage } = t;
  // The month is cut out of the date's text: "2026-03-02" gives "03", and so 3. The key of a block
  // holds its position as well as the book's id, so that a book planned twice on one day doesn't
  // give the same key twice.
  return (
    <View style={[s.card, { width }]}>
      <View style={s.header}>
        <Text style={[s.day, day.isToday && s.today]}>
          {day.isToday
            ? planPage.todayLabel(day.duration_min)
            : planPage.dayLabel(day.jsDay, day.duration_min)}
        </Text>
        <Text style={s.date}>
          {planPage.dateShort(Number(day.date.slice(5, 7)), day.dayOfMonth)}
        </Text>
      </View>
      {day.books.length === 0 ? (
        <View style={s.rest}>
          <Text style={s.restTitle}>{planPage.restTitle}</Text>
          <Text style={s.restBody}>{planPage.restBody}</Text>
        </View>
      ) : (
        day.books.map((book, no) => (
          <Fragment key={`${no} ${book.book_id}`}>
            {no > 0 && <View style={s.divider} />}
            <BookBlock {...props} book={book} />
          </Fragment>
        ))
      )}
    </View>
  );
}

/**
 * One book of the day. What isn't named here, the callbacks among it, ends up in "on". A book that
 * is off the shelf keeps its cover and title, which still open it, but a note takes the place of
 * its reason, and the tag, the tip and all buttons go.
 */
function BookBlock({
  book,
  day,
  picks,
  pickIds,
  listTitles,
  t,
  ...on
}: DayCardProps & { book: PlanBook }) {
  const s = useStyles();
  const c = useColors();
  // The defaults stand in for undefined, so that onSwap and the labels get a string as title, and
  // why is null when the book has none.
  const { book_id: id, title = '', why = null, focus } = book;
  const isRead = day.readBookIds.has(id);
  const isOff = day.offShelfIds.has(id);
  const reason = reasonLine(book, isRead, t);
  // A past day can't be replanned, but its books can still be checked in: an unread book of
  // yesterday has the check-in button and no swap button. The swap button needs onSwap as well.
  const canSwap = !isOff && !isRead && !day.isPast && !pickIds.has(id);
  return (
    <View style={[s.block, (isRead || isOff) && s.dimmed]}>
      <View style={s.top}>
        <Pressable
          accessibilityRole="link"
          accessibilityLabel={title}
          onPress={() => on.onOpenBook(id)}
        >
          <TodayCover bookId={id} title={title} picks={picks} />
        </Pressable>
        <View style={s.texts}>
          <Pressable accessibilityRole="link" onPress={() => on.onOpenBook(id)} style={s.words}>
            <Text style={s.title}>{title}</Text>
            {!isOff && <SourceTag why={why} listTitles={listTitles} t={t} />}
            {isOff ? (
              <Text style={s.reason}>{t.planPage.offShelf}</Text>
            ) : (
              reason !== '' && <Text style={s.reason}>{reason}</Text>
            )}
          </Pressable>
          {on.onSwap && canSwap && (
            <Pressable
              accessibilityRole="button"
              accessibilityLabel={`${t.planPage.swap} ${title}`}
              hitSlop={8}
              onPress={() => on.onSwap?.(id, title, why)}
              style={s.swap}
            >
              <MIcon name="swapHoriz" size={16} color={c.accentText} />
              <Text style={s.swapText}>{t.planPage.swap}</Text>
            </Pressable>
          )}
        </View>
      </View>
      {!isOff && !!focus && (
        <View style={s.tip}>
          <MIcon name="lightbulb" size={16} color={c.tintInk} />
          <Text style={s.tipText}>{focus}</Text>
        </View>
      )}
      {!isOff && (
        <View style={s.buttons}>
          {on.onCoread && (
            <Pressable
              accessibilityRole="button"
              onPress={() => on.onCoread?.(id)}
              style={s.button}
            >
              <MIcon name="autoStories" size={17} color={c.ink2} />
              <Text style={s.buttonText}>{t.planPage.startCoread}</Text>
            </Pressable>
          )}
          <Pressable
            accessibilityRole="button"
            onPress={() => on.onCheck(id, isRead, day.date)}
            style={[s.button, isRead && s.read]}
          >
            <MIcon
              name="checkCircle"
              filled={isRead}
              size={17}
              color={isRead ? c.onAccent : c.ink2}
            />
            <Text style={[s.buttonText, isRead && s.readText]}>
              {isRead ? t.planPage.undoRead : t.planPage.markRead}
            </Text>
          </Pressable>
        </View>
      )}
    </View>
  );
}

/**
 * The line that tells why the book is in the plan. It is left out for lists and picks, which the
 * tag above it names already. Once the book is read, only a goal still holds: "Not finished yet", for
 * example, doesn't. A reason in the service's own words stays.
 */
function reasonLine(book: PlanBook, isRead: boolean, t: UiStrings): string {
  // A book without a why gets an empty code, which is neither said by the tag nor a goal. So its
  // line goes to planReason while it is unread, and is dropped once it is read.
  const code = book.why?.code ?? '';
  const isSaid = ['list', 'must'].includes(code);
  const isOver = isRead && code !== 'goal';
  // With no reason of its own, a book with the code "list" gives an empty line, read or not;
  // "unread" gives one only after the reading; "goal" goes to planReason both times. If
  // book.reason has text, planReason is asked whatever the code is.
  return (isSaid || isOver) && !book.reason ? '' : planReason(book, t);
}

/**
 * In the rows, "texts" takes the width that the cover leaves, so that long titles wrap. The swap
 * button is aligned to the start, or it would stretch over the whole column and take taps beside
 * its words. Dimming covers a block with its buttons, but they still work.
 */
const useStyles = themedStyles((c, shadows) => ({
  card: {
    padding: Space.cardPad,
    borderRadius: Radius.cardLg,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  header: { flexDirection: 'row', justifyContent: 'space-between', gap: 12, marginBottom: 14 },
  day: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.ink2 },
  today: { color: c.accentText },
  date: { fontFamily: Font.regular, fontSize: 13, lineHeight: 20, color: c.ink3 },
  rest: { gap: 6, paddingVertical: 18 },
  restTitle: { fontFamily: Font.bold, fontSize: 18, lineHeight: 25, color: c.ink },
  restBody: { fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink3 },
  divider: { height: 1, marginVertical: 16, backgroundColor: c.line },
  block: { gap: 12 },
  dimmed: { opacity: 0.55 },
  top: { flexDirection: 'row', gap: 14 },
  texts: { flex: 1, gap: 8 },
  words: { gap: 4 },
  title: { fontFamily: Font.semibold, fontSize: 16, lineHeight: 22, color: c.ink },
  reason: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  swap: { alignSelf: 'flex-start', flexDirection: 'row', alignItems: 'center', gap: 4 },
  swapText: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.accentText },
  tip: {
    flexDirection: 'row',
    gap: 8,
    padding: 12,
    borderRadius: Radius.chip,
    backgroundColor: c.tintSoft,
  },
  tipText: { flex: 1, fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.tintInk },
  buttons: { flexDirection: 'row', gap: 10 },
  button: {
    flex: 1,
    minHeight: 42,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    paddingHorizontal: 4,
    borderRadius: Radius.pill,
    backgroundColor: c.chipSoft,
  },
  buttonText: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 19, color: c.ink2 },
  read: { backgroundColor: c.accent },
  readText: { color: c.onAccent },
}));
