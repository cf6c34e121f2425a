/*
 * Shows the theme in use: a line of text in each font, the feature card, and a swatch per colour.
 * Fonts and colours are read from the theme objects themselves, so a new entry appears here
 * without a change.
 */
import { View } from 'react-native';

import { Text } from '../text';
import { Font, Radius, Space, themedStyles, useColors } from '../theme';
import { useSamples } from './samples';

export function ColourSection() {
  const { title } = useSamples();
  const s = useStyles();
  const colors = useColors();
  // Each value left after this filter goes straight into backgroundColor, so keys ending in Rgb
  // are kept out.
  const swatches = Object.entries(colors).filter(([name]) => !name.endsWith('Rgb'));
  return (
    <View style={s.page}>
      <View style={s.card}>
        {Object.entries(Font).map(([name, fontFamily]) => (
          <Text key={name} style={[s.sample, { fontFamily }]}>
            {title} 123
          </Text>
        ))}
      </View>
      <View style={s.feature}>
        <Text style={[s.sample, { color: '#FFFFFF' }]}>{title}</Text>
      </View>
      <View style={s.swatches}>
        {swatches.map(([name, color]) => (
          <View key={name} style={s.swatch}>
            <View style={[s.color, { backgroundColor: color }]} />
            <Text style={s.name} numberOfLines={1}>
              {name}
            </Text>
          </View>
        ))}
      </View>
    </View>
  );
}

/**
 * sample sets no fontFamily because the first card adds a different one to each line. In a style
 * array the later entry wins, which is also how the feature card's white replaces c.ink.
 */
const useStyles = themedStyles((c, shadows) => ({
  page: { padding: Space.page, gap: Space.cardGap },
  card: {
    padding: Space.cardPad,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  feature: {
    padding: Space.cardPad,
    borderRadius: Radius.card,
    backgroundColor: c.feature,
    ...shadows.feature,
  },
  sample: { fontSize: 17, lineHeight: 26, color: c.ink },
  swatches: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  swatch: { width: 80, gap: 3 },
  color: { height: 32, borderRadius: 8, borderWidth: 1, borderColor: c.line },
  name: { fontFamily: Font.regular, fontSize: 11, color: c.ink2 },
}));
