/*
 * Turns untyped data from the service into the `Decor` type that the built-in decor uses too.
 * `toTheme` checks the theme and gives each layer to `toLayer`, which returns null for one that
 * can't be drawn. A bad optional field is merely left out, so one mistake doesn't cost the whole
 * theme.
 */
import { coverUri } from '@/api/covers';
import { LIGHT, type Palette } from '@/constants/palette';

import { type Decor, type DecorAnchor, type DecorLayer, type DecorSlot } from './decor';
import { type DecorSchedule } from './schedule';

/* Reads the themes that the service sends, and leaves out whatever makes no sense in them. */

type Fields = Record<string, unknown>;

const ANCHORS: DecorAnchor[] = ['ring', 'screenTop', 'navTop'];
const SLOTS: DecorSlot[] = ['back', 'underBlades', 'overBlades', 'overHero', 'overNav'];
const EDGES = ['left', 'right'] as const;
const LANGS = ['zh', 'en'] as const;

const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
const isText = (value: unknown): value is string => typeof value === 'string';
/**
 * `Number.isFinite` converts nothing, so NaN, infinities and numbers written as text are all
 * refused.
 */
const isNumber = (value: unknown): value is number => Number.isFinite(value);

const text = (value: unknown) => (isText(value) ? value : undefined);
const number = (value: unknown) => (isNumber(value) ? value : undefined);
/**
 * Returns the matching member of the list, which gives the unknown value its narrow type, or
 * undefined.
 */
const oneOf = <T extends string>(values: readonly T[], value: unknown) =>
  values.find((one) => one === value);

/** The address of a picture; null unless the picture lies where the service keeps its covers. */
const picture = (path: unknown) =>
  isText(path) && path.startsWith('/covers/') ? coverUri(path, 'full') : null;

/**
 * Undefined means no limit in time. A `months` list whose items are all unusable becomes an empty
 * list instead, and that holds in no month.
 */
function toSchedule(value: unknown): DecorSchedule | undefined {
  if (!isRecord(value)) return undefined;
  const { months, from, to, hours } = value;
  return {
    ...(Array.isArray(months) && { months: months.filter(isNumber) }),
    ...(isText(from) && { from }),
    ...(isText(to) && { to }),
    ...(Array.isArray(hours) &&
      hours.length === 2 &&
      hours.every(isText) && { hours: hours as [string, string] }),
  };
}

function toLayer(theme: string, value: unknown): DecorLayer | null {
  if (!isRecord(value)) return null;
  const source = picture(value.src);
  // Undefined means that no dark picture was given; null means that its path was refused, and the
  // check below then drops the layer.
  const darkSource = value.dark_src ? picture(value.dark_src) : undefined;
  const anchor = oneOf(ANCHORS, value.anchor);
  const slot = oneOf(SLOTS, value.slot);
  const edge = oneOf(EDGES, value.edge);
  const aspect = number(value.aspect);
  const w = number(value.w);
  // A zero `aspect` or `w` fails here as well; `placeLayer` divides by `aspect`.
  if (!source || darkSource === null || !anchor || !slot || !aspect || !w) return null;
  // `placeLayer` needs a side to count `x` from, except on the ring, where `x` counts from the
  // centre.
  if (!edge && anchor !== 'ring') return null;

  // A layer without an id can still be drawn and followed, but it gets no `tapRef`, so its taps
  // aren't reported.
  const id = String(value.id ?? '');
  const href = text(value.href);
  return {
    id,
    source,
    darkSource,
    anchor,
    slot,
    edge,
    aspect,
    w,
    x: number(value.x) ?? 0,
    y: number(value.y) ?? 0,
    maxWFrac: number(value.max_w_frac),
    room: number(value.room),
    minW: number(value.min_w),
    opacity: number(value.opacity),
    darkOpacity: number(value.dark_opacity),
    avoidCapsule: value.avoid_capsule === true,
    yieldToCapsule: value.yield_to_capsule === true,
    animated: value.animated === true,
    tint: oneOf(Object.keys(LIGHT) as (keyof Palette)[], value.tint),
    schedule: toSchedule(value.schedule),
    lang: oneOf(LANGS, value.lang),
    href,
    tapRef: href !== undefined && id ? { decor: theme, layer: id } : undefined,
  };
}

/** Null for a theme without a layer that can be drawn. */
export function toTheme(value: unknown): Decor | null {
  if (!isRecord(value) || !Array.isArray(value.layers)) return null;
  // The bare id goes into each `tapRef`. The decor itself gets the prefix `remote:`, so a theme
  // called `default` can't be mistaken for the built-in one.
  const id = String(value.id);
  const layers = value.layers.map((layer) => toLayer(id, layer)).filter((layer) => layer !== null);
  if (layers.length === 0) return null;
  return {
    id: `remote:${id}`,
    priority: number(value.priority) ?? 1,
    preview: value.preview === true,
    schedule: toSchedule(value.schedule),
    pillsDock: value.pills_dock === 'capsule' ? 'capsule' : 'ring',
    layers,
  };
}

/** Every picture that the theme may need. */
export const picturesOf = ({ layers }: Decor): string[] =>
  layers.flatMap(({ source, darkSource }) => [source, darkSource]).filter(isText);
