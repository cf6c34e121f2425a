/** A piece of an article or help text. */
export type Block =
  | { kind: 'h'; text: string; n: number }
  | { kind: 'quote' | 'p'; text: string }
  | { kind: 'img'; url: string; caption: string };

const IMAGE = /^!\[([^\]]*)\]\((\/covers\/[\w.-]+|https:\/\/\S+)\)$/;

/** Splits a text at its blank lines. Marks that aren't known here stay in it as they were typed. */
export function parseBlocks(source: string): Block[] {
  let headings = 0;
  return source
    .replace(/\r\n/g, '\n')
    .split(/\n\s*\n/)
    .map((piece) => piece.trim())
    .filter(Boolean)
    .map((piece): Block => {
      if (piece.startsWith('## ')) {
        headings += 1;
        return { kind: 'h', text: piece.slice(3).trim(), n: headings };
      }
      if (piece.startsWith('> ')) return { kind: 'quote', text: piece.replace(/^> ?/gm, '') };
      const [, caption, url] = IMAGE.exec(piece) ?? [];
      if (url) return { kind: 'img', url, caption: (caption ?? '').trim() };
      return { kind: 'p', text: piece };
    });
}

/** The parts of a line, every second of them bold. */
export const boldSpans = (text: string): string[] => text.split(/\*\*(.+?)\*\*/);

const SIGNS_A_MINUTE = 400;

export function readMinutes(body: string): number {
  const words = body.replace(/!\[[^\]]*\]\([^)]*\)/g, '').replace(/[*#>\s]/g, '');
  return Math.max(1, Math.round(words.length / SIGNS_A_MINUTE));
}
