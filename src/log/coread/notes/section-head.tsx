/*
 * Provides the heading line of a section and two buttons for adding to it. The notes pane uses the
 * buttons as alternatives: the pill stands in the heading once there are notes, and the dashed
 * button fills the place of the list while there are none.
 */
import { type ReactNode } from 'react';
import { Pressable, View } from 'react-native';

import { Text } from '@/ui/text';
import { Font, ON_DARK, Radius, themedStyles } from '@/ui/theme';

/** The title of a part of a pane. `children`, such as a button, stand at the end of its line. */
export function SectionHead({ title, children }: { title: string; children?: ReactNode }) {
  const s = useStyles();
  return (
    <View style={s.head}>
      <Text accessibilityRole="header" style={s.title}>
        {title}
      </Text>
      {children}
    </View>
  );
}

/**
 * The label is also what a screen reader announces, as neither button sets a separate one.
 */
interface AddProps {
  label: string;
  onPress: () => void;
}

/**
 * The pill is about 30 high, from a line of 18 and twice 6 of padding; the slop brings the area
 * that can be pressed to about 46.
 */
export function AddPill({ label, onPress }: AddProps) {
  const s = useStyles();
  return (
    <Pressable accessibilityRole="button" hitSlop={8} onPress={onPress} style={s.pill}>
      <Text style={s.pillText}>{label}</Text>
    </Pressable>
  );
}

/** A large button in the place where the first note or word will be. */
export function AddFirst({ label, onPress }: AddProps) {
  const s = useStyles();
  return (
    <Pressable accessibilityRole="button" onPress={onPress} style={s.first}>
      <Text aria-hidden style={s.plus}>
        ＋
      </Text>
      <Text style={s.firstText}>{label}</Text>
    </Pressable>
  );
}

/**
 * The heading's minimum height of 30 equals that of the pill, so what follows doesn't move when
 * the pill appears with the first note. The title may shrink, so a long one wraps and leaves the
 * button its room.
 */
const useStyles = themedStyles(() => ({
  head: {
    minHeight: 30,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
    marginBottom: 10,
  },
  title: {
    flexShrink: 1,
    fontFamily: Font.semibold,
    fontSize: 15,
    lineHeight: 21,
    color: ON_DARK.ink2,
  },
  pill: {
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderRadius: Radius.pill,
    backgroundColor: ON_DARK.fill,
  },
  pillText: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: ON_DARK.ink },
  first: {
    minHeight: 92,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    borderRadius: Radius.card,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: ON_DARK.line,
  },
  plus: { fontFamily: Font.medium, fontSize: 20, lineHeight: 26, color: ON_DARK.ink2 },
  firstText: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: ON_DARK.ink2 },
}));
