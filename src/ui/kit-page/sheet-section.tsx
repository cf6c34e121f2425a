/*
 * Opens the bottom sheet in a range of looks, each reached by a step of the same name. A look is a
 * set of props without the ones that the section controls itself; choosing a name spreads that set
 * onto one sheet that stays mounted. From inside it, a second sheet or a notice can be raised to
 * see how they stack. Each time the first sheet reports that it has closed, a word is added to the
 * text on the page.
 */
import { useState } from 'react';
import { View } from 'react-native';

import { notify } from '@/capsule';

import { BottomSheet, type BottomSheetProps } from '../bottom-sheet';
import { Text } from '../text';
import { TextField } from '../text-field';
import { Font, Radius, Space, themedStyles } from '../theme';
import { type Samples, useSamples } from './samples';
import { Steps } from './steps';

/**
 * Leaves out the props that SheetSection supplies, so that no look can set them.
 */
type Look = Omit<Partial<BottomSheetProps>, 'visible' | 'onClose' | 'children'>;

const none = () => undefined;

/**
 * rows is not a sheet prop: it says how many sample rows go inside and is taken out before the
 * rest is spread. The onPress handlers are placeholders that SheetSection replaces with close.
 */
function looksOf(t: Samples): Record<string, Look & { rows?: number }> {
  const action = { label: t.saveChanges, icon: 'save', onPress: none } as const;
  return {
    plain: { action, closeX: true },
    'way out only': { secondary: { kind: 'dismiss', label: t.cancel, onPress: none } },
    'no capsule': { rows: 2 },
    'badge and link': {
      action: { ...action, label: t.add, icon: 'plus', badge: '3' },
      secondary: { label: t.remove, onPress: none, tone: 'danger' },
      closeX: true,
    },
    long: { action, scroll: true, rows: 30, header: <Rows count={1} /> },
    full: { action, scroll: true, fill: true, rows: 3 },
    dark: { action, closeX: true, dark: true },
    inline: { action, closeX: true, inline: true, overlayLock: true },
  };
}

export function SheetSection() {
  const s = useStyles();
  const t = useSamples();
  const looks = looksOf(t);
  // The key of the open look, or null when the sheet is closed.
  const [name, setName] = useState<string | null>(null);
  const [second, setSecond] = useState(false);
  const [said, setSaid] = useState('');
  // The sheet is rendered even when closed, so the plain look stands in while name is null. A look
  // without rows gets 4.
  const { rows = 4, ...look } = looks[name ?? 'plain']!;
  const close = () => setName(null);
  const steps = Object.fromEntries(Object.keys(looks).map((key) => [key, () => setName(key)]));
  // The props after the spread must stay there, or a look's placeholder onPress would win and its
  // buttons would not close the sheet. The && keeps action and secondary undefined for looks
  // without them, as in 'no capsule'. After two closings said reads " closed closed".
  return (
    <>
      <Steps of={steps} />
      <Text style={[s.text, { padding: Space.page }]}>{said}</Text>
      <BottomSheet
        {...look}
        visible={name !== null}
        onClose={close}
        onClosed={() => setSaid(`${said} closed`)}
        action={look.action && { ...look.action, onPress: close }}
        secondary={look.secondary && { ...look.secondary, onPress: close }}
        avoidKeyboard
      >
        <Rows count={rows} />
        <Steps of={{ 'one more': () => setSecond(true), notice: () => notify(t.saved) }} />
        <TextField label={t.field} placeholder={t.field} />
      </BottomSheet>
      <BottomSheet
        visible={second}
        onClose={() => setSecond(false)}
        action={looks.plain!.action}
        closeX
      >
        <Rows count={2} />
      </BottomSheet>
    </>
  );
}

/**
 * Numbered from 1: a count of 2 gives rows 1 and 2. It also serves as the header of the long look.
 */
function Rows({ count }: { count: number }) {
  const s = useStyles();
  const { row } = useSamples();
  return (
    <View style={{ gap: 8, paddingBottom: 8 }}>
      {Array.from({ length: count }, (_, at) => (
        <View key={at} style={s.row}>
          <Text style={s.text}>{`${row} ${at + 1}`}</Text>
        </View>
      ))}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  row: { padding: 16, borderRadius: Radius.inner, backgroundColor: c.surface },
  text: { fontFamily: Font.medium, fontSize: 15, color: c.ink },
}));
