/*
 * Draws one segment per language and hands a press on the other one to `setUiLang`. The component
 * keeps no state of its own: which segment looks selected follows from `useUiLang`, so the
 * highlight moves when that hook gives the new language, not at the press.
 */
import { Pressable, View } from 'react-native';

import { setUiLang, type UiLang } from '@/api/languages';
import { asChosen } from '@/platform/as-chosen';

import { Text } from './text';
import { Font, Radius, themedStyles } from './theme';
import { useUiLang } from './use-strings';

/**
 * `short` is what the segment shows, `name` is what a screen reader says. Both are in the language
 * they stand for, whichever one is current.
 */
const LANGUAGES: { lang: UiLang; short: string; name: string }[] = [
  { lang: 'zh', short: '中', name: '中文' },
  { lang: 'en', short: 'EN', name: 'English' },
];

/** Switches the language of the app's own texts where the settings can't be reached yet. */
export function LangToggle() {
  const s = useStyles();
  const current = useUiLang();
  // A press on the current language does nothing. If the change fails, the error is only logged,
  // and the catch keeps it from becoming an unhandled rejection.
  const choose = (lang: UiLang) => {
    if (lang !== current) setUiLang(lang).catch((error) => console.warn('[language]', error));
  };
  return (
    <View style={s.toggle}>
      {LANGUAGES.map(({ lang, short, name }) => (
        <Pressable
          key={lang}
          accessibilityRole="button"
          accessibilityLabel={name}
          {...asChosen(lang === current)}
          hitSlop={6}
          onPress={() => choose(lang)}
          style={[s.segment, lang === current && s.selected]}
        >
          <Text style={[s.short, lang === current && s.selectedShort]}>{short}</Text>
        </Pressable>
      ))}
    </View>
  );
}

const useStyles = themedStyles((c, shadows) => ({
  toggle: {
    flexDirection: 'row',
    padding: 3,
    borderRadius: Radius.pill,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  segment: {
    minWidth: 42,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: Radius.pill,
  },
  selected: { backgroundColor: c.ink },
  short: { fontFamily: Font.semibold, fontSize: 14, color: c.ink2 },
  selectedShort: { color: c.ground },
}));
