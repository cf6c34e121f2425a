/*
 * Draws one line of the list of lenders. Neighbouring lines look like a single card, since each
 * draws only its own part of the outline, as told by the first and last flags.
 */
import { Pressable } from 'react-native';

import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';

import { type AwayListRow } from './rows';

/** The line of a lender without a row of covers, or of returned books without a noted lender. */
export function PlaceRow({
  place,
  onPress,
}: {
  place: Extract<AwayListRow, { type: 'place' }>;
  onPress: () => void;
}) {
  const c = useColors();
  const s = useStyles();
  // A middle line gets only the divider below it. A line that is both first and last has all four
  // corners rounded and no divider. Without a lender id the name is drawn in the muted colour.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${place.name}, ${place.meta}`}
      onPress={onPress}
      style={[s.row, place.first && s.first, place.last ? s.last : s.line]}
    >
      <Text numberOfLines={1} style={[s.name, !place.lenderId && s.nobody]}>
        {place.name}
      </Text>
      <Text style={s.meta}>{place.meta}</Text>
      <MIcon name="chevronRight" size={18} color={c.chevron} />
    </Pressable>
  );
}

const useStyles = themedStyles((c) => ({
  row: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 16,
    backgroundColor: c.surface,
  },
  first: { borderTopLeftRadius: 18, borderTopRightRadius: 18 },
  last: { borderBottomLeftRadius: 18, borderBottomRightRadius: 18, marginBottom: 10 },
  line: { borderBottomWidth: 1, borderBottomColor: c.line },
  name: { flex: 1, fontFamily: Font.medium, fontSize: 15, color: c.ink },
  nobody: { color: c.ink3 },
  meta: { fontFamily: Font.regular, fontSize: 13, color: c.ink3 },
}));
