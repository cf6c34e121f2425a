/*
 * Draws a list of labels as a row of chips that wraps onto further lines, with a chevron before
 * each chip but the first and the last chip highlighted.
 */
import { View } from 'react-native';

import { IconChevronRight } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors, wash } from '@/ui/theme';

/** The menus to tap through in another app, one after another. */
export function PathChips({ items }: { items: readonly string[] }) {
  const s = useStyles();
  const { ink4 } = useColors();
  // The chevron sits in the same step as the chip after it, so the two wrap together. The labels
  // are also the React keys, so no label may occur twice in one path.
  return (
    <View style={s.path}>
      {items.map((item, at) => (
        <View key={item} style={s.step}>
          {at > 0 && <IconChevronRight size={12} color={ink4} />}
          <View style={[s.chip, at === items.length - 1 && s.last]}>
            <Text style={[s.label, at === items.length - 1 && s.lastLabel]}>{item}</Text>
          </View>
        </View>
      ))}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  path: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 5 },
  step: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  chip: {
    paddingHorizontal: 9,
    paddingVertical: 4,
    borderRadius: 8,
    backgroundColor: wash(c, 0.05),
  },
  last: { backgroundColor: c.tint },
  label: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink2 },
  lastLabel: { fontFamily: Font.semibold, color: c.tintInk },
}));
