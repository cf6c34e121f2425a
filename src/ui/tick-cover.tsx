/*
 * Shows a book cover as a checkbox with a badge in its corner, the title and an optional remark.
 * It holds no state: a press calls `onPress`, and the tick changes when the caller passes a new
 * `isTicked`. A book that is fixed looks ticked whatever `isTicked` says, and takes no presses.
 */
import { Pressable, View } from 'react-native';

import { CoverThumb } from './cover-thumb';
import { IconCheck } from './icons';
import { Text } from './text';
import { blackA, Font, themedStyles, useColors, WHITE } from './theme';

interface TickCoverProps {
  title: string;
  cover: string | null;
  /**
   * Sets the width of the whole item as well as of the cover, so a long title is cut to one line
   * within it.
   */
  width: number;
  isTicked: boolean;
  /** The book is on the shelf already, and can't be unticked. */
  isFixed?: boolean;
  /** Below the title. */
  remark?: string | null;
  onPress: () => void;
}

/** A book in a grid of which several can be ticked. */
export function TickCover(props: TickCoverProps) {
  const { title, cover, width, isFixed = false, isTicked, remark, onPress } = props;
  const s = useStyles();
  const c = useColors();
  // Decides the checked state, the check mark and whether cover and title are faded. With
  // `isFixed` true and `isTicked` false it is still true, and only the badge's colour tells such a
  // book from a ticked one.
  const hasTick = isFixed || isTicked;
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={remark ? `${title}, ${remark}` : title}
      aria-checked={hasTick}
      disabled={isFixed}
      onPress={onPress}
      style={{ width }}
    >
      <View style={!hasTick && s.dim}>
        <CoverThumb uri={cover} title={title} width={width} radius={8} />
      </View>
      <View style={[s.badge, isFixed ? s.fixed : isTicked && s.ticked]}>
        {hasTick && (
          <IconCheck size={13} strokeWidth={3} color={isFixed ? c.onChrome : c.onAccent} />
        )}
      </View>
      <Text numberOfLines={1} style={[s.name, !hasTick && s.faint]}>
        {title}
      </Text>
      {!!remark && (
        <Text numberOfLines={1} style={s.remark}>
          {remark}
        </Text>
      )}
    </Pressable>
  );
}

/**
 * `fixed` and `ticked` come after `badge` in the style list, so they replace its border and fill.
 */
const useStyles = themedStyles((c) => ({
  dim: { opacity: 0.4 },
  badge: {
    position: 'absolute',
    top: 6,
    right: 6,
    width: 24,
    height: 24,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    borderWidth: 1.5,
    borderColor: WHITE,
    backgroundColor: blackA(0.28),
  },
  fixed: { borderWidth: 0, backgroundColor: c.chrome },
  ticked: { borderWidth: 0, backgroundColor: c.accent },
  name: { marginTop: 6, fontFamily: Font.medium, fontSize: 12, lineHeight: 16, color: c.ink },
  faint: { color: c.ink3 },
  remark: { fontFamily: Font.regular, fontSize: 11, lineHeight: 15, color: c.ink3 },
}));
