import { beginning } from './beginning';

// A run of end marks with the quotes and brackets that close behind it.
const END = /([。！？!?.]+)["'”’」』）)]*/g;

// A dot behind these, or behind a single initial, ends no sentence.
const ABBREVIATED =
  /(?:^|[^A-Za-z])(?:Mr|Mrs|Ms|Mx|Dr|St|Jr|Sr|Prof|Mt|vs|No|Vol|e\.g|i\.e|[A-Z])$/;

const SUMMARY_WIDTH = 600;
const SENTENCE_LENGTH = 90;

/** Where the sentences of a text end, behind their closing marks. */
function* sentenceEnds(text: string): Generator<number> {
  for (const match of text.matchAll(END)) {
    const end = match.index + match[0].length;
    const marks = match[1]!;
    const dotEnds =
      !marks.startsWith('..') &&
      /^(?:\s|$)/.test(text.slice(end, end + 1)) &&
      !ABBREVIATED.test(text.slice(Math.max(0, match.index - 6), match.index));
    if (!marks.startsWith('.') || dotEnds) yield end;
  }
}

/** The first sentence of a text, cut where it is too long for a line of a list. */
export function firstSentence(text?: string | null): string | null {
  const all = (text ?? '').trim();
  if (!all) return null;
  const [end = all.length] = sentenceEnds(all);
  const sentence = all.slice(0, end).trim();
  if (sentence.length <= SENTENCE_LENGTH) return sentence;
  return `${beginning(sentence, SENTENCE_LENGTH - 1).trimEnd()}…`;
}

const widthOf = (char: string) => ((char.codePointAt(0) ?? 0) >= 0x2e80 ? 3 : 1);
const summaryWidth = (text: string) => [...text].reduce((sum, char) => sum + widthOf(char), 0);

/** As many whole sentences as fit a share card. */
export function wholeSummary(summary?: string | null): string | null {
  const text = (summary ?? '').replace(/\s+/g, ' ').trim();
  if (!text) return null;
  if (summaryWidth(text) <= SUMMARY_WIDTH) return text;

  let fits = 0;
  for (const end of sentenceEnds(text)) {
    if (summaryWidth(text.slice(0, end)) > SUMMARY_WIDTH) break;
    fits = end;
  }
  if (fits > 0) return text.slice(0, fits).trimEnd();

  let width = 0;
  let cut = '';
  for (const char of text) {
    width += widthOf(char);
    if (width > SUMMARY_WIDTH - 3) break;
    cut += char;
  }
  return `${cut.trimEnd()}…`;
}
