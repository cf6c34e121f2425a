import { type CornerQuad } from '../cover/crop-quad';

/** Fewest inside pages from which a book can be evaluated. */
export const MIN_PAGE_SHOTS = 4;
/** Most photos of a list of volumes, or of a box. */
export const CATALOG_MAX_SHOTS = 4;

export type ShotsVariant = 'pages' | 'first' | 'identify' | 'catalog' | 'box';
export type Slot = 'cover' | 'colophon' | 'page';

export interface CroppedCoverShot {
  /** The cut cover, which is sent. */
  uri: string;
  rawUri: string;
  rawWidth: number;
  rawHeight: number;
  /** The cover's corners in the picture that is sent; missing when the cover stands upright. */
  quad?: CornerQuad;
  /** The cover's corners in the whole photo. */
  sourceQuad: CornerQuad;
}

export interface Shots {
  pages: string[];
  cover: CroppedCoverShot | null;
  colophon: string | null;
}

/** How many photos are in the slots for the cover and the copyright page. */
const single = ({ cover, colophon }: Shots) => Number(!!cover) + Number(!!colophon);

/** What may come next, and what is still missing. */
export function standingOf(shots: Shots, variant: ShotsVariant, max: number) {
  const { pages, cover, colophon } = shots;
  const total = pages.length + single(shots);
  const full = total >= max;
  const isIdentify = variant === 'identify';
  const free: Slot | null = full ? null : 'page';
  const next: Slot | null = !isIdentify ? 'page' : !cover ? 'cover' : !colophon ? 'colophon' : free;
  const required = variant === 'pages' || variant === 'first' ? MIN_PAGE_SHOTS : 1;
  return {
    total,
    full,
    next,
    room: max - total,
    missing: Math.max(0, required - pages.length),
    ready: isIdentify ? colophon !== null : pages.length >= required,
  };
}

export const withPages = (shots: Shots, uris: string[], max: number): Shots => ({
  ...shots,
  pages: [...shots.pages, ...uris].slice(0, max - single(shots)),
});

export type SentQuad = [number, number][] | null;

/** The photos in the order in which they are sent, with the cover's corners. */
export function sentShots({ pages, cover, colophon }: Shots): {
  uris: string[];
  quads: SentQuad[];
} {
  const quad = cover?.quad?.map(({ x, y }): [number, number] => [x, y]) ?? null;
  const uris = [...(cover ? [cover.uri] : []), ...(colophon ? [colophon] : []), ...pages];
  return { uris, quads: uris.map((_, at) => (cover && at === 0 ? quad : null)) };
}

const COLUMNS = 5;
const GAP = 10;

/** The places of the photos in a grid of this width. */
export function gridOf(width: number, count: number) {
  const cell = (width - GAP * (COLUMNS - 1)) / COLUMNS;
  const height = Math.round(cell * 1.34);
  const rows = Math.max(1, Math.ceil(count / COLUMNS));
  return {
    cell,
    height,
    whole: rows * (height + GAP) - GAP,
    place: (at: number) => ({
      x: (at % COLUMNS) * (cell + GAP),
      y: Math.floor(at / COLUMNS) * (height + GAP),
    }),
    /** The slot under a photo that is carried away from slot `from`. */
    slotAt(from: number, dx: number, dy: number): number {
      const { x, y } = this.place(from);
      const column = Math.min(COLUMNS - 1, Math.max(0, Math.round((x + dx) / (cell + GAP))));
      const row = Math.max(0, Math.round((y + dy) / (height + GAP)));
      return Math.min(count - 1, row * COLUMNS + column);
    },
  };
}

/** The slot in which a photo is shown while another one is carried from slot `from` to `hover`. */
export function shownSlot(at: number, from: number, hover: number): number {
  if (at > from && at <= hover) return at - 1;
  if (at < from && at >= hover) return at + 1;
  return at;
}
