/*
 * Shows how far a child has come with one followed list and what can be done next. `SchoolLaneRow`
 * chooses between three bodies: a finished list with a link to its successor, the next book at
 * home, or the first missing book. A child and a grown-up see different things for a missing book:
 * the child can ask for it, the grown-up gets a summary and, if allowed, a button to fill the
 * gaps. Starting, filling and wishing are left to the caller's callbacks, while links to books and
 * lists are opened here.
 */
import { type ReactNode } from 'react';
import { Pressable, View } from 'react-native';

import { type Book } from '@/store/books';
import { type ListSummary } from '@/store/book-lists';
import { type ListItem } from '@/store/list-items';
import { type UiStrings } from '@/strings';
import { CoverThumb } from '@/ui/cover-thumb';
import { openRoute } from '@/ui/open-route';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { StatusTag } from '../list-parts/list-pills';
import { ListProgressBar } from '../list-parts/list-progress';
import { declinedText } from '../lists/page/item-badges';
import { LaneTitle, PillLink } from './block-parts';
import { type ListLane, nextOfficialList } from './list-lane';

interface SchoolLaneRowProps {
  lane: ListLane;
  lists: ListSummary[];
  /** The list's next book; undefined when there is none, or when it could not be loaded. */
  nextBook: Book | undefined;
  /**
   * Not enough by itself for the start button, which needs a loaded `nextBook` too.
   */
  canLog: boolean;
  canEdit: boolean;
  isChild: boolean;
  onStart: (book: Book) => void;
  /**
   * Called from the pill below a next book or from the button in `Missing`; the two are never
   * shown together.
   */
  onFill: () => void;
  onWish: (item: ListItem) => void;
}

/** One followed list: its next book, or why there is none. */
export function SchoolLaneRow(props: SchoolLaneRowProps) {
  const { lane, nextBook, canLog, canEdit, isChild, onFill } = props;
  const s = useStyles();
  const t = useStrings();
  const { lanes } = t;
  const { counts, next } = lane;
  // The loaded book goes first, as it may differ from the list's item, for instance a volume of a
  // listed set. Without it, the item stands in with its `book_id` as `id`, so the line can still
  // be shown and tapped, but not started.
  const book = nextBook ?? (next && { ...next.item, id: next.item.book_id });
  // Missing books that are all wished for already leave nothing to fill, so the button goes away
  // even though books are still missing.
  const canFill = canEdit && !isChild && lane.missingUnwished > 0;
  // Completeness is checked first, so a finished list shows no bar, book or pill. `Missing` comes
  // last and gets `canFill` passed on, because the pill here appears only beside a next book.
  return (
    <View style={s.lane}>
      <LaneTitle list={lane.list} after={lanes.readOf(counts.done, counts.total)} />
      {!lane.complete && <ListProgressBar counts={counts} height={6} />}
      {lane.complete ? (
        <Complete lane={lane} lists={props.lists} />
      ) : next && book ? (
        <BookLine
          id={book.id}
          cover={book.cover_url}
          label={lanes.nextLabel(next.n)}
          title={book.title}
          meta={next.item.note ?? lanes.haveMeta(book.pages)}
        >
          {canLog && nextBook && (
            <ActButton label={lanes.start} onPress={() => props.onStart(nextBook)} />
          )}
        </BookLine>
      ) : (
        <Missing {...props} canFill={canFill} />
      )}
      {next && canFill && !lane.complete && (
        <PillLink
          label={
            lane.onShelf === 1
              ? lanes.onlyOne(counts.missing)
              : t.bookLists.missPill(counts.missing)
          }
          onPress={onFill}
        />
      )}
    </View>
  );
}

/**
 * The link to the following list shows only the part of its title before the first " · ", so "Age
 * 4 · Spring" becomes "Age 4". Without a successor, only the line about completion remains.
 */
function Complete({ lane, lists }: { lane: ListLane; lists: ListSummary[] }) {
  const s = useStyles();
  const { accentText } = useColors();
  const t = useStrings();
  const following = nextOfficialList(lane.list, lists);
  return (
    <>
      <View style={s.done}>
        <MIcon name="workspacePremium" size={18} color={accentText} />
        <Text style={s.doneText}>
          {t.lanes.done(lane.completedAt && t.shortDate(lane.completedAt))}
        </Text>
      </View>
      {following && (
        <PillLink
          label={t.bookLists.nextList(following.title.split(' · ')[0]!)}
          onPress={() => openRoute(`/list/${following.id}`)}
        />
      )}
    </>
  );
}

function Missing(props: SchoolLaneRowProps & { canFill: boolean }) {
  const { lane, isChild, canFill, onFill, onWish } = props;
  const s = useStyles();
  const t = useStrings();
  const { firstMissing, counts } = lane;
  // A list can be incomplete and still have neither a next nor a missing book, an empty one for
  // example. Then only the title and the bar are shown.
  if (!firstMissing) return null;
  const { item, n } = firstMissing;
  const { lanes } = t;
  // The child's line gets no `id`, so it doesn't open a page; its only action is the wish.
  if (isChild) {
    return (
      <BookLine
        cover={item.cover_url}
        label={lanes.kidMissing(n)}
        title={item.title}
        meta={item.note}
      >
        <ChildWish item={item} t={t} onWish={() => onWish(item)} />
      </BookLine>
    );
  }
  // Decides both texts below. With 5 books, of which 2 are at home and read and 3 missing, it is
  // false and the text says that all are read. If one of the 2 were still being read, it would say
  // that all are started.
  const none = lane.onShelf === 0;
  return (
    <View style={s.book}>
      <View style={s.faded}>
        <CoverThumb uri={item.cover_url} title={item.title} width={44} radius={6} />
      </View>
      <View style={s.texts}>
        <Text style={s.title}>
          {none ? lanes.noneAtHome : counts.reading > 0 ? lanes.allStarted : lanes.allRead}
        </Text>
        <Text numberOfLines={2} style={s.meta}>
          {none ? lanes.noneAtHomeSub(n, item.title) : lanes.allReadSub(counts.missing, item.title)}
        </Text>
      </View>
      {canFill && <ActButton label={lanes.fill(lane.missingUnwished)} onPress={onFill} />}
    </View>
  );
}

interface ChildWishProps {
  item: ListItem;
  t: UiStrings;
  onWish: () => void;
}

/** A child asks the grown-ups for a book, and sees what they said. */
function ChildWish({ item, t, onWish }: ChildWishProps) {
  const s = useStyles();
  const { bookLists, wishReview } = t;
  // The order of these checks matters: an open request is named even if the book counts as wished
  // for.
  if (item.wish_status === 'pending')
    return <StatusTag tone="grey" label={bookLists.childPending} />;
  // Comes before the refusal, so a book that was declined once but is wished for now doesn't show
  // the old answer.
  if (item.wished) return <StatusTag tone="tint" label={bookLists.wishedAlready} />;
  // Covers a book that was never asked for, whose status is null, and any status not handled
  // above.
  if (item.wish_status !== 'declined')
    return <ActButton label={bookLists.childWant} onPress={onWish} />;
  // After a refusal the child sees the answer and can ask again, through the same `onWish` as the
  // first time.
  return (
    <View style={s.declined}>
      <StatusTag tone="grey" label={declinedText(item, wishReview)} />
      <ActButton label={wishReview.askAgain} onPress={onWish} />
    </View>
  );
}

interface BookLineProps {
  /** The book whose page a tap opens. Without an id, the line can't be tapped. */
  id?: string;
  cover: string | null;
  /**
   * Left out together with its line of text when missing or empty, as `meta` is.
   */
  label?: string;
  title: string;
  meta: string | null;
  children: ReactNode;
}

/**
 * The children stand beside the tappable part and not inside it, so pressing a button there
 * doesn't open the book's page as well.
 */
export function BookLine({ id, cover, label, title, meta, children }: BookLineProps) {
  const s = useStyles();
  // Built once for both cases, so the line looks the same whether or not it can be tapped.
  const content = (
    <>
      <CoverThumb uri={cover} title={title} width={44} radius={6} />
      <View style={s.texts}>
        {!!label && <Text style={s.label}>{label}</Text>}
        <Text numberOfLines={1} style={s.title}>
          {title}
        </Text>
        {!!meta && (
          <Text numberOfLines={1} style={s.meta}>
            {meta}
          </Text>
        )}
      </View>
    </>
  );
  return (
    <View style={s.book}>
      {id ? (
        <Pressable
          accessibilityRole="link"
          onPress={() => openRoute(`/book/${id}`)}
          style={s.opens}
        >
          {content}
        </Pressable>
      ) : (
        <View style={s.opens}>{content}</View>
      )}
      {children}
    </View>
  );
}

/**
 * The touch area reaches 8 points beyond the visible button on each side.
 */
export function ActButton({ label, onPress }: { label: string; onPress: () => void }) {
  const s = useStyles();
  return (
    <Pressable accessibilityRole="button" hitSlop={8} onPress={onPress} style={s.act}>
      <Text style={s.actText}>{label}</Text>
    </Pressable>
  );
}

/**
 * `opens` and `texts` take the width that is left over, so long titles are cut and the buttons
 * keep their size. `declined` is held to 46% because a long refusal would otherwise squeeze the
 * book's title.
 */
const useStyles = themedStyles((c) => ({
  lane: { gap: 10 },
  done: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  doneText: { fontFamily: Font.medium, fontSize: 13.5, lineHeight: 19, color: c.accentText },
  book: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  opens: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1, gap: 1 },
  label: { fontFamily: Font.medium, fontSize: 12, lineHeight: 17, color: c.accentText },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  meta: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
  faded: { opacity: 0.45 },
  declined: { alignItems: 'flex-end', gap: 6, maxWidth: '46%' },
  act: {
    paddingHorizontal: 14,
    paddingVertical: 8,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  actText: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.tintInk },
}));
