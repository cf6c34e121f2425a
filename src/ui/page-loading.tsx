/*
 * Centres a spinner, with a message below it if there is one, in the space that a page will fill.
 * Both share one `breath` animation, which is left out if the user prefers reduced motion.
 */
import { ActivityIndicator, View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';

import { breath } from './breath';
import { Text } from './text';
import { Font, themedStyles, useColors } from './theme';

/**
 * Made once, so all renders share it.
 */
const waiting = breath(0.5, 1, 750);

/** Stands where a page will be. */
export function PageLoading({ message }: { message?: string }) {
  const s = useStyles();
  const moves = !useReducedMotion();
  const { accent } = useColors();
  return (
    <View style={s.page}>
      <Animated.View style={[s.content, moves && waiting]}>
        <ActivityIndicator size="large" color={accent} />
        {!!message && <Text style={s.message}>{message}</Text>}
      </Animated.View>
    </View>
  );
}

/**
 * The bottom padding of 60 lifts the content 30 above the middle.
 */
const useStyles = themedStyles((c) => ({
  page: {
    flexGrow: 1,
    flexShrink: 1,
    alignItems: 'center',
    justifyContent: 'center',
    paddingBottom: 60,
    backgroundColor: c.ground,
  },
  content: { alignItems: 'center', gap: 14 },
  message: { fontFamily: Font.medium, fontSize: 13, color: c.ink3 },
}));
