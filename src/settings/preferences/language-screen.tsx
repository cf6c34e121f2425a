/*
 * Shows two groups of radio rows and stores a choice as soon as a row is pressed. The stored
 * choices are loaded whenever the screen gains focus, and they replace what the state held until
 * then. A press goes the other way: the state changes first, then the choice is sent to be stored.
 * Changing the app's language also starts a fresh sync, while changing the reading language does
 * not.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { Pressable, View } from 'react-native';

import {
  type ContentLang,
  getLangPrefs,
  setContentLang,
  setUiLang,
  type UiLang,
} from '@/api/languages';
import { strings } from '@/strings';
import { syncFresh } from '@/sync';
import { IconCheck } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { usePageSheet } from '@/ui/use-page-sheet';
import { useUiLang } from '@/ui/use-strings';

import { RowGroup } from '@/ui/rows/group-card';
import { PageSection, SheetPage } from '@/ui/rows/sheet-page';

/**
 * Failures of loading, storing and syncing all end here. They are logged, and the selection on the
 * screen stays as it is.
 */
const warn = (error: unknown) => console.warn('[language]', error);

/**
 * Lets the user choose the app's own language, and that of the lines that a parent says to the
 * child while reading.
 */
export function LanguageScreen() {
  const sheet = usePageSheet();
  const s = useStyles();
  // The language in use now gives the first render its texts, before the stored choice has
  // arrived. `useState` takes this value on the first render only, so later changes of the hook's
  // result don't move the selection.
  const [uiLang, showUiLang] = useState<UiLang>(useUiLang());
  // `auto` is marked until the stored choice has been loaded.
  const [contentLang, showContentLang] = useState<ContentLang>('auto');
  // The empty dependency list keeps the callback the same between renders. With a new callback
  // each time, the effect would run again after every render, and the stored values could
  // overwrite a choice that has just been made.
  useFocusEffect(
    useCallback(() => {
      // The promise is deliberately not returned, because a focus effect may return nothing but a
      // cleanup function.
      getLangPrefs().then((stored) => {
        showUiLang(stored.uiLang);
        showContentLang(stored.contentLang);
      }, warn);
    }, []),
  );
  // This page changes its language at once, before the choice is stored and the other pages follow.
  const { languagePage: t, settingsPage } = strings(uiLang);
  // The sync waits until the new language has been stored, since it is meant to fetch content in
  // that language. If storing fails, the sync is skipped and the error goes to `warn`.
  const chooseUi = (lang: UiLang) => {
    showUiLang(lang);
    // The service sends its book lists and plans again, in the new language.
    setUiLang(lang)
      .then(() => syncFresh())
      .catch(warn);
  };
  const chooseContent = (lang: ContentLang) => {
    showContentLang(lang);
    setContentLang(lang).catch(warn);
  };
  return (
    <SheetPage sheet={sheet} title={t.title}>
      <PageSection>{t.uiSection}</PageSection>
      <Text style={s.caption}>{t.uiCaption}</Text>
      <RowGroup>
        <RadioRow label="中文" active={uiLang === 'zh'} onPress={() => chooseUi('zh')} />
        <RadioRow label="English" active={uiLang === 'en'} onPress={() => chooseUi('en')} />
      </RowGroup>
      <PageSection>{t.coreadSection}</PageSection>
      <Text style={s.caption}>{t.coreadCaption}</Text>
      <RowGroup>
        <RadioRow
          label={settingsPage.langAuto}
          sub={t.autoSub}
          active={contentLang === 'auto'}
          onPress={() => chooseContent('auto')}
        />
        <RadioRow
          label={settingsPage.langAlwaysZh}
          active={contentLang === 'zh'}
          onPress={() => chooseContent('zh')}
        />
        <RadioRow
          label={settingsPage.langAlwaysEn}
          active={contentLang === 'en'}
          onPress={() => chooseContent('en')}
        />
      </RowGroup>
      <Text style={s.footer}>{t.footer}</Text>
    </SheetPage>
  );
}

interface RadioRowProps {
  label: string;
  sub?: string;
  active: boolean;
  onPress: () => void;
}

/**
 * The row holds no state: `active` sets both what a screen reader hears and whether the check mark
 * is drawn, and the parent decides which row that is. An empty `sub` is left out like a missing
 * one.
 */
function RadioRow({ label, sub, active, onPress }: RadioRowProps) {
  const s = useStyles();
  const { accentText } = useColors();
  return (
    <Pressable accessibilityRole="radio" aria-checked={active} onPress={onPress} style={s.row}>
      <View style={s.texts}>
        <Text style={s.label}>{label}</Text>
        {!!sub && <Text style={s.sub}>{sub}</Text>}
      </View>
      {active && <IconCheck size={18} strokeWidth={2.6} color={accentText} />}
    </Pressable>
  );
}

const useStyles = themedStyles((c) => ({
  caption: {
    marginTop: -2,
    marginBottom: 10,
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 18,
    color: c.ink3,
  },
  footer: {
    marginTop: 18,
    textAlign: 'center',
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 18,
    color: c.ink3,
  },
  row: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 15,
    paddingVertical: 12,
  },
  texts: { flex: 1, gap: 3 },
  label: { fontFamily: Font.medium, fontSize: 15, lineHeight: 21, color: c.ink },
  sub: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
}));
