import { type Box, type Size } from '../photo/photo-box';

/** Where the items of a container lie in it. */
export type Frames = ReadonlyMap<string, Box>;
export type Sizes = ReadonlyMap<string, Size>;

/**
 * Works out the places of items that stand in rows. Browsers report an item's new size, but not
 * that an item has only moved.
 */
export function framesOf(ids: string[], sizes: Sizes, gap: number, columns = Infinity): Frames {
  let [x, y] = [0, 0];
  return new Map(
    ids.map((id, at) => {
      const { w, h } = sizes.get(id) ?? { w: 0, h: 0 };
      if (at > 0 && at % columns === 0) [x, y] = [0, y + h + gap];
      const box = { x, y, w, h };
      x += w + gap;
      return [id, box];
    }),
  );
}

const middle = ({ x, y, w, h }: Box) => ({ x: x + w / 2, y: y + h / 2 });

/** The other item that the dragged one's middle lies on. */
export function itemUnder(frames: Frames, id: string, dx: number, dy: number): string | null {
  const dragged = frames.get(id);
  if (!dragged) return null;
  const [x, y] = [middle(dragged).x + dx, middle(dragged).y + dy];
  const isUnder = (box: Box) =>
    x >= box.x && x <= box.x + box.w && y >= box.y && y <= box.y + box.h;
  const hit = [...frames].find(([other, box]) => other !== id && isUnder(box));
  return hit?.[0] ?? null;
}

/** The dragged item's new place in the row: how many others have their middle left of its own. */
export function placeAmong(order: string[], frames: Frames, id: string, dx: number): number {
  const at = (of: string) => middle(frames.get(of) ?? { x: 0, y: 0, w: 0, h: 0 }).x;
  const x = at(id) + dx;
  return order.filter((other) => other !== id && at(other) < x).length;
}

/** The left edge of the bar that shows where the item would go. */
export function barLeft(order: string[], frames: Frames, id: string, index: number): number {
  const others = order.filter((other) => other !== id);
  const next = frames.get(others[index] ?? '');
  if (next) return next.x - 6.5;
  const last = frames.get(others.at(-1) ?? '');
  return last ? last.x + last.w + 3.5 : 0;
}
