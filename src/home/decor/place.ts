import { type Decor, type DecorLayer } from './decor';

/** Sizes and positions on the home tab's page, in points. Layers are placed by them. */
export interface DecorFrame {
  winW: number;
  pageH: number;
  insetsTop: number;
  headerTop: number;
  ringCx: number;
  ringCy: number;
  ringD: number;
  navTop: number;
  pillsBottom: number;
}

interface DecorNavInfo {
  navInset: number;
  /** Null until it has been measured. */
  capsuleW: number | null;
  pagePad: number;
}

export interface DecorBox {
  left: number;
  top: number;
  width: number;
  height: number;
}

const GAP = 8;

function onRing({ x, y, w, aspect, minW = 1 }: DecorLayer, frame: DecorFrame): DecorBox | null {
  const { ringCx, ringCy, ringD } = frame;
  const width = w * ringD;
  if (width < minW) return null;
  const height = width * aspect;
  return {
    left: ringCx + x * ringD - width / 2,
    top: ringCy + y * ringD - height / 2,
    width,
    height,
  };
}

/** Where the layer stands; null if there is no room, or while the capsule's width isn't known. */
export function placeLayer(
  layer: DecorLayer,
  frame: DecorFrame,
  { navInset, capsuleW, pagePad }: DecorNavInfo,
): DecorBox | null {
  if (layer.anchor === 'ring') return onRing(layer, frame);
  const { x, y, aspect, edge, room, minW = 1 } = layer;
  const { winW, insetsTop, headerTop, pillsBottom } = frame;
  const onNav = layer.anchor === 'navTop';
  const offset = onNav ? Math.max(pagePad, navInset + x) : x;
  const bottom = frame.navTop - y;
  const free = onNav ? bottom - pillsBottom - GAP : headerTop - insetsTop;

  const limits = [layer.w];
  if (layer.maxWFrac !== undefined) limits.push(winW * layer.maxWFrac);
  if (room !== undefined) limits.push((free * room) / aspect);
  if (onNav && layer.avoidCapsule) {
    if (capsuleW === null) return null;
    limits.push(winW / 2 - capsuleW / 2 - offset - GAP);
  }
  const width = Math.min(...limits);
  if (width < minW) return null;
  const height = width * aspect;
  return {
    left: edge === 'right' ? winW - offset - width : offset,
    top: onNav ? bottom - height : insetsTop + y,
    width,
    height,
  };
}

/** How far the layers on the tab bar may reach above it. */
export const navLayersReach = ({ layers }: Decor): number =>
  Math.max(
    0,
    ...layers.filter(({ anchor }) => anchor === 'navTop').map(({ y, w, aspect }) => y + w * aspect),
  );
