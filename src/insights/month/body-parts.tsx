/*
 * Holds three sections of the month's report, the books, the badges and the earlier months, and
 * the heading they share. The sections get their data as props and keep no state of their own. The
 * badges and the past months draw nothing when their list is empty, heading included, while the
 * books are drawn in any case. Lists are cut by position, so the order in which the caller passes
 * them decides what is shown. Taps lead away through the router or through a callback of the page.
 */
import { type Href, router } from 'expo-router';
import { Pressable, View } from 'react-native';

import { otherYear } from '@/lib/day';
import { unbroken } from '@/lib/unbroken';
import { artKey, type EarnedBadge } from '@/milestones/badge';
import { BadgeImage } from '@/milestones/badge-image';
import { badgeDate, badgeTitle } from '@/milestones/badge-texts';
import { Card } from '@/ui/card';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { Cover } from './cover';
import { type ReportMonth } from './months';
import { type MonthReport } from './report';

interface SectionTitleProps {
  text: string;
  /**
   * Smaller words on the same line as the title, read out as part of the header. An empty string
   * counts as no note.
   */
  note?: string | null;
  /** Leads to a page with more about this section. */
  link?: { label: string; onPress: () => void };
}

export function SectionTitle({ text, note, link }: SectionTitleProps) {
  const s = useStyles();
  return (
    <View style={s.head}>
      <Text accessibilityRole="header" style={s.title}>
        {text}
        {!!note && <Text style={s.note}>{`  ${note}`}</Text>}
      </Text>
      {link && (
        <Pressable accessibilityRole="link" hitSlop={10} onPress={link.onPress}>
          <Text style={s.link}>{link.label}</Text>
        </Pressable>
      )}
    </View>
  );
}

/**
 * Keeps the card short in a month with many books. The rest is only given as a number.
 */
const MOST_COVERS = 20;

/**
 * The books read most come first, then all the month's books up to the limit, then a row for each
 * set. Without any top books their label and the divider below them go too, so the card doesn't
 * start with an empty block.
 */
export function BooksOfMonth({ report }: { report: MonthReport }) {
  const s = useStyles();
  const { monthReport: t, milestones } = useStrings();
  const { top, booksRead, freshBooks, sets } = report;
  // Books are matched by id, so the two lists needn't share the same objects.
  const fresh = new Set(freshBooks.map(({ book_id }) => book_id));
  // With 23 books this is 3, and the line below the covers tells of 3 more. With 20 or fewer it is
  // zero or negative, and the line is left out.
  const more = booksRead.length - MOST_COVERS;
  return (
    <View style={s.section}>
      <SectionTitle text={t.whatRead} />
      <Card style={s.card}>
        {top.length > 0 && (
          <>
            <Text style={s.label}>{t.mostRead}</Text>
            <View style={s.covers}>
              {top.map((book) => (
                <Cover key={book.book_id} book={book} width={64} count={book.count} />
              ))}
            </View>
            <View style={s.divider} />
          </>
        )}
        <Text style={s.label}>{t.readThisMonth(booksRead.length)}</Text>
        <View style={s.covers}>
          {booksRead.slice(0, MOST_COVERS).map((book) => (
            <Cover key={book.book_id} book={book} width={52} fresh={fresh.has(book.book_id)} />
          ))}
        </View>
        {more > 0 && <Text style={[s.text, s.more]}>{t.shareMore(more)}</Text>}
        {sets.map(({ id, book }) => (
          <View key={id} style={s.setRow}>
            <View style={s.divider} />
            <View style={s.set}>
              <BadgeImage art="set" size={44} />
              <View style={s.setTexts}>
                <Text style={s.strong}>{milestones.once.set}</Text>
                <Text numberOfLines={1} style={s.text}>
                  {book?.title}
                </Text>
              </View>
            </View>
          </View>
        ))}
      </Card>
    </View>
  );
}

interface BadgesOfMonthProps {
  badges: EarnedBadge[];
  /**
   * If null, the milestones page is opened without naming a child.
   */
  childId: string | null;
}

export function BadgesOfMonth({ badges, childId }: BadgesOfMonthProps) {
  const s = useStyles();
  const t = useStrings();
  if (badges.length === 0) return null;
  // The link in the heading calls this without a badge, and a tap on a badge passes its id.
  const open = (badge?: string) => {
    // Entries without a value are dropped, so that the word "undefined" never gets into the
    // address. Badge "a b" of child "c1" gives badge=a%20b&child=c1, and the heading's link for
    // the same child gives just child=c1.
    const query = Object.entries({ badge, child: childId ?? undefined })
      .flatMap(([key, value]) => (value ? `${key}=${encodeURIComponent(value)}` : []))
      .join('&');
    // The cast is for the type checker alone. If the route is renamed, nothing here will point it
    // out.
    router.push(`/milestones?${query}` as Href);
  };
  // Shows the last four badges of the array: of six, the third to the sixth. Four fit because each
  // may take a quarter of the row at most, which also keeps a single badge from stretching across
  // the card.
  return (
    <View style={s.section}>
      <SectionTitle
        text={t.monthReport.badges}
        link={{ label: t.monthReport.toMilestones, onPress: () => open() }}
      />
      <Card style={s.badges}>
        {badges.slice(-4).map((badge) => (
          <Pressable
            key={badge.id}
            accessibilityRole="button"
            onPress={() => open(badge.id)}
            style={s.badge}
          >
            <BadgeImage art={artKey(badge.key, badge.tier)} size={56} />
            <Text numberOfLines={4} style={[s.strong, s.centred]}>
              {unbroken(badgeTitle(t, badge))}
            </Text>
            <Text style={s.text}>{badgeDate(t, badge.date)}</Text>
          </Pressable>
        ))}
      </Card>
    </View>
  );
}

/**
 * Counted from the start of the list, so the caller has to put the months that matter most first.
 */
const PAST_SHOWN = 3;

interface PastMonthsProps {
  past: ReportMonth[];
  onOpen: (month: string) => void;
}

export function PastMonths({ past, onOpen }: PastMonthsProps) {
  const s = useStyles();
  const { monthReport: t } = useStrings();
  if (past.length === 0) return null;
  // The month is text like "2024-03": its part from the sixth character on is read as the number
  // 3. Rows after the first have a line above them, so lines appear only between months.
  return (
    <View style={s.section}>
      <SectionTitle text={t.past} />
      <Card style={s.list}>
        {past.slice(0, PAST_SHOWN).map(({ month, days }, at) => (
          <Pressable
            key={month}
            accessibilityRole="button"
            onPress={() => onOpen(month)}
            style={({ pressed }) => [s.month, at > 0 && s.ruled, pressed && s.pressed]}
          >
            <Text style={s.strong}>
              {t.pastRow(Number(month.slice(5)), days, otherYear(month))}
            </Text>
            <Text style={s.text}>›</Text>
          </Pressable>
        ))}
      </Card>
    </View>
  );
}

/**
 * The row of a set repeats the card's gap of 14, because its divider and its content sit together
 * in one view, where the gap of the card doesn't reach.
 */
const useStyles = themedStyles((c) => ({
  section: { gap: 12 },
  head: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between', gap: 12 },
  title: { flexShrink: 1, fontFamily: Font.bold, fontSize: 18, lineHeight: 25, color: c.ink },
  note: { fontFamily: Font.regular, fontSize: 14, color: c.ink3 },
  link: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.accentText },
  card: { gap: 14 },
  label: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.ink3 },
  covers: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 12, rowGap: 14 },
  divider: { height: 1, backgroundColor: c.line },
  text: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  strong: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.ink },
  centred: { textAlign: 'center' },
  more: { textAlign: 'right' },
  setRow: { gap: 14 },
  set: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  setTexts: { flex: 1, gap: 2 },
  badges: { flexDirection: 'row', gap: 8 },
  badge: { flex: 1, maxWidth: '25%', alignItems: 'center', gap: 4 },
  list: { paddingVertical: 4 },
  month: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
    paddingVertical: 14,
  },
  ruled: { borderTopWidth: 1, borderTopColor: c.line },
  pressed: { opacity: 0.6 },
}));
