import { type Palette, whiteA } from '@/constants/palette';

import { type HeatLevel } from '../figures/days';

const AMBER = 'rgba(245,166,35,0.38)';

/** The colour for how much was read on a day, or for how strong a bar is. */
export const levelFill = (c: Palette, level: HeatLevel): string =>
  [c.track, c.ability1, c.accent, c.ability3][level];

/** The colour for how much was read on a day, on a dark card. */
export const featureHeatFill = (c: Palette, level: HeatLevel): string =>
  [whiteA(0.1), AMBER, c.ability2, c.ability3][level];

/** The colour for how much was read on a day, in the small calendar that leads to the insights. */
export const entryHeatFill = (c: Palette, level: HeatLevel): string =>
  [whiteA(0.14), AMBER, c.accent, c.accent][level];

export const stackColors = (c: Palette): string[] => [c.ability3, c.ability1, c.track, c.hairline];

/** A child keeps its colour in every chart of a comparison. */
export const memberColor = (c: Palette, at: number): string =>
  [c.accent, c.inkMid, c.ability1, c.ink][at] ?? c.hairline;

/** A part as whole percent. */
export const pct = (part: number): number => Math.round(part * 100);
