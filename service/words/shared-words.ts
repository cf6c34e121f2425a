/*
 * Chooses the words that a family is offered for a book or a photographed page. For a book, the
 * words that other families have marked come first, then those from the catalogue's summary;
 * refused and unsuitable ones drop out, and lookUpWord explains the rest. Refusals are kept by
 * family, book and folded word, so whatever is compared with them has to go through fold, too.
 */
import { type SharedWord } from '@/api/wire/words';

import { EVERY_ENTRY } from '../books/offered';
import { type Book } from '../books/catalogue';
import { copiesOf, idsOf } from '../books/find-book';
import { idOf } from '../catalogue/books';
import { type Member } from '../core/callers';
import { type Service } from '../core/service';
import { splitChinese } from './chinese/dictionary';
import { lookUpWord } from './look-up-word';
import { isForEveryone } from './offered-words';
import { sentencesOf } from './page-text';

export const WORDS_SCHEMA = `
CREATE TABLE IF NOT EXISTS refused_words (
  family_id TEXT NOT NULL,
  book_id TEXT NOT NULL,
  word TEXT NOT NULL,
  /** Why the family has reported the word; NULL if it has only skipped it. */
  reason TEXT,
  PRIMARY KEY (family_id, book_id, word)
);
CREATE INDEX IF NOT EXISTS refused_words_book ON refused_words (book_id);
`;

/**
 * Once so many families have reported a word as missing from the book or as inappropriate, nobody
 * is offered it.
 */
const ENOUGH_REPORTS = 2;
const MOST_SHARED = 12;
const MOST_ON_PAGE = 6;

/**
 * "  Polar   Bear " becomes "polar bear". The lower(trim()) in the query for marked words leaves
 * inner blanks alone, so its results are folded again.
 */
const fold = (word: string) => word.trim().replace(/\s+/g, ' ').toLowerCase();

export function refuseWord(
  { db }: Service,
  who: Member,
  bookId: string,
  word: string,
  reason: string | null,
): void {
  // Skipping a word after reporting it keeps the reason, since COALESCE ignores the new NULL. A
  // later report replaces the earlier reason.
  db.run(
    `INSERT INTO refused_words (family_id, book_id, word, reason) VALUES (?, ?, ?, ?)
     ON CONFLICT DO UPDATE SET reason = COALESCE(excluded.reason, reason)`,
    who.familyId,
    bookId,
    fold(word),
    reason,
  );
}

function refusedFor({ db }: Service, who: Member, ids: string[]): Set<string> {
  // MAX(family_id = ?) is 1 if this family has refused the word, for whatever reason. Otherwise
  // two different families must have reported it: "missing" from one and "inappropriate" from
  // another are enough, but "wrong" from both is not. DISTINCT counts a family once, even if it
  // has reported the word under several ids.
  const rows = db.all<{ word: string }>(
    `SELECT word FROM refused_words WHERE book_id IN (SELECT value FROM json_each(?))
     GROUP BY word HAVING MAX(family_id = ?) OR COUNT(DISTINCT family_id)
       FILTER (WHERE reason IN ('missing', 'inappropriate')) >= ${ENOUGH_REPORTS}`,
    JSON.stringify(ids),
    who.familyId,
  );
  return new Set(rows.map(({ word }) => word));
}

/**
 * The words that other families have marked in a book. A family that has corrected the book has a
 * copy of its own, and what it marks there stays with the family.
 */
function markedElsewhere(service: Service, who: Member, ids: string[]) {
  // A mark that now belongs to a copy counts only if an undeleted version of the same row had the
  // same word under a shared id. So marks made before the copy still count, and those made in it
  // don't.
  return service.db.all<{ word: string; families: number }>(
    `WITH shared AS (SELECT value FROM json_each(?1))
     SELECT lower(trim(data ->> '$.word')) AS word, COUNT(DISTINCT family_id) AS families
     FROM rows r WHERE tab = 'family_vocab' AND deleted = 0 AND family_id <> ?3
       AND book_id IN (SELECT * FROM shared UNION ALL SELECT value FROM json_each(?2))
       AND (book_id IN shared OR EXISTS (
         SELECT 1 FROM row_versions v
         WHERE v.family_id = r.family_id AND v.tab = r.tab AND v.id = r.id AND v.deleted = 0
           AND v.data ->> 'book_id' IN shared AND v.data ->> 'word' = r.data ->> 'word'))
     GROUP BY 1 ORDER BY families DESC, word`,
    ...[JSON.stringify(ids), JSON.stringify(copiesOf(service, ids)), who.familyId],
  );
}

const EVERYDAY = 7;

/**
 * Words that a child may ask about: long ones in English, and those of three or more characters in
 * Chinese.
 */
function wordsWorthAsking(text: string): string[] {
  // A hyphenated word counts as one, hyphen included. Any capital rules a word out, which drops
  // names but also the first word of a sentence.
  const english = (text.match(/[A-Za-z]+(?:-[A-Za-z]+)?/g) ?? []).filter(
    (word) => word.length >= EVERYDAY && word === word.toLowerCase(),
  );
  const chinese = splitChinese(text).filter((word) => word.length > 2);
  return [...new Set([...english, ...chinese])];
}

/** Words from the catalogue's summary of an invented book, in the book's own language. */
function wordsOfBook(book: Book): { word: string; sentence: string }[] {
  const entry = EVERY_ENTRY.find((one) => idOf(one.key) === book.id);
  // The summary has Chinese at 0 and English at 1. As 0 is falsy, the next line has to compare
  // with null.
  const at = entry?.lang === 'en' ? 1 : entry?.lang === 'zh' ? 0 : null;
  const text = (at !== null && entry?.summary?.[at]) || '';
  return sentencesOf(text).flatMap((sentence) =>
    wordsWorthAsking(sentence).map((word) => ({ word, sentence })),
  );
}

export function sharedWords(service: Service, who: Member, book: Book): SharedWord[] {
  const ids = idsOf(service, who.familyId, book.id);
  const refused = refusedFor(service, who, ids);
  const offered = new Map<string, { families: number; sentence: string | null }>();
  for (const { word, families } of markedElsewhere(service, who, ids))
    offered.set(fold(word), { families, sentence: null });
  // A marked word keeps its number of families. Words of the summary are added behind the marked
  // ones and count as one family; the Map keeps this order for the loop below.
  for (const { word, sentence } of wordsOfBook(book))
    if (!offered.has(fold(word))) offered.set(fold(word), { families: 1, sentence });

  const shared: SharedWord[] = [];
  for (const [word, { families, sentence }] of offered) {
    // Counts the words accepted so far, so a skipped word takes no place, and no further words are
    // looked up once the list is full.
    if (shared.length === MOST_SHARED) break;
    if (refused.has(word) || !isForEveryone(word)) continue;
    const { lang, phonetic, senses, source } = lookUpWord(word, sentence);
    if (!senses[0]) continue;
    const meaning_zh = senses[0].zh ?? null;
    shared.push({ word, lang, phonetic, senses, meaning_zh, sentence, families, source });
  }
  return shared;
}

/** Other words of a page that a family may want to mark. */
export const wordsOnPage = (sentences: string[], but: string) =>
  sentences
    .flatMap((sentence) => wordsWorthAsking(sentence).map((word) => ({ word, sentence })))
    .filter(({ word }, at, all) => all.findIndex((one) => one.word === word) === at)
    .filter(({ word }) => fold(word) !== fold(but) && isForEveryone(word))
    .slice(0, MOST_ON_PAGE)
    .map(({ word, sentence }) => ({ word, lang: lookUpWord(word, null).lang, sentence }));
