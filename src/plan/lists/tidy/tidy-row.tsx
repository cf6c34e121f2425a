/*
 * Draws one book of the list: a checkbox with its cover, the title over a note field, and a handle
 * to drag it by. Two nested views split the movement. The outer one slides aside for another row
 * and reports the height from which the places are worked out; the inner one follows the finger
 * while this row is lifted. The handle also takes single steps, which go to `props.step`.
 */
import { memo } from 'react';
import { Pressable, View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';

import { Limits } from '@/constants/limits';
import { heldTouch, ownTouches } from '@/platform/browser-styles';
import { stepMoves } from '@/platform/step-moves';
import { type ListItem } from '@/store/list-items';
import { CoverThumb } from '@/ui/cover-thumb';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { Tick } from '../../tick';
import { type RowDrag } from './use-row-drag';

/**
 * Applies to the rows that make room. The lifted row follows the finger without a transition.
 */
const GIVE_WAY_MS = 140;

/**
 * The three picked functions take the book's id, so the same ones serve every row.
 */
interface TidyRowProps extends Pick<RowDrag, 'handle' | 'measure' | 'step'> {
  item: ListItem;
  /**
   * Counted from 1, while the places in the drag code start at 0.
   */
  no: number;
  count: number;
  /**
   * The text as typed so far, which may differ from the note in `item`.
   */
  note: string;
  onNote: (bookId: string, note: string) => void;
  picked: boolean;
  onTogglePick: (bookId: string) => void;
  /** How far the finger has moved this row; null unless the row is lifted. */
  offset: SharedValue<number> | null;
  /** How far this row gives way to the lifted one. */
  shift: number;
  /** Some row is lifted. */
  moves: boolean;
}

/**
 * Memoised, because the list renders again each time the lifted row hovers over a new place. A row
 * whose `shift` and other props stay the same is skipped.
 */
export const TidyRow = memo(function TidyRow(props: TidyRowProps) {
  const { item, no, count, note, onNote, picked, onTogglePick, offset, shift, moves } = props;
  const { book_id: id, title } = item;
  const s = useStyles();
  const c = useColors();
  const { bookLists: t } = useStrings();
  // Reads the shared value inside the animated style, so the row follows the finger without a
  // render for each move. A row that isn't lifted has no offset and stays at 0.
  const lifted = useAnimatedStyle(() => ({ transform: [{ translateY: offset?.value ?? 0 }] }));
  // When a row 60 high is dragged from place 0 to 2, the rows at 1 and 2 get -60 here. The lifted
  // row's own shift is 0, so the two transforms don't add up.
  const givesWay = {
    transform: [{ translateY: shift }],
    transitionProperty: 'transform' as const,
    // After the drop, the new order has put each row in its place, so none may slide any more.
    transitionDuration: moves ? GIVE_WAY_MS : 0,
  };
  // Shared by the checkbox and the title, so a tap on either ticks the book.
  const toggle = () => onTogglePick(id);
  return (
    <Animated.View
      onLayout={({ nativeEvent }) => props.measure(id, nativeEvent.layout.height)}
      style={[offset && s.above, givesWay]}
    >
      {/* On phones, a view keeps a transform that an animated style has once set. So the row's
          shift needs a view of its own. */}
      <Animated.View style={[s.row, offset && s.lifted, lifted]}>
        <Pressable
          accessibilityRole="checkbox"
          accessibilityLabel={title}
          accessibilityState={{ checked: picked }}
          aria-checked={picked}
          onPress={toggle}
          style={s.pick}
        >
          <Tick on={picked} />
          <CoverThumb uri={item.cover_url} title={title} width={40} radius={5} />
        </Pressable>
        <View style={s.texts}>
          <Text numberOfLines={1} onPress={toggle} style={s.title}>
            {title}
          </Text>
          <TextField
            label={`${t.notePlaceholder} · ${title}`}
            placeholder={t.notePlaceholder}
            multiline
            scrollEnabled={false}
            maxLength={Limits.listNote}
            value={note}
            onChangeText={(text) => onNote(id, text)}
            style={s.note}
          />
        </View>
        <View
          accessible
          accessibilityRole="adjustable"
          accessibilityLabel={`${t.tidy} · ${title}`}
          accessibilityValue={{ min: 1, max: count, now: no }}
          aria-valuemin={1}
          aria-valuemax={count}
          aria-valuenow={no}
          {...stepMoves((by) => props.step(id, by))}
          {...props.handle(id)}
          {...heldTouch}
          style={[s.handle, ownTouches]}
        >
          <MIcon name="dragIndicator" size={22} color={c.ink3} />
        </View>
      </Animated.View>
    </Animated.View>
  );
});

/**
 * `above` belongs on the outer view, because that one has the other rows as its siblings. On the
 * inner view, it couldn't raise the lifted row over its neighbours.
 */
const useStyles = themedStyles((c, shadows) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingLeft: 12,
    paddingVertical: 10,
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
  },
  above: { zIndex: 1 },
  lifted: shadows.card,
  pick: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  texts: { flex: 1, gap: 4 },
  title: { fontFamily: Font.semibold, fontSize: 14.5, lineHeight: 20, color: c.ink },
  note: {
    minHeight: 32,
    maxHeight: 200,
    paddingHorizontal: 10,
    paddingVertical: 6,
    borderWidth: 0,
    borderRadius: 10,
    backgroundColor: c.ground,
    fontSize: 13,
    lineHeight: 19,
  },
  handle: { width: 44, alignSelf: 'stretch', alignItems: 'center', justifyContent: 'center' },
}));
