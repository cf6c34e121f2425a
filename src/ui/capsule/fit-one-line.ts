import { SEG_GAP, SEG_W } from './motion';

/**
 * About how wide a character is, as a multiple of the font size. That is exact enough to tell the
 * width of a line before it is drawn.
 */
function charUnits(char: string): number {
  const code = char.codePointAt(0)!;
  if (code > 0xffff) return 1.25;
  if (/[\u2E80-\u9FFF\uAC00-\uD7AF\uF900-\uFAFF\uFF00-\uFFEF…—]/.test(char)) return 1;
  if (char === ' ') return 0.28;
  if ("iljtfrI.,:;'!|".includes(char)) return 0.32;
  if ('WMmw'.includes(char)) return 0.9;
  if (/[A-Z]/.test(char)) return 0.68;
  if (/[0-9]/.test(char)) return 0.58;
  if (/[a-z]/.test(char)) return 0.56;
  return 0.6;
}

export const lineWidth = (text: string, fontSize: number): number =>
  [...text].reduce((width, char) => width + charUnits(char) * fontSize, 0);

/** The font size at which the text fits into the room, but no less than `least` times `size`. */
export const sizeToFit = (text: string, room: number, size: number, least: number): number =>
  size * Math.min(1, Math.max(least, room / lineWidth(text, size)));

const LABEL_SIZE = 17;
const LEAST = 0.7;
export const LEAST_LABEL_SIZE = LABEL_SIZE * LEAST;

/** The font size of a capsule's label. A long label is written smaller before it is cut. */
export const labelSize = (text: string, room: number): number =>
  sizeToFit(text, room, LABEL_SIZE, LEAST);

const AROUND_LINE = 99;

/** How wide the capsule's text may be in a column of this width. */
export const lineRoom = (width: number, besideSegment: boolean): number =>
  width - AROUND_LINE - (besideSegment ? SEG_W + SEG_GAP : 0);

/** The text, or its longest beginning that fits with an ellipsis. */
export function fitOneLine(text: string, maxWidth: number, fontSize: number): string {
  const chars = [...text];
  const ends: number[] = [];
  for (const char of chars) ends.push((ends.at(-1) ?? 0) + charUnits(char) * fontSize);
  if ((ends.at(-1) ?? 0) <= maxWidth) return text;

  const fitting = ends.findIndex((end) => end > maxWidth - fontSize);
  const cut = chars.slice(0, fitting).join('');
  const trimmed = cut.replace(/[\s,，.。;；:：!！、]+$/, '');
  return `${trimmed || chars.slice(0, Math.max(1, fitting)).join('')}…`;
}

const QUOTED = /[“"「《]([^”"」》]+)[”"」》]/;
/**
 * If no more than this is left of a title, nobody can tell which book is meant. The line is then
 * cut at its end instead.
 */
const LEAST_TITLE = 5;

/**
 * A notice in one line. If it is too long, the title in quotes is cut first, so that the line still
 * says what has happened.
 */
export function fitNotice(text: string, maxWidth: number, fontSize: number): string {
  const [, title] = QUOTED.exec(text) ?? [];
  const line = fitOneLine(text, maxWidth, fontSize);
  if (!title || line === text) return line;
  const around = [...text.replace(title, '')].map(charUnits);
  const room = maxWidth - around.reduce((sum, units) => sum + units, 0) * fontSize;
  const short = room > 0 ? fitOneLine(title, room, fontSize) : '';
  return short.length > LEAST_TITLE ? text.replace(title, () => short) : line;
}
