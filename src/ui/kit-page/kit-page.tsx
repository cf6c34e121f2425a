/*
 * Shows one section of the component gallery at a time, with rows of buttons to change scheme,
 * language and section. The address can preset all three: scheme and language are pushed into
 * app-wide settings by effects, while the section is local state. The chosen name looks up a
 * component in KIT for the scrolling page and, where there is one, another in KIT_OVER that is
 * drawn outside the scroll view.
 */
import { useLocalSearchParams } from 'expo-router';
import { useEffect, useState } from 'react';
import { Pressable, ScrollView, View } from 'react-native';

import { setUiLang, type UiLang } from '@/api/languages';
import { overrideScheme } from '@/lib/scheme';

import { useAppFonts } from '../fonts';
import { Text } from '../text';
import { Font, Radius, type Scheme, Space, themedStyles, useAppScheme } from '../theme';
import { useUiLang } from '../use-strings';
import { KIT, KIT_OVER } from './sections';

/** Every component in both schemes and languages: /dev/kit?section=icons&scheme=dark&lang=zh */
export function KitPage() {
  const s = useStyles();
  const asked = useLocalSearchParams<{ section?: string; scheme?: Scheme; lang?: UiLang }>();
  const scheme = useAppScheme();
  // Narrows the language to the two offered here; whatever is not 'en' counts as 'zh'.
  const lang: UiLang = useUiLang() === 'en' ? 'en' : 'zh';
  // Runs on mount and when the parameter changes, not on each render, so a language picked later
  // with the buttons is not overwritten. The scheme effect below works the same way.
  useEffect(() => {
    if (asked.lang) void setUiLang(asked.lang);
  }, [asked.lang]);
  useEffect(() => {
    if (asked.scheme) overrideScheme(asked.scheme);
  }, [asked.scheme]);
  // The address gives only the first value; after that the buttons decide.
  const [name, setName] = useState(asked.section ?? 'colours');
  // No hook may be added below this line: while the fonts load the component returns here, and
  // React needs the same hooks on each render.
  if (!useAppFonts()) return null;
  const Section = KIT[name];
  const Over = KIT_OVER[name];
  // The key joins name and language, so a language change mounts the section afresh. Sections keep
  // translated labels in state, and an English label kept from before would match none of the
  // Chinese chips.
  return (
    <View style={s.page}>
      <ScrollView contentContainerStyle={{ paddingBottom: 200 }}>
        <Choices all={['light', 'dark']} chosen={scheme} choose={overrideScheme} />
        <Choices all={['en', 'zh']} chosen={lang} choose={(one) => void setUiLang(one)} />
        <Choices all={Object.keys(KIT)} chosen={name} choose={setName} />
        <Section key={`${name}${lang}`} />
      </ScrollView>
      {Over && <Over key={`${name}${lang}`} />}
    </View>
  );
}

function Choices<T extends string>({
  all,
  chosen,
  choose,
}: {
  /**
   * T ties the three props together: choose receives the same union that all and chosen are made
   * of, so no cast is needed.
   */
  all: T[];
  chosen: T;
  choose: (one: T) => void;
}) {
  const s = useStyles();
  return (
    <View style={s.choices}>
      {all.map((one) => (
        <Pressable
          key={one}
          accessibilityRole="button"
          onPress={() => choose(one)}
          style={[s.choice, one === chosen && s.chosen]}
        >
          <Text style={s.choiceText}>{one}</Text>
        </Pressable>
      ))}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.ground, paddingTop: 12 },
  choices: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: 6,
    paddingHorizontal: Space.page,
    paddingBottom: 8,
  },
  choice: {
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderRadius: Radius.pill,
    backgroundColor: c.chip,
  },
  chosen: { backgroundColor: c.accent3 },
  choiceText: { fontFamily: Font.medium, fontSize: 13, color: c.ink },
}));
