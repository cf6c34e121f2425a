import { type SharedWord, type WordLookup, type WordPhoto } from '@/api/wire/words';
import { wholeNumber } from '@/lib/whole-number';

import { MAX_PAGE } from '../../entry/log-draft';
import { detectWordLang, matchLine, type PageLine, sensesOf, wordKey } from '../../words/senses';

export type OfferedWord = Pick<SharedWord, 'word'> & Partial<SharedWord>;

/** A photographed page, with what the service has read on it. */
interface ReadPage extends Pick<WordPhoto, 'photo_url' | 'lines' | 'others'> {
  uri: string;
  /** The word that was typed when the page was photographed; `found` is the line with that word. */
  word: string;
  found: PageLine | null;
}

/** What the sheet holds while a word is being marked. */
export interface WordDraft {
  word: string;
  page: string;
  /** The line that the user has typed or tapped. Nothing else replaces it. */
  line: PageLine | null;
  picked: OfferedWord | null;
  photo: ReadPage | null;
}

export const EMPTY_WORD: WordDraft = { word: '', page: '', line: null, picked: null, photo: null };

/** A line that the user has emptied stays so until there is another word or page to fill it. */
export function changed(draft: WordDraft, part: Partial<WordDraft>): WordDraft {
  const isFilled = 'word' in part || 'photo' in part;
  const line = isFilled && !draft.line?.text.trim() ? null : draft.line;
  return { ...draft, line, ...part };
}

const NO_LINE: PageLine = { text: '', trans: null };

const sameWord = (a: string, b: string) => wordKey(a) === wordKey(b);

/** The offered word that was picked, as long as the field still holds it. */
export const pickedWord = ({ word, picked }: WordDraft): OfferedWord | null =>
  picked && sameWord(picked.word, word) ? picked : null;

/** The line of the word: the user's own, or otherwise the best one that is known for this word. */
export function lineOf(draft: WordDraft): PageLine {
  const { word, line, photo } = draft;
  if (line) return line;
  const lines = photo?.lines ?? [];
  const text = pickedWord(draft)?.sentence;
  if (text) return { text, trans: lines.find((one) => one.text === text)?.trans ?? null };
  if (photo?.found && sameWord(photo.word, word)) return photo.found;
  return matchLine(lines, word) ?? NO_LINE;
}

/** Other words of the page that are neither marked nor offered already. */
export const alsoOnPage = (
  { photo }: WordDraft,
  marked: ReadonlySet<string>,
  offered: OfferedWord[],
): OfferedWord[] => {
  const known = new Set([...marked, ...offered.map(({ word }) => wordKey(word))]);
  return (photo?.others ?? []).filter(({ word }) => !known.has(wordKey(word)));
};

/** The draft for the next word. It keeps the page as long as that has other words to offer. */
export function nextWord({ photo }: WordDraft, done: string): WordDraft {
  const others = (photo?.others ?? []).filter(({ word }) => !sameWord(word, done));
  return {
    ...EMPTY_WORD,
    photo: photo && others.length > 0 ? { ...photo, others, word: '', found: null } : null,
  };
}

/** A meaning that was known before the word was marked. */
type KnownMeaning = Pick<WordLookup, 'phonetic' | 'senses' | 'pick' | 'source'>;

export interface WordEntry {
  word: string;
  line: PageLine | null;
  page_no: number | null;
  photo_url: string | null;
  known: KnownMeaning | null;
}

export function entryOf(
  draft: WordDraft,
  answer: WordLookup | null,
  chosenSense: number,
): WordEntry {
  const { text, trans } = lineOf(draft);
  const offered = pickedWord(draft);
  const senses = offered ? sensesOf(offered) : [];
  const known =
    offered && senses.length > 0
      ? { phonetic: offered.phonetic ?? null, senses, pick: 0, source: 'dict' }
      : answer && answer.senses.length > 0
        ? { ...answer, pick: chosenSense }
        : null;
  return {
    word: draft.word,
    line: text.trim() ? { text: text.trim(), trans } : null,
    page_no: wholeNumber(draft.page, MAX_PAGE),
    photo_url: draft.photo?.photo_url ?? null,
    known,
  };
}

export const isWord = (text: string): boolean => detectWordLang(text) !== null;
