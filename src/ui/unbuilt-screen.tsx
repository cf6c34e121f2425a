/*
 * Fills the route with a picture, one line of text and a button whose press calls `leavePage`. It
 * takes no props and holds no state: the texts follow the app's language through `useStrings`, and
 * the colours come from the theme.
 */
import { Pressable, View } from 'react-native';

import { EmptyStateArt } from './empty-state-art';
import { leavePage } from './leave-page';
import { Text } from './text';
import { Font, Radius, themedStyles } from './theme';
import { useStrings } from './use-strings';

/** Stands on every route whose screen is still to come. */
export function UnbuiltScreen() {
  const s = useStyles();
  const t = useStrings();
  return (
    <View style={s.page}>
      <EmptyStateArt kind="readingPlan" />
      <Text style={s.title}>{t.unbuilt.title}</Text>
      <Pressable accessibilityRole="button" onPress={leavePage} style={s.back}>
        <Text style={s.label}>{t.common.back}</Text>
      </Pressable>
    </View>
  );
}

/**
 * The page needs `flex: 1`, since a page only as tall as its content would leave no spare height
 * to centre in.
 */
const useStyles = themedStyles((c) => ({
  page: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 16,
    backgroundColor: c.ground,
  },
  title: { fontFamily: Font.medium, fontSize: 15, lineHeight: 22, color: c.ink2 },
  back: {
    paddingHorizontal: 24,
    paddingVertical: 12,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  label: { fontFamily: Font.semibold, fontSize: 15, color: c.tintInk },
}));
