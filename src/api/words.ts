import { get, path, post } from './request';
import { uploadTimeoutMs } from './uploads';
import { type SharedWord, type WordLookup, type WordPhoto } from './wire/words';

export type * from './wire/words';

const MOST_KEPT = 200;
const BETWEEN = '\u001f';
/** Answers by language, word and sentence, the oldest first. */
const kept = new Map<string, WordLookup>();

const fold = (text: string) => text.replace(/\s+/g, ' ');

/** What a word means, and what it means in its sentence. */
export async function lookupWord(
  word: string,
  sentence?: string | null,
  ui = 'zh',
): Promise<WordLookup> {
  const key = [ui, fold(word).toLowerCase(), fold(sentence ?? '')].join(BETWEEN);
  const known = kept.get(key);
  if (known) return known;
  const found = await post<WordLookup>(
    '/vocab/lookup',
    { word, sentence: sentence || null, ui },
    30_000,
  );
  if (found?.senses?.length > 0) {
    kept.set(key, found);
    if (kept.size > MOST_KEPT) kept.delete(kept.keys().next().value!);
  }
  return found;
}

/** The words that other families have kept from the same book. */
export const fetchSharedVocab = (bookId: string) =>
  get<{ words?: SharedWord[] }>(path`/books/${bookId}/vocab/shared`, 30_000);

export const hideVocabWord = (bookId: string, word: string) =>
  post(path`/books/${bookId}/vocab/hide`, { word }, 20_000);

export async function reportVocabWord(
  bookId: string,
  word: string,
  reason: 'missing' | 'inappropriate' | 'wrong' | 'other',
  vocabId: string | null = null,
): Promise<void> {
  if (reason === 'wrong') {
    const part = BETWEEN + word.trim().toLowerCase() + BETWEEN;
    for (const key of [...kept.keys()]) if (key.includes(part)) kept.delete(key);
  }
  await post(path`/books/${bookId}/vocab/report`, { word, reason, vocab_id: vocabId }, 20_000);
}

/** Reads the sentence around a word from a photographed page. */
export const uploadVocabPagePhoto = (
  bookId: string,
  image: string,
  word?: string | null,
  ui = 'zh',
) =>
  post<WordPhoto>(
    path`/books/${bookId}/vocab/page-photo`,
    { image_base64: image, word: word || null, ui },
    uploadTimeoutMs([image], 30_000),
  );
