import { type ComponentType, type ReactNode } from 'react';
import { type Animated } from 'react-native';

/*
 * What the shelf tab takes from this folder. The functions and components below only hold the place of
 * the ones to come; their types are what the tab passes.
 */

export type DecorSlot = 'back' | 'underBlades' | 'overBlades' | 'overHero' | 'overNav';

export interface DecorLayer {
  id: string;
  slot: DecorSlot;
}

export interface Decor {
  id: string;
  layers: DecorLayer[];
}

export interface DecorFrame {
  winW: number;
  pageH: number;
}

const NO_DECOR: Decor = { id: 'default', layers: [] };

/** The decor for this moment; the same object as long as nothing changes that is seen. */
export const useHomeDecor = (): Decor => NO_DECOR;

export const layersIn = (decor: Decor, slot: DecorSlot): DecorLayer[] =>
  decor.layers.filter((layer) => layer.slot === slot);

export const HomeDecorLayer: ComponentType<{
  layers: DecorLayer[];
  frame: DecorFrame;
  /** Whether its animations may play. */
  active: boolean;
  /** The parent's corner on the page. */
  origin?: { x: number; y: number };
  capsuleLabel?: string;
}> = () => null;

/** Shows its children above the tab bar. */
export const HomeDecorOverlay: ComponentType<{ children: ReactNode }> = () => null;

/** Draws the decor over all tabs. */
export const HomeDecorHost = ({ children }: { children: ReactNode }): ReactNode => children;

/** Where the shelf tab is while the tabs slide: 0 in its place, -1 and 1 beside it. */
export const noteHomeTabProgress = (_progress: Animated.Value): void => {};
