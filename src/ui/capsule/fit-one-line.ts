import { SEG_GAP, SEG_W } from './motion';

/** How wide a letter is drawn, in font sizes; near enough to know a line before it is drawn. */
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

/** The size at which the line fits into the room, but never less than a part of its own. */
export const sizeToFit = (text: string, room: number, size: number, least: number): number =>
  size * Math.min(1, Math.max(least, room / lineWidth(text, size)));

const LABEL_SIZE = 17;
const LEAST = 0.7;
export const LEAST_LABEL_SIZE = LABEL_SIZE * LEAST;

/** A capsule's action is never cut: a long one is written smaller. */
export const labelSize = (text: string, room: number): number =>
  sizeToFit(text, room, LABEL_SIZE, LEAST);

const AROUND_LINE = 99;

/** What a window leaves to the line in the capsule. */
export const lineRoom = (windowWidth: number, besideSegment: boolean): number =>
  windowWidth - AROUND_LINE - (besideSegment ? SEG_W + SEG_GAP : 0);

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

const QUOTED = /(?<=[“"「《])[^”"」》]+(?=[”"」》])/;
/** A title of fewer letters names nothing any more. */
const LEAST_TITLE = 5;

/** A notice in one line. What happened counts most: a long title in quotes makes way for it. */
export function fitNotice(text: string, maxWidth: number, fontSize: number): string {
  const [title] = QUOTED.exec(text) ?? [];
  const line = fitOneLine(text, maxWidth, fontSize);
  if (!title || line === text) return line;
  const around = [...text.replace(title, '')].map(charUnits);
  const room = maxWidth - around.reduce((sum, units) => sum + units, 0) * fontSize;
  const short = room > 0 ? fitOneLine(title, room, fontSize) : '';
  return short.length > LEAST_TITLE ? text.replace(title, () => short) : line;
}
