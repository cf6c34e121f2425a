import { type ErrorBoundaryProps } from 'expo-router';
import { useEffect } from 'react';
import { Pressable, View } from 'react-native';

import { retryPage } from '@/platform/page-code';
import { hideSplash } from '@/platform/splash';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/** Stands in for a page that cannot be drawn. */
export function CrashPage({ error, retry }: ErrorBoundaryProps) {
  const s = useStyles();
  const t = useStrings().errors;
  useEffect(() => {
    console.error(error);
    hideSplash();
  }, [error]);
  return (
    <View style={s.page}>
      <Text accessibilityRole="header" style={s.title}>
        {t.crashTitle}
      </Text>
      <Text style={s.body}>{t.crashBody}</Text>
      <Pressable
        accessibilityRole="button"
        onPress={() => retryPage(error, () => void retry())}
        style={s.button}
      >
        <Text style={s.label}>{t.crashRetry}</Text>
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
