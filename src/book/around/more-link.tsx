/*
 * Draws a centred link with a border on top, for the foot of a list. It keeps no state: the list
 * decides what a tap reveals and when the link goes.
 */
import { Pressable } from 'react-native';

import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';

interface MoreLinkProps {
  label: string;
  disabled?: boolean;
  onPress: () => void;
}

/** Shows the rest of a list. */
export function MoreLink({ label, disabled = false, onPress }: MoreLinkProps) {
  const s = useStyles();
  return (
    <Pressable
      accessibilityRole="button"
      disabled={disabled}
      onPress={onPress}
      style={[s.link, disabled && s.disabled]}
    >
      <Text style={s.text}>{label}</Text>
    </Pressable>
  );
}

/**
 * The minimum height gives the small text an area that is easy to tap.
 */
const useStyles = themedStyles((c) => ({
  link: {
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderTopWidth: 1,
    borderTopColor: c.line,
  },
  disabled: { opacity: 0.5 },
  text: { fontFamily: Font.semibold, fontSize: 13.5, lineHeight: 19, color: c.accentText },
}));
