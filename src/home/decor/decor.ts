import { type Palette } from '@/constants/palette';

import { type DecorSchedule } from './schedule';

export type DecorSlot = 'back' | 'underBlades' | 'overBlades' | 'overHero' | 'overNav';
export type DecorAnchor = 'ring' | 'screenTop' | 'navTop';

/** One picture of a decor. Where it stands is worked out in `place.ts`. */
export interface DecorLayer {
  id: string;
  /** A picture that comes with the app, or the address of a downloaded one. */
  source: number | string;
  darkSource?: number | string;
  /** The height divided by the width. */
  aspect: number;
  anchor: DecorAnchor;
  slot: DecorSlot;
  /** The side of the screen that `x` counts from. */
  edge?: 'left' | 'right';
  /** Points from the anchor; for the ring, parts of its diameter from its centre. */
  x: number;
  y: number;
  w: number;
  /** The largest part of the window's width that the layer may take. */
  maxWFrac?: number;
  /** The layer's greatest height, as a part of the height that is free at its anchor. */
  room?: number;
  /** The layer is left out where it would have to be narrower than this. */
  minW?: number;
  opacity?: number;
  /** The opacity in the dark theme, for layers in the slot `back`. */
  darkOpacity?: number;
  /** Drawn as a silhouette in this colour. */
  tint?: keyof Palette;
  animated?: boolean;
  avoidCapsule?: boolean;
  yieldToCapsule?: boolean;
  off?: boolean;
  schedule?: DecorSchedule;
  lang?: 'zh' | 'en';
  /** Where a tap leads. */
  href?: string;
  /** What the service is told about a tap. */
  tapRef?: { decor: string; layer: string };
}

export interface Decor {
  id: string;
  /** Of all decors that are due, the one with the highest priority is shown. */
  priority: number;
  /** Shown instead of all other decors, whatever its schedule says. */
  preview?: boolean;
  schedule?: DecorSchedule;
  /** Whether the hero's buttons stand right below the ring or low, above the capsule. */
  pillsDock: 'ring' | 'capsule';
  layers: DecorLayer[];
}

/** Whether two decors look the same, so that the one on the page can stay as it is. */
export const sameDecor = (a: Decor, b: Decor): boolean =>
  a.id === b.id &&
  a.pillsDock === b.pillsDock &&
  a.layers.length === b.layers.length &&
  a.layers.every((layer, at) => layer === b.layers[at]);

export const layersIn = (decor: Decor, slot: DecorSlot): DecorLayer[] =>
  decor.layers.filter((layer) => layer.slot === slot);

export const layerSource = ({ source, darkSource }: DecorLayer, dark: boolean): number | string =>
  (dark && darkSource) || source;

export const layerOpacity = (layer: DecorLayer, dark: boolean): number =>
  (dark && layer.slot === 'back' ? layer.darkOpacity : undefined) ?? layer.opacity ?? 1;
