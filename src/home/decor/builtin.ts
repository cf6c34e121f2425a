/*
 * Defines the decor that comes with the app: one foliage picture for each season, a fox on the tab
 * bar and ticks on the ring. `pickDecor` filters these layers by their schedules and falls back to
 * this decor when no other has a visible layer.
 */
import { isCN } from '@/constants/edition';

import autumn from '../../../assets/images/home-decor/foliage-autumn.webp';
import spring from '../../../assets/images/home-decor/foliage-spring.webp';
import summer from '../../../assets/images/home-decor/foliage-summer.webp';
import winter from '../../../assets/images/home-decor/foliage-winter.webp';
import fox from '../../../assets/images/home-decor/reading-fox.webp';
import ringTicks from '../../../assets/images/home-decor/decor-ring-ticks.webp';
import { type Decor, type DecorLayer } from './decor';
import { type DecorSchedule } from './schedule';

/** Foliage in the upper left corner of the page, shown during one season. */
const foliage = (season: string, source: number, schedule: DecorSchedule): DecorLayer => ({
  id: `foliage-${season}`,
  source,
  aspect: 1,
  anchor: 'screenTop',
  slot: 'back',
  edge: 'left',
  x: 0,
  y: -20,
  w: 216,
  maxWFrac: 0.52,
  room: 1.5,
  darkOpacity: 0.72,
  schedule,
});

/** In the Chinese edition a season begins with its solar term, in the global one with a month. */
const season = (days: [string, string], months: number[]): DecorSchedule =>
  isCN ? { days } : { months };

/**
 * The four seasons must join without a gap or an overlap, or a day would show no branch or two.
 * Spring ends on 05-04 and summer begins on 05-05; winter runs over New Year. Months count from 0,
 * so `[11, 0, 1]` is December to February. Priority 0 is below the 1 that `toTheme` gives by
 * default.
 */
export const DEFAULT_DECOR: Decor = {
  id: 'default',
  priority: 0,
  pillsDock: 'ring',
  layers: [
    foliage('spring', spring, season(['02-04', '05-04'], [2, 3, 4])),
    foliage('summer', summer, season(['05-05', '08-06'], [5, 6, 7])),
    foliage('autumn', autumn, season(['08-07', '11-06'], [8, 9, 10])),
    foliage('winter', winter, season(['11-07', '02-03'], [11, 0, 1])),
    {
      id: 'reading-fox',
      source: fox,
      aspect: 7 / 6,
      anchor: 'navTop',
      slot: 'overNav',
      edge: 'right',
      x: -4,
      y: -8,
      w: 80,
      room: 1,
      minW: 40,
      avoidCapsule: true,
      yieldToCapsule: true,
      animated: true,
    },
    {
      id: 'ring-ticks',
      source: ringTicks,
      aspect: 1,
      anchor: 'ring',
      slot: 'underBlades',
      x: 0,
      y: 0,
      w: 1,
      tint: 'ink',
      off: true,
    },
  ],
};

/**
 * A list, because `pickDecor` and `msToNextDecorChange` both take several decors.
 */
export const BUILTIN_DECOR = [DEFAULT_DECOR];
