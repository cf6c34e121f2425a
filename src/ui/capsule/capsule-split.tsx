import { type ReactNode, useEffect, useState } from 'react';
import { View } from 'react-native';
import { interpolate, useAnimatedStyle } from 'react-native-reanimated';

import { getCapsuleSeg, type SegIconName, setCapsuleSeg } from '@/capsule';

import { type CapsuleTone, SplitSkin } from './capsule-button';
import { PILL_RADIUS, SPLIT_RADIUS } from './motion';
import { Segment, useSplit } from './segment';
import { useCapsuleStyles } from './styles';

export interface Dismiss {
  label: string;
  icon?: SegIconName;
  onPress: () => void;
}

interface CapsuleSplitProps {
  /** The tone of the pill. The segment gets a colour that differs from it. */
  tone?: CapsuleTone;
  dismiss: Dismiss | null;
  /** Whether the segment may open now. */
  ready?: boolean;
  /** Drawn over the pill, such as a `SegBadge`. */
  mainBadge?: ReactNode;
  children: ReactNode;
}

/** A pill with a second thing to do at its side. */
export function CapsuleSplit({
  tone = 'dark',
  dismiss,
  ready = true,
  mainBadge,
  children,
}: CapsuleSplitProps) {
  const s = useCapsuleStyles();
  const [start] = useState(() => (dismiss ? getCapsuleSeg() : null));
  const [held, setHeld] = useState(start !== null);
  if (held && ready) setHeld(false);
  const open = !!dismiss && (ready || held);
  const split = useSplit(open, start !== null);

  // A segment that closes keeps its look.
  const [last, setLast] = useState(dismiss);
  if (dismiss && dismiss !== last) setLast(dismiss);
  const icon = last?.icon ?? 'close';
  useEffect(() => setCapsuleSeg(open ? icon : null), [open, icon]);

  const { value } = split;
  const skinStyle = useAnimatedStyle(() => {
    const radius = interpolate(value.get(), [0, 1], [PILL_RADIUS, SPLIT_RADIUS]);
    return { borderTopRightRadius: radius, borderBottomRightRadius: radius };
  });
  return (
    <View pointerEvents="box-none" style={s.splitRow}>
      <View pointerEvents="box-none" style={s.splitMain}>
        <SplitSkin value={skinStyle}>{children}</SplitSkin>
        {mainBadge}
      </View>
      <Segment
        split={split}
        label={last?.label ?? ''}
        icon={icon}
        from={start}
        onPress={() => dismiss?.onPress()}
        style={tone === 'accent' ? s.pillLight : s.pillAccent}
      />
    </View>
  );
}
