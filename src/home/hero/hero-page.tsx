import { useIsFocused } from 'expo-router';
import { type ComponentProps, type ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { Extrapolation, interpolate, useAnimatedStyle } from 'react-native-reanimated';

import { useStrings } from '@/ui/use-strings';

import { type Decor, layersIn } from '../decor/decor';
import { HomeDecorLayer } from '../decor/decor-layer';
import { HomeDecorOverlay } from '../decor/host';
import { type Pane, usePanePosition } from '../pane/use-pane';
import { type HeroGeometry } from './geometry';
import { ShelfHero, type ShelfHeroProps } from './shelf-hero';

type Origin = { x: number; y: number };

/** The first page leaves upwards and fades while the books come. */
function useLeaving({ progress }: Pane, shift: number) {
  return useAnimatedStyle(() => ({
    opacity: interpolate(progress.value, [0, 0.6], [1, 0], Extrapolation.CLAMP),
    transform: [{ translateY: -shift * progress.value }],
  }));
}

interface SlotProps extends Pick<ComponentProps<typeof HomeDecorLayer>, 'capsuleLabel'> {
  decor: Decor;
  slot: Parameters<typeof layersIn>[1];
  geometry: HeroGeometry;
  pane: Pane;
  origin?: Origin;
}

function DecorSlot({ decor, slot, geometry, pane, ...rest }: SlotProps) {
  const down = usePanePosition(pane) === 0;
  // The decor on the tab bar is drawn outside of the tabs. There, `focused` only says whether the
  // tabs are in front, not which tab is.
  const focused = useIsFocused();
  const layers = layersIn(decor, slot);
  if (layers.length === 0) return null;
  return (
    <HomeDecorLayer
      layers={layers}
      frame={geometry.decorFrame}
      active={down && focused}
      {...rest}
    />
  );
}

interface HeroPageProps {
  pane: Pane;
  decor: Decor;
  geometry: HeroGeometry;
  hero: Omit<ShelfHeroProps, 'geometry' | 'pane' | 'ringUnder' | 'ringOver'>;
}

/** The page that the tab opens on: the day, the week's reading and the main thing to do. */
export function HeroPage({ pane, decor, geometry, hero }: HeroPageProps) {
  const leaving = useLeaving(pane, geometry.shift);
  const { ringOrigin } = geometry;
  const at = { decor, geometry, pane };
  return (
    <Animated.View style={[StyleSheet.absoluteFill, leaving]}>
      <DecorSlot {...at} slot="back" />
      <ShelfHero
        {...hero}
        geometry={geometry}
        pane={pane}
        ringUnder={<DecorSlot {...at} slot="underBlades" origin={ringOrigin} />}
        ringOver={<DecorSlot {...at} slot="overBlades" origin={ringOrigin} />}
      />
      <DecorSlot {...at} slot="overHero" />
    </Animated.View>
  );
}

/** The decor on the tab bar. It is drawn in front of all tabs, but only seen with the home tab. */
export function DecorOverNav(at: Omit<HeroPageProps, 'hero'>): ReactNode {
  const { home } = useStrings();
  const leaving = useLeaving(at.pane, at.geometry.shift);
  return (
    <HomeDecorOverlay>
      <Animated.View pointerEvents="box-none" style={[StyleSheet.absoluteFill, leaving]}>
        <DecorSlot {...at} slot="overNav" capsuleLabel={home.shelfTitle} />
      </Animated.View>
    </HomeDecorOverlay>
  );
}
