/*
 * Builds two cards: one for the book in progress, with its page count and a button to log, and one
 * that proposes a first candidate when there is no such book. Both are put together from the same
 * header, book row and main button. They keep no state: data and handlers come in as props, and a
 * null handler removes its button. A press on a book row opens the page of that book.
 */
import { type ReactNode } from 'react';
import { Pressable, View } from 'react-native';

import { useToday } from '@/lib/use-today';
import { type Book } from '@/store/books';
import { type BookInProgress, type ReadingNow } from '@/store/reading-now';
import { type UiStrings } from '@/strings';
import { Card } from '@/ui/card';
import { CardSkeleton } from '@/ui/card-skeleton';
import { CoverThumb } from '@/ui/cover-thumb';
import { IconBookmark, IconHelp } from '@/ui/icons';
import { openRoute } from '@/ui/open-route';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { ageAndLength } from '../lanes/book-facts-line';
import { type Candidate } from './candidates';
import { dayText, etaText, genreLabel, modeText } from './reading-texts';

/**
 * Shared by the real cover and its skeleton, so that the texts beside them start at the same place
 * before and after loading.
 */
const COVER = 76;

interface PartHeaderProps {
  title: string;
  /**
   * A string is drawn in the header's own text style, any other node as it is. Null leaves the end
   * of the row empty.
   */
  right?: ReactNode;
  onHelp: () => void;
}

/**
 * The flexible space between the help button and `right` pushes the latter to the far end. The
 * help button has only an icon, so its spoken label is the title followed by a question mark.
 */
export function PartHeader({ title, right, onHelp }: PartHeaderProps) {
  const s = useStyles();
  const { ink3 } = useColors();
  return (
    <View style={s.header}>
      <Text accessibilityRole="header" style={s.label}>
        {title}
      </Text>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${title} ?`}
        hitSlop={10}
        onPress={onHelp}
      >
        <IconHelp size={16} color={ink3} />
      </Pressable>
      <View style={s.space} />
      {typeof right === 'string' ? <Text style={s.aside}>{right}</Text> : right}
    </View>
  );
}

interface KeepReadingProps {
  book: BookInProgress;
  /**
   * At 0 the header says nothing about the week.
   */
  daysThisWeek: number;
  /**
   * Changes only the wording of the button. Whether there is a button depends on `onLog`.
   */
  isChild: boolean;
  onHelp: () => void;
  /** Null for those who may not log. */
  onLog: (() => void) | null;
}

/** The book that the child is reading. */
export function KeepReading({ book, daysThisWeek, isChild, onHelp, onLog }: KeepReadingProps) {
  const s = useStyles();
  const { school: t } = useStrings().planPage;
  const { onAccent } = useColors();
  const today = useToday();
  const { pages, page_no: page } = book;
  // An empty result leaves out the line at the bottom of the book row.
  const eta = etaText(book.days_left, t, today);
  // The bar and the page count need the length of the book, so they are left out when `pages` is
  // null. Page 30 of 120 fills 25% of the track. Page 150 of 120 would give 125%, which is capped
  // at 100% so that the bar can't outgrow its track.
  return (
    <Card style={s.card}>
      <PartHeader
        title={t.continueLabel}
        right={daysThisWeek > 0 ? t.weekDays(daysThisWeek) : null}
        onHelp={onHelp}
      />
      <BookRow id={book.book_id} title={book.title} cover={book.cover_url}>
        <Text style={s.meta}>
          {t.lastLogged(modeText(book.mode, t), dayText(book.last_read, t, today), page)}
        </Text>
        {pages && (
          <View style={s.progress}>
            <View aria-hidden style={s.track}>
              <View style={[s.bar, { width: `${Math.min(100, (100 * page) / pages)}%` }]} />
            </View>
            <Text style={s.meta}>{t.pagesOf(page, pages)}</Text>
          </View>
        )}
        {eta && <Text style={s.eta}>{eta}</Text>}
      </BookRow>
      {onLog && (
        <MainButton
          icon={<IconBookmark size={18} color={onAccent} />}
          label={isChild ? t.continueBtnChild : t.logBtn}
          onPress={onLog}
        />
      )}
    </Card>
  );
}

interface PickOneProps {
  /**
   * While it is undefined the header is missing, and the help button with it. The rest of the card
   * doesn't wait for it.
   */
  reading: ReadingNow | undefined;
  /** The first candidate; null when there is none, or none yet. */
  first: Candidate | null;
  /**
   * Goes before `first`: the skeleton shows even if a candidate is already there, and the start
   * button is held back.
   */
  loading: boolean;
  /** Why no candidates can be loaded now; null when they can. */
  unreachable: string | null;
  isChild: boolean;
  onHelp: () => void;
  /**
   * Null removes the start button, but the proposed book can still be opened.
   */
  onStart: ((book: Book) => void) | null;
}

/** Proposes a book to begin with, when the child isn't reading any. */
export function PickOne(props: PickOneProps) {
  const { reading, first, loading, unreachable, isChild, onHelp, onStart } = props;
  const s = useStyles();
  const t = useStrings();
  const { onAccent } = useColors();
  const { school } = t.planPage;
  // Stays undefined both before `reading` is there and when it names no finished book. The header
  // then has nothing at its right.
  const last = reading?.last_finished;
  // The cases are tried in order: loading, then a candidate, then a text. A candidate is therefore
  // shown even when `unreachable` is set. Without one, `unreachable` replaces the title and drops
  // the body, which only fits an empty result. While loading, the scan link is disabled and
  // transparent instead of removed, so that it keeps its room in the card.
  return (
    <Card style={s.card}>
      {reading && (
        <PartHeader
          title={school.startLabel}
          right={last ? school.lastTook(last.days) : null}
          onHelp={onHelp}
        />
      )}
      {loading ? (
        <FeatureSkeleton />
      ) : first ? (
        <BookRow id={first.book.id} title={first.book.title} cover={first.book.cover_url}>
          <CandidateTexts candidate={first} t={t} />
        </BookRow>
      ) : (
        <View style={s.none}>
          <Text style={s.title}>{unreachable ?? school.nextEmptyTitle}</Text>
          {!unreachable && (
            <Text style={s.meta}>{isChild ? school.nextEmptyBodyChild : school.nextEmptyBody}</Text>
          )}
        </View>
      )}
      {!loading && first && onStart && (
        <MainButton
          icon={<MIcon name="autoStories" size={18} color={onAccent} />}
          label={school.startBtn}
          onPress={() => onStart(first.book)}
        />
      )}
      <Pressable
        accessibilityRole="link"
        disabled={loading}
        hitSlop={8}
        onPress={() => openRoute('/scan?mode=read')}
        style={[s.other, loading && s.hidden]}
      >
        <Text style={s.meta}>
          {`${school.scanOther} `}
          <Text style={s.link}>{school.scanOtherLink}</Text>
        </Text>
      </Pressable>
    </Card>
  );
}

/**
 * Takes the strings from `PickOne`, which has them already. The line of facts is left out when
 * empty, so that it doesn't add a gap above the reason.
 */
function CandidateTexts({ candidate: { book, why }, t }: { candidate: Candidate; t: UiStrings }) {
  const s = useStyles();
  const facts = ageAndLength(book, t);
  return (
    <>
      {facts !== '' && <Text style={s.meta}>{facts}</Text>}
      <Text numberOfLines={2} style={s.eta}>
        {t.planPage.school.whyLong(why, t.goalLabel, genreLabel(t))}
      </Text>
    </>
  );
}

interface BookRowProps {
  id: string;
  title: string;
  cover: string | null;
  children: ReactNode;
}

/**
 * The children lie inside the link, so pressing them opens the book as well. The main button
 * stands outside this row and keeps its own action.
 */
function BookRow({ id, title, cover, children }: BookRowProps) {
  const s = useStyles();
  return (
    <Pressable accessibilityRole="link" onPress={() => openRoute(`/book/${id}`)} style={s.book}>
      <CoverThumb uri={cover} title={title} width={COVER} />
      <View style={s.texts}>
        <Text numberOfLines={2} style={s.title}>
          {title}
        </Text>
        {children}
      </View>
    </Pressable>
  );
}

/**
 * Uses the styles of `BookRow`, so that the real row can take its place with little movement.
 * Screen readers skip it. The widths also serve as keys and must differ from each other.
 */
function FeatureSkeleton() {
  const s = useStyles();
  return (
    <View aria-hidden style={s.book}>
      <CardSkeleton height={102} style={s.coverSkeleton} />
      <View style={s.texts}>
        {(['80%', '56%', '68%'] as const).map((width) => (
          <CardSkeleton key={width} height={14} style={{ width }} />
        ))}
      </View>
    </View>
  );
}

interface MainButtonProps {
  icon: ReactNode;
  label: string;
  onPress: () => void;
}

/**
 * The icon arrives finished, so the caller has to give it the `onAccent` colour that the label
 * gets here.
 */
function MainButton({ icon, label, onPress }: MainButtonProps) {
  const s = useStyles();
  return (
    <Pressable accessibilityRole="button" onPress={onPress} style={s.main}>
      {icon}
      <Text style={s.mainText}>{label}</Text>
    </Pressable>
  );
}

/**
 * The track clips its overflow, which keeps a very short bar within the rounded ends.
 */
const useStyles = themedStyles((c) => ({
  card: { gap: 14 },
  header: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 6 },
  label: {
    fontFamily: Font.semibold,
    fontSize: 13,
    lineHeight: 18,
    letterSpacing: 0.4,
    color: c.inkMid,
  },
  space: { flex: 1 },
  aside: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
  book: { flexDirection: 'row', gap: 14 },
  texts: { flex: 1, gap: 6 },
  title: { fontFamily: Font.bold, fontSize: 17, lineHeight: 24, color: c.ink },
  meta: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  eta: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.accentText },
  progress: { gap: 4 },
  track: {
    height: 6,
    borderRadius: Radius.pill,
    overflow: 'hidden',
    backgroundColor: c.track,
  },
  bar: { height: '100%', borderRadius: Radius.pill, backgroundColor: c.accent },
  none: { gap: 4 },
  coverSkeleton: { width: COVER, borderRadius: 10 },
  other: { alignSelf: 'center' },
  hidden: { opacity: 0 },
  link: { fontFamily: Font.semibold, color: c.accentText },
  main: {
    minHeight: 46,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    borderRadius: Radius.pill,
    backgroundColor: c.accent,
  },
  mainText: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.onAccent },
}));
