import { useEffect, useState, useSyncExternalStore } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';

import { useMyAccess } from '@/api/access';
import { reportDecorTap } from '@/api/content';
import { capsuleWillSplit, subscribeCapsule, useGuideArrowBlocked } from '@/capsule';
import { useNavBarSideInset } from '@/lib/nav-bar-inset';
import { isAppActive, onAppActive } from '@/platform/app-state';
import { followReducedMotion } from '@/platform/reduced-motion';
import { defaultLabel, resolveLink } from '@/sync/broadcasts';
import { useCapsuleStyles } from '@/ui/capsule/styles';
import { openRoute } from '@/ui/open-route';
import { TextProbe } from '@/ui/text-probe';
import { Space } from '@/ui/theme';

import { type DecorLayer } from './decor';
import { DecorImage } from './decor-image';
import { type DecorBox, type DecorFrame, placeLayer } from './place';

/** The capsule's width without its label: its two ends, the icon and the gap after the icon. */
const AROUND_LABEL = 36 + 22 + 9;

interface HomeDecorLayerProps {
  /** The layers of one slot. */
  layers: DecorLayer[];
  frame: DecorFrame;
  /** Whether the layers' animations may play. */
  active: boolean;
  /** Where this view lies on the page. The layers' places count from the page's own corner. */
  origin?: { x: number; y: number };
  /** The capsule's label, whose width matters to the layers that avoid the capsule. */
  capsuleLabel?: string;
}

const AT_PAGE = { x: 0, y: 0 };

export function HomeDecorLayer(props: HomeDecorLayerProps) {
  const { layers, frame, active, origin = AT_PAGE, capsuleLabel } = props;
  const capsule = useCapsuleStyles();
  const [label, setLabel] = useState({ text: '', width: 0 });
  const navInset = useNavBarSideInset();
  const spreads = useCapsuleSpreads();
  const mayPlay = useMayPlay();

  const isMeasured = capsuleLabel !== undefined && label.text === capsuleLabel;
  const nav = {
    navInset,
    capsuleW: isMeasured ? label.width + AROUND_LABEL : null,
    pagePad: Space.page,
  };
  const boxes = layers.map((layer) => {
    const box = layer.yieldToCapsule && spreads ? null : placeLayer(layer, frame, nav);
    return box && { ...box, left: box.left - origin.x, top: box.top - origin.y };
  });
  return (
    <View pointerEvents="box-none" style={s.fill}>
      {capsuleLabel !== undefined && layers.some(({ avoidCapsule }) => avoidCapsule) && (
        <TextProbe
          key={capsuleLabel}
          text={capsuleLabel}
          style={capsule.label}
          onWidth={(width) => setLabel({ text: capsuleLabel, width })}
        />
      )}
      {layers.map((layer, at) => {
        const box = boxes[at];
        return (
          box && (
            <PlacedLayer
              key={`${layer.id} ${at}`}
              layer={layer}
              box={box}
              playing={!!layer.animated && active && mayPlay}
            />
          )
        );
      })}
    </View>
  );
}

/** Whether pictures may move: while the app is in front, unless the phone is set to less motion. */
function useMayPlay(): boolean {
  const active = useSyncExternalStore(onAppActive, isAppActive, isAppActive);
  const [reduced, setReduced] = useState(true);
  useEffect(() => followReducedMotion(setReduced), []);
  return active && !reduced;
}

/** Whether the place beside the capsule is needed, for example for a notice or a second button. */
function useCapsuleSpreads(): boolean {
  const splits = useSyncExternalStore(subscribeCapsule, capsuleWillSplit, capsuleWillSplit);
  return useGuideArrowBlocked() || splits;
}

interface PlacedLayerProps {
  layer: DecorLayer;
  box: DecorBox;
  playing: boolean;
}

function PlacedLayer({ layer, box, playing }: PlacedLayerProps) {
  const { slot, href, tapRef } = layer;
  const access = useMyAccess();
  const link = slot === 'back' ? resolveLink(href, access) : null;
  if (!link || !href) {
    return (
      <View aria-hidden style={s.untouchable}>
        <DecorImage layer={layer} box={box} playing={playing} />
      </View>
    );
  }
  const follow = () => {
    if (tapRef) void reportDecorTap(tapRef.decor, tapRef.layer).catch(() => undefined);
    openRoute(link);
  };
  return (
    <Pressable
      accessibilityRole="link"
      accessibilityLabel={defaultLabel(href)}
      onPress={follow}
      style={[s.placed, box]}
    >
      <DecorImage layer={layer} box={{ ...box, left: 0, top: 0 }} playing={playing} />
    </Pressable>
  );
}

const s = StyleSheet.create({
  fill: StyleSheet.absoluteFill,
  untouchable: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  placed: { position: 'absolute' },
});
