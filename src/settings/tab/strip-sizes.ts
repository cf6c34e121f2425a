import { Space } from '@/constants/metrics';

export const STRIP_GAP = 10;
const ADD_WIDTH = 62;
const LEAST = 128;

interface StripSizes {
  /** The width of a card beside others. */
  card: number;
  /** The width of an only child's card. */
  solo: number;
  add: number;
  half: number;
  /** From the beginning of one card to that of the next. */
  pitch: number;
}

/** How the children share the width of the page's column. */
export function stripSizes(column: number, children: number, isManager: boolean): StripSizes {
  const inner = column - 2 * Space.page;
  const half = Math.floor((inner - STRIP_GAP) / 2);
  const fitting = Math.floor((inner - ADD_WIDTH) / (LEAST + STRIP_GAP));
  const inSight = Math.max(2, Math.min(children, fitting));
  const narrow = Math.floor((inner - ADD_WIDTH) / inSight) - STRIP_GAP;
  const pair = isManager ? narrow : half;
  const card = children === 2 ? pair : Math.max(LEAST, narrow);
  const solo = isManager ? Math.round(((inner - STRIP_GAP) * 2) / 3) : inner;
  const add = children === 0 ? half : children === 1 ? inner - solo - STRIP_GAP : ADD_WIDTH;
  return { card, solo, add, half, pitch: card + STRIP_GAP };
}

/** The scroll position that shows the whole card; null if it can be seen whole already. */
export function scrollToCard(
  at: number,
  pitch: number,
  { window, margin, scrolled }: { window: number; margin: number; scrolled: number },
): number | null {
  const left = margin + at * pitch;
  const right = left + pitch - STRIP_GAP;
  if (left - scrolled < Space.page) return at * pitch;
  if (right - scrolled > window - Space.page) return Math.max(0, right - (window - Space.page));
  return null;
}

/** How far a card makes room for the dragged one, in places. */
export function makesRoom(at: number, from: number, hover: number): -1 | 0 | 1 {
  if (from < at && at <= hover) return -1;
  return hover <= at && at < from ? 1 : 0;
}
