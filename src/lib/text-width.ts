// Hangul, CJK, kana and full-width forms, and all that takes two UTF-16 units.
const WIDE =
  /[\u1100-\u115f\u2e80-\ua4cf\uac00-\ud7a3\uf900-\ufaff\ufe30-\ufe4f\uff00-\uff60\uffe0-\uffe6\u{10000}-\u{10ffff}]/u;

const widthOf = (char: string) => (WIDE.test(char) ? 2 : 1);

/** How wide a text shows: a Chinese character or an emoji takes two places, a letter one. */
export const textWidth = (text: string): number =>
  [...text].reduce((sum, char) => sum + widthOf(char), 0);

/** The longest beginning of whole characters that fits the width. */
export function clampWidth(text: string, max: number): string {
  let width = 0;
  let end = 0;
  for (const char of text) {
    width += widthOf(char);
    if (width > max) return text.slice(0, end);
    end += char.length;
  }
  return text;
}
