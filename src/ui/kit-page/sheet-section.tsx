import { useState } from 'react';
import { View } from 'react-native';

import { notify } from '@/capsule';

import { BottomSheet, type BottomSheetProps } from '../bottom-sheet';
import { Text } from '../text';
import { TextField } from '../text-field';
import { Font, Radius, Space, themedStyles } from '../theme';
import { Steps } from './steps';

type Look = Omit<Partial<BottomSheetProps>, 'visible' | 'onClose' | 'children'>;

const none = () => undefined;
const save = { label: 'Save changes', icon: 'save', onPress: none } as const;
const LOOKS: Record<string, Look & { rows?: number }> = {
  plain: { action: save, closeX: true },
  'way out only': { secondary: { kind: 'dismiss', label: 'Cancel', onPress: none } },
  'no capsule': { rows: 2 },
  'badge and link': {
    action: { ...save, label: 'Add to shelf', icon: 'plus', badge: '3' },
    secondary: { label: 'Remove from shelf', onPress: none, tone: 'danger' },
    closeX: true,
  },
  long: { action: save, scroll: true, rows: 30, header: <Rows count={1} /> },
  full: { action: save, scroll: true, fill: true, rows: 3 },
  dark: { action: save, closeX: true, dark: true },
  inline: { action: save, closeX: true, inline: true, overlayLock: true },
};

export function SheetSection() {
  const s = useStyles();
  const [name, setName] = useState<string | null>(null);
  const [second, setSecond] = useState(false);
  const [said, setSaid] = useState('');
  const { rows = 4, ...look } = LOOKS[name ?? 'plain'];
  const close = () => setName(null);
  const steps = Object.fromEntries(Object.keys(LOOKS).map((key) => [key, () => setName(key)]));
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
        <Steps of={{ 'one more': () => setSecond(true), notice: () => notify('Saved') }} />
        <TextField label="field" placeholder="A field" />
      </BottomSheet>
      <BottomSheet visible={second} onClose={() => setSecond(false)} action={save} closeX>
        <Rows count={2} />
      </BottomSheet>
    </>
  );
}

function Rows({ count }: { count: number }) {
  const s = useStyles();
  return (
    <View style={{ gap: 8, paddingBottom: 8 }}>
      {Array.from({ length: count }, (_, at) => (
        <View key={at} style={s.row}>
          <Text style={s.text}>{`Row ${at + 1}`}</Text>
        </View>
      ))}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  row: { padding: 16, borderRadius: Radius.inner, backgroundColor: c.surface },
  text: { fontFamily: Font.medium, fontSize: 15, color: c.ink },
}));
