import { useLocalSearchParams } from 'expo-router';
import { type ReactNode, useEffect, useState } from 'react';
import { Pressable, ScrollView, View } from 'react-native';

import { setUiLang } from '@/api/languages';

import { useAppFonts } from '../fonts';
import { Text } from '../text';
import { Font, ForcedScheme, Radius, type Scheme, Space, themedStyles } from '../theme';
import { useUiLang } from '../use-strings';
import { KIT, KIT_OVER, type KitLang } from './sections';

/** Every component in both schemes and languages: /dev/kit?section=icons&scheme=dark&lang=zh */
export function KitPage() {
  const asked = useLocalSearchParams<{ section?: string; scheme?: Scheme; lang?: KitLang }>();
  const [scheme, setScheme] = useState<Scheme>(asked.scheme ?? 'light');
  const lang: KitLang = useUiLang() === 'en' ? 'en' : 'zh';
  useEffect(() => {
    if (asked.lang) void setUiLang(asked.lang);
  }, [asked.lang]);
  const [name, setName] = useState(asked.section ?? 'colours');
  if (!useAppFonts()) return null;
  const Section = KIT[name];
  const Over = KIT_OVER[name];
  return (
    <ForcedScheme value={scheme}>
      <Page>
        <ScrollView contentContainerStyle={{ paddingBottom: 200 }}>
          <Choices all={['light', 'dark']} chosen={scheme} choose={setScheme} />
          <Choices all={['en', 'zh']} chosen={lang} choose={(one) => void setUiLang(one)} />
          <Choices all={Object.keys(KIT)} chosen={name} choose={setName} />
          <Section key={`${name}${lang}`} lang={lang} />
        </ScrollView>
        {Over && <Over key={`${name}${lang}`} lang={lang} />}
      </Page>
    </ForcedScheme>
  );
}

const Page = ({ children }: { children: ReactNode }) => (
  <View style={useStyles().page}>{children}</View>
);

function Choices<T extends string>({
  all,
  chosen,
  choose,
}: {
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
