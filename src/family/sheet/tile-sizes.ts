const GAP = 10;
const QR_WIDTH = 72;
const LONE_HEIGHT = 84;

export interface TileSizes {
  /** True for the tile of a single member, which has the name beside the picture. */
  flat: boolean;
  width: (isWaiting: boolean) => number;
  minHeight: number;
  qrWidth: number;
  gap: number;
}

/** How wide the tiles of so many members are, in a row of this width. */
export function tileSizes(
  row: number,
  tiles: number,
  { hasQr, hasWaiting }: { hasQr: boolean; hasWaiting: boolean },
): TileSizes {
  const minHeight = hasWaiting ? 124 : 108;
  if (tiles === 1) {
    const width = hasQr ? Math.round(((row - GAP) * 2) / 3) : row;
    const qrWidth = row - GAP - width;
    return { flat: true, width: () => width, minHeight: LONE_HEIGHT, qrWidth, gap: GAP };
  }
  const half = Math.floor((row - GAP - (hasQr ? QR_WIDTH + GAP : 0)) / 2);
  const width = (isWaiting: boolean) => (tiles === 2 ? half : isWaiting ? 116 : 104);
  return { flat: false, width, minHeight, qrWidth: QR_WIDTH, gap: GAP };
}
