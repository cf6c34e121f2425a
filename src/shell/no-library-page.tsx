import { Pressable, View } from 'react-native';

import { type NoLibrary } from '@/platform/no-library';
import { openHere } from '@/platform/tab';
import { strings } from '@/strings';
import { SplashImage } from '@/ui/brand';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';

/** The chosen language lies in the library, which can't be read. */
const deviceLanguage = () =>
  Intl.DateTimeFormat().resolvedOptions().locale.startsWith('zh') ? 'zh' : 'en';

/** The family's library is open in another tab, or the browser can't open it at all. */
export function NoLibraryPage({ why }: { why: NoLibrary['why'] | 'closed' }) {
  const s = useStyles();
  const t = strings(deviceLanguage()).noLibrary[why];
  return (
    <View style={s.page}>
      <SplashImage style={{ width: 140, height: 140 }} />
      <Text accessibilityRole="header" style={s.title}>
        {t.title}
      </Text>
      <Text style={s.body}>{t.body}</Text>
      <Pressable accessibilityRole="button" onPress={openHere} style={s.button}>
        <Text style={s.label}>{t.again}</Text>
      </Pressable>
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  page: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    padding: 32,
    gap: 12,
    backgroundColor: c.ground,
  },
  title: { fontFamily: Font.bold, fontSize: 20, lineHeight: 28, color: c.ink, textAlign: 'center' },
  body: {
    maxWidth: 320,
    fontFamily: Font.regular,
    fontSize: 15,
    lineHeight: 23,
    color: c.ink2,
    textAlign: 'center',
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
