/*
 * Draws a cover for the grid, with a badge in its lower left corner if the book is shown as part
 * of a set.
 */
import { View } from 'react-native';

import { CoverThumb } from '@/ui/cover-thumb';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, hexA, themedStyles, useColors, WHITE } from '@/ui/theme';

interface CellCoverProps {
  uri: string | null;
  title: string;
  width: number;
  pending: boolean;
  scanShot?: string;
  /** The number on the badge that marks a book of a set; null for a badge without a number. */
  volBadge?: number | null;
  volLabel?: string;
}

/**
 * All props but the two for the badge go on to CoverThumb unchanged. Undefined and null differ for
 * volBadge: undefined leaves the badge out, null draws just its icon.
 */
export function CellCover({ volBadge, volLabel, ...cover }: CellCoverProps) {
  const s = useStyles();
  const { immersive } = useColors();
  return (
    <View style={s.cover}>
      <CoverThumb {...cover} radius={10} />
      {volBadge !== undefined && (
        <View
          accessibilityLabel={volLabel}
          style={[s.badge, { backgroundColor: hexA(immersive, 0.88) }]}
        >
          <MIcon name="libraryBooks" size={11} color={WHITE} />
          {volBadge !== null && <Text style={s.number}>{volBadge}</Text>}
        </View>
      )}
    </View>
  );
}

/**
 * The badge rounds only its top right corner. Its lower left one is clipped by the cover's hidden
 * overflow, whose radius of 10 matches the one given to CoverThumb.
 */
const useStyles = themedStyles((c) => ({
  cover: { borderRadius: 10, overflow: 'hidden', backgroundColor: c.coverPlaceholder },
  badge: {
    position: 'absolute',
    left: 0,
    bottom: 0,
    height: 20,
    paddingHorizontal: 6,
    borderTopRightRadius: 8,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 3,
  },
  number: { fontFamily: Font.bold, fontSize: 10, color: WHITE },
}));
