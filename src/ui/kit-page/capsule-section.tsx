/*
 * Draws the capsule's parts twice: laid out in the page, and as a working capsule that floats over
 * it. Each section keeps one flag that its buttons flip, so a press shows how labels, icons and
 * the busy state change in place.
 */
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
import { useSamples } from './samples';

export function CapsuleSection() {
  const t = useSamples();
  const s = useCapsuleStyles();
  const [on, setOn] = useState(false);
  const flip = () => setOn(!on);
  // Spread last on each button. A flip turns the first save button busy and retargets the pill's
  // typed label from scan to scanOne.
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
        <TypedLabel target={on ? t.scanOne : t.scan} numberOfLines={1} style={s.label} />
      </View>
    </View>
  );
}

export function FloatingSection() {
  const t = useSamples();
  const [on, setOn] = useState(false);
  const flip = () => setOn(!on);
  // The constant true ties the lock to the section being mounted, not to the flag. When on, the
  // capsule lifts by 40 and gains a dismiss part.
  useOverlayLock(true);
  return (
    <FloatingCapsule lift={on ? 40 : 0}>
      <CapsuleSplit dismiss={on ? { label: t.close, onPress: flip } : null}>
        <CapsuleButton icon={on ? 'check' : 'scan'} label={on ? t.save : t.scan} onPress={flip} />
      </CapsuleSplit>
    </FloatingCapsule>
  );
}
