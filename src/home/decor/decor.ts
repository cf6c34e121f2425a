import { type Palette } from '@/constants/palette';

import { type DecorSchedule } from './schedule';

export type DecorSlot = 'back' | 'underBlades' | 'overBlades' | 'overHero' | 'overNav';
export type DecorAnchor = 'ring' | 'screenTop' | 'navTop';

/** One picture of a decor. Where it stands is worked out in `place.ts`. */
export interface DecorLayer {
  id: string;
  /** A picture of the app, or the address of one that was fetched before. */
  source: number | string;
  darkSource?: number | string;
  /** Height by width. */
  aspect: number;
  anchor: DecorAnchor;
  slot: DecorSlot;
  /** The side of the screen that `x` counts from. */
  edge?: 'left' | 'right';
  /** Points from the anchor; for the ring, parts of its diameter from its centre. */
  x: number;
  y: number;
  w: number;
  /** The most it takes of the window's width. */
  maxWFrac?: number;
  /** The most it takes of the height that is free there. */
  room?: number;
  /** Narrower than this it is not worth showing. */
  minW?: number;
  opacity?: number;
  /** Of layers behind everything, in the dark. */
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
  /** The highest one is shown. */
  priority: number;
  /** Shown before all others, whatever its schedule says. */
  preview?: boolean;
  schedule?: DecorSchedule;
  /** Whether the hero's buttons stand right below the ring or low, above the capsule. */
  pillsDock: 'ring' | 'capsule';
  layers: DecorLayer[];
}

/** Whether two picks look the same, so that the first can stay as it is. */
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
