/*
 * Lays out a wrapping row of buttons from a record that maps each label to its action. The label
 * doubles as the React key, which works because a record can't hold the same key twice. Buttons
 * follow the record's key order, so labels that are whole numbers come first.
 */
import { Pressable, View } from 'react-native';

import { Text } from '../text';
import { Font, Radius, Space, themedStyles } from '../theme';

/** Buttons that set off what otherwise happens in the app, such as a notice. */
export function Steps({ of }: { of: Record<string, () => void> }) {
  const s = useStyles();
  return (
    <View style={s.steps}>
      {Object.entries(of).map(([name, run]) => (
        <Pressable key={name} accessibilityRole="button" onPress={run} style={s.step}>
          <Text style={s.name}>{name}</Text>
        </Pressable>
      ))}
    </View>
  );
}

const useStyles = themedStyles((c, shadows) => ({
  steps: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, padding: Space.page },
  step: {
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderRadius: Radius.chip,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  name: { fontFamily: Font.medium, fontSize: 14, color: c.ink },
}));
