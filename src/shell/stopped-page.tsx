/*
 * Draws a full page with an optional picture, a title, a text and one button. It holds no state
 * and no wording of its own: the caller passes all texts and decides in onAgain what trying again
 * means.
 */
import { type ReactNode } from 'react';
import { Pressable, View } from 'react-native';

import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';

interface StoppedPageProps {
  /**
   * If left out, nothing is drawn in its place, and the title moves up without an empty gap.
   */
  picture?: ReactNode;
  title: string;
  body: string;
  /**
   * The button's label, also what a screen reader says for it.
   */
  again: string;
  onAgain: () => void;
}

/** Stands in for the app where it can't go on, with a way to try again. */
export function StoppedPage({ picture, title, body, again, onAgain }: StoppedPageProps) {
  const s = useStyles();
  return (
    <View style={s.page}>
      {picture}
      <Text accessibilityRole="header" style={s.title}>
        {title}
      </Text>
      <Text style={s.body}>{body}</Text>
      <Pressable accessibilityRole="button" onPress={onAgain} style={s.button}>
        <Text style={s.label}>{again}</Text>
      </Pressable>
    </View>
  );
}

/**
 * The page fills its parent and centres its content. The body stops at 320 wide, so that lines
 * stay readable on a tablet.
 */
const useStyles = themedStyles((c) => ({
  page: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    padding: 32,
    gap: 12,
    backgroundColor: c.ground,
  },
  title: { fontFamily: Font.bold, fontSize: 20, lineHeight: 28, textAlign: 'center', color: c.ink },
  body: {
    fontFamily: Font.regular,
    fontSize: 15,
    lineHeight: 23,
    textAlign: 'center',
    color: c.ink2,
    maxWidth: 320,
  },
  button: {
    marginTop: 12,
    paddingHorizontal: 28,
    paddingVertical: 14,
    borderRadius: Radius.pill,
    backgroundColor: c.accent,
  },
  label: { fontFamily: Font.semibold, fontSize: 16, color: c.onAccent },
}));
