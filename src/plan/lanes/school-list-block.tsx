/*
 * Draws the card of the lists a child follows: a row for each shown list, one for the first pick,
 * and a link that unfolds the other lists. `loadSchoolLanes` delivers all of it in one object,
 * which `shownLanes` cuts down to rows and `onLanes` passes up as a flat array of books. The
 * missing sheet and the wish action both end in `reload`, so the rows follow what was changed
 * there. With neither lists nor a pick, an editor who isn't a child gets an invitation to choose a
 * list, and other users see nothing.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { Pressable, View } from 'react-native';

import { useAction } from '@/lib/use-action';
import { useHandler } from '@/lib/use-handler';
import { type Book } from '@/store/books';
import { type ListItem } from '@/store/list-items';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { isOfficial } from '../lists/list-facts';
import { askForItem } from '../lists/page/list-actions';
import { FollowedBlock } from './block-parts';
import { ageAndLength } from './book-facts-line';
import { ActButton, BookLine, SchoolLaneRow } from './school-lane-row';
import { loadSchoolLanes, type SchoolLanes, shownLanes } from './school-lanes';
import { useKeptLoad } from './use-kept-load';
import { useMissingSheet } from './use-missing-sheet';

interface SchoolListBlockProps {
  /**
   * With `null` the lanes still load, but a wish does nothing.
   */
  childId: string | null;
  canEdit: boolean;
  /**
   * Without it the pinned book has no start button. The list rows get the flag too.
   */
  canLog: boolean;
  isChild: boolean;
  onManage: () => void;
  onStart: (book: Book) => void;
  /** Gets the next books of the lists and picks, so that the page doesn't propose them again. */
  onLanes?: (books: Book[]) => void;
  /**
   * A changed value loads the lanes again. The first value doesn't, because `useKeptLoad` starts
   * out with it as the last one seen.
   */
  reloadKey: number;
}

/** What a child that reads alone takes next from the lists it follows. */
export function SchoolListBlock(props: SchoolListBlockProps) {
  const { childId, canEdit, canLog, isChild, onManage, onStart } = props;
  const { lanes: t } = useStrings();
  const [expanded, setExpanded] = useState(false);
  // The key has to be a string, so a `null` child gets a substitute there, while the loader itself
  // still receives `null`.
  const { data, reload } = useKeptLoad(
    () => loadSchoolLanes(childId),
    childId ?? '',
    props.reloadKey,
  );
  const missing = useMissingSheet(childId, reload);
  // Wrapped because the effect below depends on it: a plain arrow function would be new on each
  // render and run the effect each time. The array can hold a book twice: if book X is next in two
  // lists and is also the pin, the map has one entry for X and the pin adds a second.
  const tellLanes = useHandler(({ nextBooks, pin }: SchoolLanes) =>
    props.onLanes?.([...nextBooks.values(), ...(pin ? [pin.book] : [])]),
  );
  // Runs after the first load and again when a reload brings new data. Nothing is reported while
  // there is no data, but an empty result is reported as an empty array, even though the block may
  // then draw nothing.
  useEffect(() => {
    if (data) tellLanes(data);
  }, [data, tellLanes]);

  const wish = useAction(
    async (_live, item: ListItem) => {
      if (!childId) return;
      // The reload has to wait for the request, or the lanes could be read before the wish is
      // stored. If the request fails, the reload is skipped.
      await askForItem(item, childId);
      reload();
    },
    (item) => item.book_id,
  );

  // This and the returns below must stay after the last hook, since React needs the same hooks in
  // the same order on each render.
  if (!data) return null;
  const { lanes, pin } = data;
  if (lanes.length === 0 && !pin) {
    // The invitation leads to `onManage`, which is of no use to a child or to a user without edit
    // rights.
    if (isChild || !canEdit) return null;
    return (
      <FollowedBlock onManage={null}>
        <NoList hasOfficial={data.lists.some(isOfficial)} onPress={onManage} />
      </FollowedBlock>
    );
  }
  // Completed lists after the first count neither as rows nor in `more`. With six lanes, two of
  // them complete, five remain: three rows are shown and `more` is 2. Once expanded, `more` is 0
  // and the link goes away.
  const { rows, more } = shownLanes(lanes, expanded);
  return (
    <FollowedBlock onManage={canEdit && !isChild ? onManage : null}>
      <Rows>
        {rows.map((lane) => (
          <SchoolLaneRow
            key={lane.list.id}
            lane={lane}
            lists={data.lists}
            nextBook={lane.next ? data.nextBooks.get(lane.next.item.book_id) : undefined}
            canLog={canLog}
            canEdit={canEdit}
            isChild={isChild}
            onStart={onStart}
            onFill={() => missing.open(lane.list)}
            onWish={wish.run}
          />
        ))}
        {pin && <Pinned pin={pin} isChild={isChild} onStart={canLog ? onStart : null} />}
        {more > 0 && <More label={`${t.more(more)} ›`} onPress={() => setExpanded(true)} />}
      </Rows>
      {missing.sheet}
    </FollowedBlock>
  );
}

/**
 * Flattens the nested array of lanes, so that lanes, pin and link share one numbering. Skipped
 * entries keep their number, which does no harm as the line depends on `no > 0`: with no lanes,
 * the pin is number 0 and has no line above it.
 */
function Rows({ children }: { children: ReactNode[] }) {
  const s = useStyles();
  return (
    <View style={s.card}>
      {children.flat().map(
        (row, no) =>
          row && (
            <View key={no} style={[s.row, no > 0 && s.line]}>
              {row}
            </View>
          ),
      )}
    </View>
  );
}

/**
 * Shows the first pick, while `count` covers all picks of the child. A `null` for `onStart` hides
 * the button.
 */
function Pinned({
  pin: { book, count },
  isChild,
  onStart,
}: {
  pin: NonNullable<SchoolLanes['pin']>;
  isChild: boolean;
  onStart: ((book: Book) => void) | null;
}) {
  const s = useStyles();
  const t = useStrings();
  const { accentText } = useColors();
  return (
    <View style={s.pinned}>
      <View style={s.pinHead}>
        <MIcon name="keep" size={16} color={accentText} />
        <Text style={s.pinTitle}>{isChild ? t.lanes.picked : t.lanes.pinTitle}</Text>
        <Text style={s.pinCount}>{t.lanes.pinCount(count)}</Text>
      </View>
      <BookLine id={book.id} cover={book.cover_url} title={book.title} meta={ageAndLength(book, t)}>
        {onStart && <ActButton label={t.lanes.start} onPress={() => onStart(book)} />}
      </BookLine>
    </View>
  );
}

/**
 * The text is 20 high and `hitSlop` adds 8 above and below, so 36 can be tapped. That fits in the
 * row's padding of 14, which matters because a touch area can't reach beyond its parent.
 */
function More({ label, onPress }: { label: string; onPress: () => void }) {
  const s = useStyles();
  return (
    <Pressable accessibilityRole="button" hitSlop={8} onPress={onPress}>
      <Text style={s.more}>{label}</Text>
    </Pressable>
  );
}

function NoList({ hasOfficial, onPress }: { hasOfficial: boolean; onPress: () => void }) {
  const s = useStyles();
  const { planPage, lanes } = useStrings();
  const { school: t } = planPage;
  // If there is an official list, the texts suggest choosing one, otherwise creating one. Both
  // cases call the same `onPress`.
  const action = hasOfficial ? t.noListAction : lanes.newListCreate;
  return (
    <Pressable accessibilityRole="button" onPress={onPress} style={[s.card, s.empty]}>
      <Text style={s.emptyTitle}>{t.noListTitle}</Text>
      <Text style={s.emptyBody}>{hasOfficial ? t.noListBody : t.noListBodyOwn}</Text>
      <Text style={s.more}>{`${action} ›`}</Text>
    </Pressable>
  );
}

/**
 * `card` has no vertical padding because the rows bring their own, so `empty`, which has no rows,
 * must add it. The separator lines sit inside the card's side padding and so stop 16 short of its
 * edges.
 */
const useStyles = themedStyles((c, shadows) => ({
  card: {
    paddingHorizontal: 16,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  row: { paddingVertical: 14 },
  line: { borderTopWidth: 1, borderTopColor: c.line },
  pinned: { gap: 10 },
  pinHead: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  pinTitle: { flex: 1, fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  pinCount: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
  more: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.accentText },
  empty: { gap: 4, paddingVertical: 16 },
  emptyTitle: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  emptyBody: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
}));
