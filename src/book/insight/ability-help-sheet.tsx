/*
 * Shows a sheet that explains the abilities: an introduction, then a name and a description for
 * each key in ABILITY_KEYS. Its visibility comes from the book page under the name 'abilityHelp',
 * so another component opens it with sheets.open and this one only closes it.
 */
import { View } from 'react-native';

import { ABILITY_KEYS } from '@/constants/abilities';
import { BottomSheet } from '@/ui/bottom-sheet';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';

import { useBookPage, useSheet } from '../page/book-page';
import { SheetHead } from '../page/sheet-head';

/** What the six areas mean, and how a book is measured by them. */
export function AbilityHelpSheet() {
  const { t } = useBookPage();
  const { visible, close } = useSheet('abilityHelp');
  const s = useStyles();
  // Both ways to close go through an arrow function, so close gets no arguments from the handlers.
  return (
    <BottomSheet
      visible={visible}
      onClose={() => close()}
      scroll
      action={{ label: t.gotIt, icon: 'check', onPress: () => close() }}
    >
      <SheetHead title={t.abilityHelpTitle} />
      <View style={s.intro}>
        <Text style={s.text}>{t.abilityHelpIntro}</Text>
      </View>
      {ABILITY_KEYS.map((key) => (
        <View key={key} style={s.item}>
          <View style={s.dot} />
          <View style={s.texts}>
            <Text style={s.name}>{t.abilityLabels[key]}</Text>
            <Text style={s.text}>{t.abilityDescriptions[key]}</Text>
          </View>
        </View>
      ))}
    </BottomSheet>
  );
}

/**
 * The dot is 7 high and the line of the name 22, so a top margin of 8 puts it at about the middle
 * of that line: (22 - 7) / 2 = 7.5.
 */
const useStyles = themedStyles((c) => ({
  intro: {
    marginVertical: 14,
    padding: 16,
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
  },
  text: { fontFamily: Font.regular, fontSize: 13.5, lineHeight: 21, color: c.ink2 },
  item: { flexDirection: 'row', gap: 10, paddingVertical: 8 },
  dot: { width: 7, height: 7, marginTop: 8, borderRadius: 4, backgroundColor: c.accent },
  texts: { flex: 1, gap: 2 },
  name: { fontFamily: Font.bold, fontSize: 15, lineHeight: 22, color: c.ink },
}));
