/*
 * Shows a panel over a scrim with the lists chosen for following, where each can be opened, taken
 * off or put back. The panel keeps no state of its own: `rows` fixes which lists appear and in
 * what order, `selected` tells which of them still count, and taps go to the parent. A list that
 * is taken off can thus leave `selected` and stay in `rows`, where it is drawn faded.
 */
import { type ReactNode } from 'react';
import { Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, { FadeIn, FadeInDown, FadeOut, FadeOutDown } from 'react-native-reanimated';

import { type ListSummary } from '@/store/book-lists';
import { type UiStrings } from '@/strings';
import { useCapsuleBaseBottom } from '@/ui/capsule';
import { FadeScroll } from '@/ui/fade-scroll';
import { Text } from '@/ui/text';
import { CapsuleHeight, Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useColumn } from '@/ui/use-column';
import { useStrings } from '@/ui/use-strings';

import { type ListLane } from '../lanes/list-lane';
import { FillButton, RemoveToggle, StatusTag } from '../list-parts/list-pills';
import { ListWall } from '../list-parts/list-wall';
import { listMissing } from './picker-rules';

interface FollowingPanelProps {
  visible: boolean;
  onClose: () => void;
  /**
   * Looked up by id, so their own order doesn't matter here.
   */
  lists: ListSummary[];
  /**
   * Keyed by list id. A list may have no lane; its row then gives just the number of books.
   */
  lanes: ReadonlyMap<string, ListLane>;
  /** The lists to show, in this order. Those that the user has taken off stay in their places. */
  rows: readonly string[];
  /**
   * The heading counts these and not the rows: with three rows and one of them taken off, it gets
   * 2.
   */
  selected: readonly string[];
  onToggle: (listId: string) => void;
  onOpenList: (listId: string) => void;
  /** Shows what is missing at home. */
  onFill: (listId: string) => void;
  /**
   * Drawn below the last row, inside the part that scrolls.
   */
  afterFollowing?: ReactNode;
}

/** Shows the lists that a child would follow, for a last look before they are saved. */
export function FollowingPanel({ visible, ...panel }: FollowingPanelProps) {
  const s = useStyles();
  const { lanes: t } = useStrings();
  const { surface } = useColors();
  // Limits the panel to 60 % of the window's height, so 480 of 800. Longer content scrolls inside
  // it.
  const window = useWindowDimensions();
  // Serves as both `left` and `right`, which keeps the panel in the middle.
  const side = useColumn().beside + 12;
  // Leaves the capsule's height free below the panel, with a gap of 12.
  const bottom = useCapsuleBaseBottom() + CapsuleHeight + 12;
  // Comes after the hooks, because React needs the same hooks in a hidden render as in a visible
  // one.
  if (!visible) return null;
  return (
    <View style={s.layer}>
      <Animated.View
        entering={FadeIn.duration(180)}
        exiting={FadeOut.duration(140)}
        style={s.scrim}
      >
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t.followPanelClose}
          onPress={panel.onClose}
          style={StyleSheet.absoluteFill}
        />
      </Animated.View>
      <Animated.View
        entering={FadeInDown.duration(220)}
        exiting={FadeOutDown.duration(160)}
        style={[s.panel, { bottom, left: side, right: side, maxHeight: window.height * 0.6 }]}
      >
        <Text accessibilityRole="header" style={s.heading}>
          {t.followingHead(panel.selected.length)}
        </Text>
        <FadeScroll fadeColor={surface} contentContainerStyle={s.rows}>
          {panel.rows.map((id) => {
            // An id that isn't among the lists gives undefined, for which React draws nothing.
            const list = panel.lists.find((known) => known.id === id);
            return list && <FollowRow key={id} list={list} {...panel} />;
          })}
          {panel.afterFollowing}
        </FadeScroll>
      </Animated.View>
    </View>
  );
}

/**
 * The row is handed all of `panel` by a spread, but declares only what it uses.
 */
type FollowRowProps = { list: ListSummary } & Pick<
  FollowingPanelProps,
  'lanes' | 'selected' | 'onToggle' | 'onOpenList' | 'onFill'
>;

function FollowRow({ list, lanes, selected, onToggle, onOpenList, onFill }: FollowRowProps) {
  const s = useStyles();
  const t = useStrings();
  // Worked out from `selected` in each render, so a second tap on the toggle can bring the row
  // back as it was.
  const removed = !selected.includes(list.id);
  // The tag and the fill button both hang on this, so a list that is taken off shows neither,
  // whatever `listMissing` says.
  const missing = !removed && listMissing(list, lanes);
  return (
    <View style={[s.row, removed && s.removed]}>
      <Pressable accessibilityRole="link" onPress={() => onOpenList(list.id)} style={s.list}>
        <View style={removed && s.faded}>
          <ListWall covers={list.covers} title={list.title} width={36} height={46} radius={5} />
        </View>
        <View style={s.texts}>
          <View style={s.titleRow}>
            <Text numberOfLines={1} style={[s.title, removed && s.faint]}>
              {list.title}
            </Text>
            {missing && (
              <View style={s.tag}>
                <StatusTag tone="grey" label={t.lanes.missingSeg} />
              </View>
            )}
          </View>
          <Text numberOfLines={1} style={[s.meta, removed && s.faint]}>
            {rowLine(list, lanes.get(list.id), t)}
          </Text>
        </View>
      </Pressable>
      <View style={s.buttons}>
        {missing && <FillButton onPress={() => onFill(list.id)} />}
        <RemoveToggle removed={removed} onPress={() => onToggle(list.id)} />
      </View>
    </View>
  );
}

/**
 * Chooses the line under a title, and the first match wins: the next book, then a complete list,
 * then a list with nothing on the shelf. Without a lane, `onShelf` is undefined and not 0, so the
 * plain number of books is given.
 */
function rowLine(
  { item_count: count }: ListSummary,
  lane: ListLane | undefined,
  { lanes, bookLists }: UiStrings,
): string {
  if (lane?.next) return lanes.followRowNext(count, lane.next.item.title);
  if (lane?.complete) return lanes.followRowDone(count);
  return lane?.onShelf === 0 ? lanes.followRowMissing(count) : bookLists.factBooks(count);
}

/**
 * `title` may shrink and `tag` may not, so a long title is cut and the tag keeps its width. With
 * `box-none`, the layer itself takes no touches, but the scrim's button and the panel inside it
 * do.
 */
const useStyles = themedStyles((c, shadows) => ({
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  scrim: { ...StyleSheet.absoluteFill, backgroundColor: c.scrim },
  panel: {
    position: 'absolute',
    paddingTop: 16,
    paddingHorizontal: 14,
    borderRadius: Radius.cardLg,
    backgroundColor: c.surface,
    ...shadows.nav,
  },
  heading: {
    marginBottom: 8,
    paddingHorizontal: 4,
    fontFamily: Font.bold,
    fontSize: 15,
    lineHeight: 21,
    color: c.ink,
  },
  rows: { gap: 4, paddingBottom: 14 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    padding: 6,
    borderRadius: Radius.chip,
  },
  removed: { backgroundColor: c.softCard },
  faded: { opacity: 0.45 },
  faint: { color: c.inkFaint },
  buttons: { alignItems: 'flex-end', gap: 6 },
  list: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 10 },
  texts: { flex: 1, gap: 2 },
  tag: { flexShrink: 0 },
  titleRow: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  title: { flexShrink: 1, fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.ink },
  meta: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
}));
