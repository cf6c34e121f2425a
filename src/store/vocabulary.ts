/*
 * Keeps the marked words in `family_vocab`. Writes trim the text and turn senses into JSON; reads
 * skip deleted rows and pass through `toWord`, which turns the JSON back and drops values it
 * doesn't know. Duplicates stay in the table and are hidden only when a book's words are listed.
 * Functions that accept `tx` run their statements on it, so they can be part of a caller's
 * transaction.
 */
import { parseJson } from '@/lib/json';
import { plainForm } from '@/lib/search-tokens';

import { getDb, newId, type Sql } from './db';
import { patchRow, tombstone, trimmedOrNull } from './patch';
import { currentSigner } from './signer';

/**
 * Stored as JSON within the word's row. Reading checks only that the whole is a list, not these
 * fields, so a change here also has to suit rows written earlier.
 */
export interface WordSense {
  pos: string;
  zh: string;
  en: string;
}

/** A word that the family marked while reading. Its meaning is added once it is looked up. */
export interface VocabWord {
  id: string;
  book_id: string;
  word: string;
  ipa: string | null;
  meaning_zh: string | null;
  /** The sentence in which the word stood, by which the fitting sense is chosen. */
  sentence: string | null;
  sentence_trans: string | null;
  /** `ai` is a language model's own answer, and is labelled so. Null: not looked up yet. */
  meaning_source: 'dict' | 'ai' | null;
  lang: 'en' | 'zh' | null;
  /**
   * Null instead of an empty list, both when written and when read.
   */
  senses: WordSense[] | null;
  page_no: number | null;
  photo_url: string | null;
  user_id: string | null;
  user_name: string | null;
  created_at: string;
}

type VocabRow = Omit<VocabWord, 'lang' | 'senses'> & { lang: string | null; senses: string | null };

/**
 * Has to name every field of `VocabRow`: the type given to the queries isn't checked against the
 * SQL.
 */
const COLUMNS = `id, book_id, word, ipa, meaning_zh, sentence, sentence_trans, meaning_source, lang,
  senses, page_no, photo_url, user_id, user_name, created_at`;

function toWord(row: VocabRow): VocabWord {
  const senses = parseJson(row.senses);
  return {
    ...row,
    lang: row.lang === 'en' || row.lang === 'zh' ? row.lang : null,
    senses: Array.isArray(senses) && senses.length > 0 ? senses : null,
  };
}

/**
 * Doesn't look for an earlier mark of the same word; `listFamilyVocab` sorts that out. The signer
 * is stored with the row and can't be patched later.
 */
export async function addFamilyVocab(
  bookId: string,
  word: string,
  sentence: string | null,
  options: Partial<Pick<VocabWord, 'sentence_trans' | 'lang' | 'page_no' | 'photo_url'>> = {},
  tx?: Sql,
): Promise<string> {
  const db = tx ?? (await getDb());
  const id = newId();
  const signer = await currentSigner(tx);
  await db.run(
    `INSERT INTO family_vocab (id, book_id, word, sentence, sentence_trans, lang, page_no, photo_url,
       user_id, user_name, dirty)
     VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, 1)`,
    [
      id,
      bookId,
      word.trim(),
      trimmedOrNull(sentence),
      options.sentence_trans ?? null,
      options.lang ?? null,
      options.page_no ?? null,
      options.photo_url ?? null,
      signer.userId,
      signer.userName,
    ],
  );
  return id;
}

type VocabPatch = Partial<
  Omit<VocabWord, 'id' | 'book_id' | 'user_id' | 'user_name' | 'created_at'>
>;

/**
 * An absent field has to stay undefined, which leaves the column as it is, while null clears it.
 * So `{ senses: [] }` empties the senses and keeps the meaning.
 */
export async function updateFamilyVocab(id: string, patch: VocabPatch, tx?: Sql): Promise<void> {
  const { word, sentence, sentence_trans: translation, senses } = patch;
  await patchRow(tx ?? (await getDb()), 'family_vocab', id, {
    word: word?.trim(),
    sentence: sentence === undefined ? undefined : trimmedOrNull(sentence),
    sentence_trans: translation === undefined ? undefined : trimmedOrNull(translation),
    ipa: patch.ipa,
    meaning_zh: patch.meaning_zh,
    meaning_source: patch.meaning_source,
    lang: patch.lang,
    page_no: patch.page_no,
    photo_url: patch.photo_url,
    senses: senses === undefined ? undefined : senses?.length ? JSON.stringify(senses) : null,
  });
}

export async function deleteFamilyVocab(id: string): Promise<void> {
  await tombstone(await getDb(), 'family_vocab', id);
}

/** Each word once: two devices may have marked it while they were offline. */
export async function listFamilyVocab(
  bookId: string,
  extraIds: string[] = [],
): Promise<VocabWord[]> {
  const db = await getDb();
  // Newest first, with `rowid` deciding between equal times. The filter below keeps the first of
  // each word, so this order decides which copy is shown.
  const rows = await db.getAll<VocabRow>(
    `SELECT ${COLUMNS} FROM family_vocab
     WHERE deleted = 0 AND book_id IN (SELECT value FROM json_each(?))
     ORDER BY created_at DESC, rowid DESC`,
    [JSON.stringify([bookId, ...extraIds])],
  );
  // Starts with the empty key, so that words with nothing left after simplifying are dropped.
  const met = new Set(['']);
  return rows
    .filter(({ word }) => {
      const key = plainForm(word.trim());
      // `add` returns the set, which is truthy, so a new key passes and is remembered in one step.
      // With `extraIds`, a word marked in two of the books also appears once.
      return !met.has(key) && met.add(key);
    })
    .map(toWord);
}

/**
 * Finds a row by its id even if the list hides it behind a newer copy; null if it is missing or
 * deleted.
 */
export async function getFamilyVocab(id: string, tx?: Sql): Promise<VocabWord | null> {
  const db = tx ?? (await getDb());
  const row = await db.getFirst<VocabRow>(
    `SELECT ${COLUMNS} FROM family_vocab WHERE id = ? AND deleted = 0`,
    [id],
  );
  return row && toWord(row);
}

/**
 * Counts the list and not the rows, so that the number agrees with what is shown: `Moon` and
 * `moon` make 1.
 */
export const countFamilyVocab = async (bookId: string): Promise<number> =>
  (await listFamilyVocab(bookId)).length;
