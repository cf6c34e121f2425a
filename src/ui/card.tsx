/*
 * Provides a themed surface for content and a small heading for sections. Both put the caller's
 * style after their own, so the caller wins where the two set the same property.
 */
import { type ReactNode } from 'react';
import { type StyleProp, type TextStyle, View, type ViewStyle } from 'react-native';

import { Text } from './text';
import { Font, Radius, Space, themedStyles } from './theme';

export const Card = ({
  style,
  children,
}: {
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}) => <View style={[useStyles().card, style]}>{children}</View>;

export const SectionLabel = ({ text, style }: { text: string; style?: StyleProp<TextStyle> }) => (
  <Text style={[useStyles().label, style]}>{text}</Text>
);

/**
 * The shadow is spread last, so its keys would replace equal ones above it.
 */
const useStyles = themedStyles((c, shadows) => ({
  card: {
    padding: Space.cardPad,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  label: { fontFamily: Font.semibold, fontSize: 12, letterSpacing: 0.8, color: c.inkMid },
}));
