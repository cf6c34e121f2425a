/*
 * Draws a row of buttons of which one at most is marked, and reports the value of the one pressed.
 * It holds no state: the caller passes the chosen value back in and decides whether a second press
 * clears it, as the form does for the mode.
 */
import { Pressable, View } from 'react-native';

import { asChosen } from '@/platform/as-chosen';
import { Text } from '@/ui/text';
import { Font, ON_DARK, Radius, themedStyles } from '@/ui/theme';

interface SegmentsProps<T extends string> {
  /** What the choice is about. */
  label: string;
  /**
   * The values serve as React keys, so they must differ from each other.
   */
  of: { value: T; label: string }[];
  /**
   * Null leaves all segments unmarked.
   */
  chosen: T | null;
  /** Also called for the segment that is chosen already. */
  onPress: (value: T) => void;
  /**
   * Fills the width in equal shares and lets a label take two lines instead of one.
   */
  grows?: boolean;
  /** On a dark page. */
  dark?: boolean;
}

/** A choice between a few values, side by side. */
export function Segments<T extends string>(props: SegmentsProps<T>) {
  const { label, of, chosen, onPress, grows = false, dark = false } = props;
  const s = useStyles();
  return (
    <View role="group" aria-label={label} style={[s.track, grows && s.grows, dark && s.darkTrack]}>
      {of.map((segment) => {
        const selected = segment.value === chosen;
        return (
          <Pressable
            key={segment.value}
            accessibilityRole="button"
            {...asChosen(selected)}
            onPress={() => onPress(segment.value)}
            style={[s.segment, grows && s.growing, selected && s.selected]}
          >
            <Text
              numberOfLines={grows ? 2 : 1}
              style={[s.text, dark && s.darkText, selected && s.selectedText]}
            >
              {segment.label}
            </Text>
          </Pressable>
        );
      })}
    </View>
  );
}

/**
 * The selected styles come last where they are applied, so their colours win over the dark ones
 * and a chosen segment looks the same on both kinds of page.
 */
const useStyles = themedStyles((c) => ({
  track: {
    flexDirection: 'row',
    padding: 3,
    borderRadius: Radius.pill,
    backgroundColor: c.surface,
  },
  grows: { alignSelf: 'stretch' },
  darkTrack: { backgroundColor: ON_DARK.fill },
  segment: {
    minHeight: 38,
    paddingHorizontal: 16,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: Radius.pill,
  },
  growing: { flex: 1, paddingHorizontal: 6 },
  selected: { backgroundColor: c.accent },
  text: {
    fontFamily: Font.medium,
    fontSize: 14,
    lineHeight: 19,
    color: c.ink2,
    textAlign: 'center',
  },
  darkText: { color: ON_DARK.ink2 },
  selectedText: { fontFamily: Font.semibold, color: c.onAccent },
}));
