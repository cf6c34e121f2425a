import { DEFAULT_DECOR } from './builtin';
import { type Decor, type DecorLayer } from './decor';
import { msToNextChange, scheduleActive } from './schedule';

/** The decor to show, with only the layers that are seen at this moment and in this language. */
export function pickDecor(decors: Decor[], moment: Date, lang?: 'zh' | 'en'): Decor {
  const isSeen = (layer: DecorLayer) =>
    !layer.off &&
    scheduleActive(layer.schedule, moment) &&
    (!layer.lang || !lang || layer.lang === lang);
  const withSeen = (decor: Decor): Decor => ({ ...decor, layers: decor.layers.filter(isSeen) });
  const best = decors
    .filter((decor) => decor.preview || scheduleActive(decor.schedule, moment))
    .sort((a, b) => Number(!!b.preview) - Number(!!a.preview) || b.priority - a.priority)
    .map(withSeen)
    .find(({ layers }) => layers.length > 0);
  return best ?? withSeen(DEFAULT_DECOR);
}

/** Milliseconds until another decor or layer may be due; null when none depends on the time. */
export const msToNextDecorChange = (decors: Decor[], moment: Date): number | null =>
  msToNextChange(
    decors.flatMap(({ schedule, layers }) =>
      [schedule, ...layers.map((layer) => layer.schedule)].filter((one) => one !== undefined),
    ),
    moment,
  );
