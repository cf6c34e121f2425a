/*
 * Draws a pill button whose one-line label shrinks to the room it gets. The first layout writes
 * the button's real width into state, and the render that follows gives `sizeToFit` what is left
 * beside the icon.
 */
import { type ReactElement, useState } from 'react';
import { Pressable } from 'react-native';

import { sizeToFit } from '@/ui/capsule';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, WHITE, whiteA } from '@/ui/theme';

interface EntryButtonProps {
  label: string;
  icon: ReactElement;
  hot?: boolean;
  onPress: () => void;
}

/** How much of the button's width is not left for the text: the icon, the gap and the margins. */
const BESIDE_TEXT = 54;

/** Another way to a book than its barcode. */
export function EntryButton({ label, icon, hot = false, onPress }: EntryButtonProps) {
  const s = useStyles();
  // Infinity until `onLayout` has run, so the first render sets no limit; a width of 154 then
  // leaves 154 - 54 = 100 for the label.
  const [width, setWidth] = useState(Infinity);
  // Margins of 2 × 14 and a gap of 8 leave 18 of the 54 for the icon.
  const fontSize = sizeToFit(label, width - BESIDE_TEXT, 15, 0.8);
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={({ pressed }) => [s.button, hot && s.hot, pressed && s.pressed]}
    >
      {icon}
      <Text numberOfLines={1} style={[s.text, { fontSize }]}>
        {label}
      </Text>
    </Pressable>
  );
}

const useStyles = themedStyles(() => ({
  button: {
    flexGrow: 1,
    flexShrink: 1,
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    paddingHorizontal: 14,
    borderRadius: Radius.pill,
    backgroundColor: whiteA(0.14),
  },
  hot: { backgroundColor: '#FF3B30' },
  pressed: { opacity: 0.75 },
  text: { flexShrink: 1, fontFamily: Font.semibold, lineHeight: 21, color: WHITE },
}));
