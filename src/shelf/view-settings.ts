import { parseJson } from '@/lib/json';
import { signal, useSignal } from '@/lib/signal';
import { nextSeed } from '@/lib/title-order';
import { kvGet, kvSet } from '@/store/kv';

const ORDERS = ['recent', 'title', 'shuffle'] as const;
export type ShelfOrder = (typeof ORDERS)[number];

export type ShelfLayout = 'grid' | 'list';

/** One card for a set, or each of its books by itself. */
const SET_MODES = ['fold', 'spread'] as const;
type SetMode = (typeof SET_MODES)[number];

/** How this device arranges the family's shelf. */
export interface ShelfView {
  order: ShelfOrder;
  layout: ShelfLayout;
  sets: SetMode;
  /** Sets that are shown in the other way than `sets` says, by their ids. */
  overrides: Readonly<Record<string, SetMode>>;
}

const KEY = 'shelf_view';
const FIRST_VIEW: ShelfView = { order: 'recent', layout: 'grid', sets: 'fold', overrides: {} };

const view = signal(FIRST_VIEW);
const seed = signal(Math.floor(Math.random() * 0x7fffffff));

const withoutRedundant = (overrides: Record<string, unknown>, sets: SetMode) =>
  Object.fromEntries(
    Object.entries(overrides).filter(
      (entry): entry is [string, SetMode] =>
        SET_MODES.includes(entry[1] as SetMode) && entry[1] !== sets,
    ),
  );

function toView(stored: Partial<Record<keyof ShelfView, unknown>>): ShelfView {
  const sets = SET_MODES.find((mode) => mode === stored.sets) ?? 'fold';
  return {
    order: ORDERS.find((order) => order === stored.order) ?? 'recent',
    layout: stored.layout === 'list' ? 'list' : 'grid',
    sets,
    overrides: withoutRedundant({ ...(stored.overrides as object) }, sets),
  };
}

let reading: Promise<void> | undefined;

function readOnce(): void {
  reading ??= kvGet(KEY).then(
    (text) => {
      const stored = parseJson(text);
      // If the user has chosen something while this was read, the choice is newer.
      if (stored && typeof stored === 'object' && view.get() === FIRST_VIEW) {
        view.set(toView(stored));
      }
    },
    () => {},
  );
}

function change(next: Partial<ShelfView>): void {
  view.set({ ...getShelfView(), ...next });
  // If the choice can't be stored, it still holds until the app ends.
  kvSet(KEY, JSON.stringify(view.get())).catch(() => {});
}

export function getShelfView(): ShelfView {
  readOnce();
  return view.get();
}

const followed = {
  ...view,
  subscribe(listener: () => void) {
    readOnce();
    return view.subscribe(listener);
  },
};

export const useShelfView = (): ShelfView => useSignal(followed);

export function setShelfOrder(order: ShelfOrder): void {
  if (order !== getShelfView().order) change({ order });
}

export function setShelfLayout(layout: ShelfLayout): void {
  if (layout !== getShelfView().layout) change({ layout });
}

/** Changes how sets are shown, except those for which the user has chosen a way of their own. */
export function setSetsDefault(sets: SetMode): void {
  const { sets: before, overrides } = getShelfView();
  if (sets !== before) change({ sets, overrides: withoutRedundant(overrides, sets) });
}

export function setSetMode(setId: string, mode: SetMode): void {
  const { sets, overrides } = getShelfView();
  change({ overrides: withoutRedundant({ ...overrides, [setId]: mode }, sets) });
}

export function clearSetOverrides(): void {
  if (Object.keys(getShelfView().overrides).length > 0) change({ overrides: {} });
}

export const setModeFor = ({ sets, overrides }: ShelfView, setId: string): SetMode =>
  overrides[setId] ?? sets;

/**
 * Whether the shelf looks as it does at first. With `setIds`, only exceptions for these sets count:
 * others may belong to sets that have left the shelf.
 */
export function isDefaultView(of: ShelfView, setIds?: Iterable<string>): boolean {
  const { order, layout, sets, overrides } = of;
  const excepted = [...(setIds ?? Object.keys(overrides))].some((id) => overrides[id]);
  return order === 'recent' && layout === 'grid' && sets === 'fold' && !excepted;
}

export const useShuffleSeed = (): number => useSignal(seed);

export const reshuffle = (): void => seed.set(nextSeed(seed.get()));
