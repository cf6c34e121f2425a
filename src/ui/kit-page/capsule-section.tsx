import { useState } from 'react';
import { View } from 'react-native';

import {
  CapsuleBadge,
  CapsuleButton,
  CapsuleSplit,
  FloatingCapsule,
  SegBadge,
  TypedLabel,
  useCapsuleStyles,
} from '../capsule';
import { useOverlayLock } from '../overlay';
import { Space } from '../theme';
import { type KitLang } from './sections';

const TEXTS = {
  en: {
    scan: 'Scan books',
    save: 'Save',
    dismiss: 'Close',
    typed: ['Scan books', 'Scan a book 🦊'],
  },
  zh: { scan: '扫码添加', save: '保存', dismiss: '关闭', typed: ['扫码添加', '扫码归还 🦊'] },
};

export function CapsuleSection({ lang }: { lang: KitLang }) {
  const t = TEXTS[lang];
  const s = useCapsuleStyles();
  const [on, setOn] = useState(false);
  const flip = () => setOn(!on);
  const shared = { handoff: false, onPress: flip };
  return (
    <View style={{ padding: Space.page, gap: 14, alignItems: 'center' }}>
      {(['dark', 'light', 'accent'] as const).map((tone) => (
        <CapsuleButton key={tone} tone={tone} icon="scan" label={t.scan} {...shared} />
      ))}
      <CapsuleButton icon="save" label={t.save} busy={on} {...shared} />
      <CapsuleButton icon="save" label={t.save} disabled typed={false} {...shared} />
      <View style={{ flexDirection: 'row', gap: 20 }}>
        <CapsuleBadge count={3} />
        <SegBadge text="9+" floating={false} />
        <SegBadge text="2" floating={false} muted />
      </View>
      <View style={[s.pill, s.pillDark]}>
        <TypedLabel target={t.typed[on ? 1 : 0]} numberOfLines={1} style={s.label} />
      </View>
    </View>
  );
}

export function FloatingSection({ lang }: { lang: KitLang }) {
  const t = TEXTS[lang];
  const [on, setOn] = useState(false);
  const flip = () => setOn(!on);
  useOverlayLock(true);
  return (
    <FloatingCapsule lift={on ? 40 : 0}>
      <CapsuleSplit dismiss={on ? { label: t.dismiss, onPress: flip } : null}>
        <CapsuleButton icon={on ? 'check' : 'scan'} label={on ? t.save : t.scan} onPress={flip} />
      </CapsuleSplit>
    </FloatingCapsule>
  );
}
