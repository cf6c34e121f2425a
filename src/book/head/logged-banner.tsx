/*
 * Shows a short notice on the book page for an hour after a reading was logged. The time of
 * logging comes from the page's parameters, and a second parameter adds that a note was left. Age
 * is checked when the component renders and when the app becomes active again, not by a timer.
 */
import { useSyncExternalStore } from 'react';
import { View } from 'react-native';

import { isRecent } from '@/lib/is-recent';
import { onAppActive } from '@/platform/app-state';
import { IconCheck } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';

import { useBookPage } from '../page/book-page';

/** How long the banner stays. Users who return later might take it to mean another reading. */
const NEWS_MS = 60 * 60_000;

/** Says, after reading together, that the reading is in the log. */
export function LoggedBanner() {
  const { params, t } = useBookPage();
  const s = useStyles();
  const { tintInk } = useColors();
  // Without the parameter this is 0, the start of 1970, which is far more than an hour ago.
  const loggedAt = Number(params.justLogged ?? 0);
  // The snapshot is a boolean, so coming back to the app redraws the banner only if the answer has
  // changed.
  const isNews = useSyncExternalStore(onAppActive, () => isRecent(loggedAt, NEWS_MS));
  if (!isNews) return null;
  const noted = params.noted === '1' && t.coread.noteLeftSuffix;
  return (
    <View style={s.banner}>
      <IconCheck size={16} strokeWidth={2.4} color={tintInk} />
      <Text accessibilityRole="alert" style={s.text}>
        {[t.justLoggedBanner, noted].filter(Boolean).join(' · ')}
      </Text>
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingVertical: 10,
    paddingHorizontal: 14,
    borderRadius: Radius.inner,
    backgroundColor: c.tint,
  },
  text: { flex: 1, fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.tintInk },
}));
