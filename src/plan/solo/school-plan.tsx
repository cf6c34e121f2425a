/*
 * Puts together the plan page of a child that reads alone: the book being read or a first pick, up
 * to two more books in progress, the school lists and a strip of next books. Readings and
 * candidates are loaded here, while the list block reports its books upwards through onLanes. From
 * these three sources the page works out which candidates are still worth showing, so that a book
 * does not appear twice. Starting a book leads a child to the shared reading route and anyone else
 * to the log sheet. After a log, readings and candidates are loaded again.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { useIsGuest } from '@/api/guest';
import { type Book } from '@/store/books';
import { type Goals } from '@/store/goals';
import { type BookInProgress, getReadingNow } from '@/store/reading-now';
import { CoverThumb } from '@/ui/cover-thumb';
import { IconRefresh } from '@/ui/icons';
import { InfoSheet } from '@/ui/info-sheet';
import { openRoute } from '@/ui/open-route';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { useCandidateCount } from '../card-sizes';
import { SchoolListBlock } from '../lanes/school-list-block';
import { useKeptLoad } from '../lanes/use-kept-load';
import { CandidateStrip } from './candidate-strip';
import { KeepReading, PartHeader, PickOne } from './feature-card';
import { LogSheet } from './log-sheet';
import { modeText } from './reading-texts';
import { useCandidates } from './use-candidates';

interface SchoolPlanProps {
  childId: string | null;
  goals: Goals;
  canLog: boolean;
  canEditPlan: boolean;
  /** Opens the settings, where the user chooses the lists to follow. */
  onOpenLists: () => void;
  /**
   * Passed on to the readings, the candidates and the list block, so that one change reloads all
   * three.
   */
  reloadKey: number;
  candKey: number;
  isChild: boolean;
}

/**
 * Selects the text of the help sheet, which both parts of the page share.
 */
type Topic = 'reading' | 'next';

/** The plan of a child that reads alone: what it is reading, and what could come next. */
export function SchoolPlan(props: SchoolPlanProps) {
  const { childId, goals, canLog, isChild, reloadKey, candKey } = props;
  const s = useStyles();
  const { ink2 } = useColors();
  const t = useStrings();
  const { school } = t.planPage;
  const now = useKeptLoad(() => getReadingNow(childId), childId ?? '', reloadKey);
  const count = useCandidateCount();
  const next = useCandidates({ childId, count, reloadKey, candKey });
  // Stands in for the next books when none could be had: a guest reads that an account is needed,
  // others that the connection is missing.
  const unreachable = useIsGuest() ? t.guest.needAccount : school.nextOffline;
  // Books reported by the list block, stored with the child they belong to. After a switch to
  // another child the old books remain here until the new lists report.
  const [lanes, setLanes] = useState<{ of: string | null; books: Book[] }>({ of: null, books: [] });
  const [topic, setTopic] = useState<Topic>('reading');
  const [helps, setHelps] = useState(false);
  // Whether the log sheet is open, and which book it has selected, are kept together, so that
  // opening it sets both at once.
  const [logs, setLogs] = useState<{ visible: boolean; bookId: string | null }>({
    visible: false,
    bookId: null,
  });

  // Empty while the readings load as well as when there are none; PickOne tells the two apart by
  // its loading prop.
  const reading = now.data?.reading ?? [];
  const current = reading[0];
  // Ignores lists that still belong to the child shown before; they would hide candidates of the
  // present one.
  const laneBooks = lanes.of === childId ? lanes.books : [];
  // Ids of books with a place elsewhere on the page. All books in progress count, even those after
  // the third, which get no row but can still be chosen in the log sheet.
  const elsewhere = new Set([
    ...laneBooks.map(({ id }) => id),
    ...reading.map(({ book_id }) => book_id),
  ]);
  // With candidates A, B and C, and B on a school list, A and C remain.
  const visible = (next.entries ?? []).filter(({ book_id }) => !elsewhere.has(book_id));
  // Without a book in progress, the first candidate already fills the PickOne card, so the strip
  // starts at the second: of five visible books it shows four.
  const strip = current ? visible : visible.slice(1);

  // Returns a handler for one topic. Closing the sheet resets only helps, so the topic keeps its
  // text until help is opened again.
  const help = (about: Topic) => () => {
    setTopic(about);
    setHelps(true);
  };
  // A child goes straight to the reading route; for others the log sheet opens with this book
  // selected. Callers check canLog first and pass null in place of the handler.
  const read = (bookId: string) =>
    isChild ? openRoute(`/coread/${bookId}`) : setLogs({ visible: true, bookId });
  // Takes a whole book, as PickOne and the list block hand one over, where read needs just the id.
  const start = ({ id }: Pick<Book, 'id'>) => read(id);
  // Keeps bookId, so the sheet does not lose its selected book at the moment it closes.
  const closeLogs = () => setLogs((was) => ({ ...was, visible: false }));
  const focuses = goals.focuses.map(t.goalLabel).join(t.common.listSep);
  return (
    <View style={s.page}>
      {current ? (
        <KeepReading
          book={current}
          daysThisWeek={now.data?.days_this_week ?? 0}
          isChild={isChild}
          onHelp={help('reading')}
          onLog={canLog ? () => read(current.book_id) : null}
        />
      ) : (
        <PickOne
          reading={now.data}
          first={visible[0] ?? null}
          loading={!now.data || !next.entries}
          unreachable={next.offline ? unreachable : null}
          isChild={isChild}
          onHelp={help('reading')}
          onStart={canLog ? start : null}
        />
      )}
      {reading.slice(1, 3).map((book) => (
        <ReadingRow key={book.book_id} book={book} />
      ))}
      <SchoolListBlock
        key={childId}
        childId={childId}
        canEdit={props.canEditPlan}
        canLog={canLog}
        isChild={isChild}
        onManage={props.onOpenLists}
        onStart={start}
        onLanes={(books) => setLanes({ of: childId, books })}
        reloadKey={reloadKey}
      />
      {strip.length > 0 && (
        <View style={s.next}>
          <PartHeader
            title={current ? school.nextTitle : school.alsoTitle}
            right={
              <Pressable
                accessibilityRole="button"
                aria-busy={next.shuffling}
                disabled={next.shuffling}
                hitSlop={10}
                onPress={() => void next.shuffle()}
                style={[s.shuffle, next.shuffling && s.busy]}
              >
                <IconRefresh size={15} color={ink2} />
                <Text style={s.shuffleText}>{school.shuffle}</Text>
              </Pressable>
            }
            onHelp={help('next')}
          />
          <CandidateStrip entries={strip} />
        </View>
      )}
      {current && next.entries && visible.length === 0 && (
        <Text style={s.quiet}>{next.offline ? unreachable : school.nextEmptyTitle}</Text>
      )}
      {!isChild && <Text style={s.quiet}>{school.footer(goals.minutes_per_session, focuses)}</Text>}
      <InfoSheet
        visible={helps}
        {...helpTexts(topic, isChild, school)}
        cta={t.gotIt}
        onClose={() => setHelps(false)}
      />
      <LogSheet
        visible={logs.visible}
        preselect={logs.bookId}
        reading={reading}
        candidates={[...visible, ...laneBooks.map((book) => ({ book }))]}
        childId={childId}
        defaultMinutes={goals.minutes_per_session}
        soloOnly={isChild}
        onClose={closeLogs}
        onLogged={() => {
          // A log can change both sides: the book may now be in progress, and it may no longer be
          // a next book. Refreshing the candidates also reads again which books are unread.
          now.reload();
          next.refresh();
        }}
        onOther={() => openRoute('/scan?mode=read')}
      />
    </View>
  );
}

/**
 * Picks title and body by topic; the title is the same for all, while the body has a wording of
 * its own for a child.
 */
function helpTexts(
  topic: Topic,
  isChild: boolean,
  t: ReturnType<typeof useStrings>['planPage']['school'],
) {
  return topic === 'next'
    ? { title: t.helpNextTitle, body: isChild ? t.helpNextBodyChild : t.helpNextBody }
    : { title: t.helpReadingTitle, body: isChild ? t.helpReadingBodyChild : t.helpReadingBody };
}

/**
 * A further book in progress, shown below the main card. It opens the book's own page and offers
 * no logging.
 */
function ReadingRow({ book }: { book: BookInProgress }) {
  const s = useStyles();
  const { school: t } = useStrings().planPage;
  // A page count of null or 0 leaves out the total and shows the page alone. In the line built
  // from it below, a mode without a text is filtered out, so no separator is left dangling.
  const page = book.pages ? t.pagesOf(book.page_no, book.pages) : t.pageAt(book.page_no);
  return (
    <Pressable
      accessibilityRole="link"
      onPress={() => openRoute(`/book/${book.book_id}`)}
      style={s.reading}
    >
      <CoverThumb uri={book.cover_url} title={book.title} width={40} radius={6} />
      <View style={s.texts}>
        <Text numberOfLines={1} style={s.title}>
          {book.title}
        </Text>
        <Text style={s.meta}>{[modeText(book.mode, t), page].filter(Boolean).join(' · ')}</Text>
      </View>
    </Pressable>
  );
}

const useStyles = themedStyles((c, shadows) => ({
  page: { gap: 18 },
  reading: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 12,
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  texts: { flex: 1, gap: 2 },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  meta: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  next: { gap: 10 },
  shuffle: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  busy: { opacity: 0.45 },
  shuffleText: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.ink2 },
  quiet: {
    textAlign: 'center',
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 20,
    color: c.ink3,
  },
}));
