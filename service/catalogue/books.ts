/*
 * The lists of invented books are joined into one catalogue here, and ids, ISBNs and evaluations
 * are derived from its entries. Nothing is stored or drawn at random, so the same entry gives the
 * same results on each run. Texts are kept as pairs, Chinese first and English second, and
 * `insightOf` splits them into the main evaluation and its translation.
 */
import { createHash } from 'node:crypto';

import { type BookInsight } from '@/lib/insight';
import { INVENTED, lastDigitOf } from '@/lib/isbn';

import { boxedSets } from './boxed-sets';
import { chineseBooks } from './chinese-books';
import { donkeyAdun } from './donkey-adun';
import { englishBooks } from './english-books';
import { type Entry, type Evaluation } from './entry';
import { giftBoxes } from './gift-boxes';
import { longerSeries } from './longer-series';

export const ENTRIES: Entry[] = [
  ...donkeyAdun,
  ...boxedSets,
  ...longerSeries,
  ...chineseBooks,
  ...englishBooks,
  ...giftBoxes,
];

/** The same id on every machine, so that tests and links can name a book. */
export function idOf(key: string): string {
  // The hash is cut into the 8-4-4-4-12 form of a UUID. Its digits at 12 and 16 are skipped for
  // the fixed `4` and `8` that mark version and variant. A changed key gives the book a new id.
  const hex = createHash('sha256').update(`book:${key}`).digest('hex');
  return `${hex.slice(0, 8)}-${hex.slice(8, 12)}-4${hex.slice(13, 16)}-8${hex.slice(17, 20)}-${hex.slice(20, 32)}`;
}

export function isbnOf({ no }: Entry): string {
  // A `no` of 42 becomes `0000042` behind the prefix, and the check digit is then worked out over
  // both. Two entries with the same `no` would share an ISBN.
  const digits = `${INVENTED}${String(no).padStart(7, '0')}`;
  return `${digits}${lastDigitOf(digits)}`;
}

const list = (texts: [string, string][] | undefined, at: 0 | 1) =>
  (texts ?? []).map((text) => text[at]);

/** What is unknown about a book is left out. */
export type Insight = Partial<BookInsight> & {
  /** The title under which a real book was evaluated; invented books have none here. */
  about?: string;
  /** Whether the evaluation was made for another edition. */
  copied?: boolean;
};

/** The evaluation as the app reads it: Chinese, with the English texts beside it. */
export function insightOf(entry: Evaluation): Insight | null {
  // Abilities and notes are mapped in the same order for both languages, because the English texts
  // are matched to them by position. Notes of an unchecked entry are null, while a checked one
  // without notes has an empty list.
  const { summary, listen, alone, rated, notes } = entry;
  if (!summary) return null;
  const abilities = entry.abilities && Object.entries(entry.abilities);
  // `[3, 6]` becomes a `min` of 3 and a `max` of 6; an age range that is not given becomes null.
  const ages = (range?: [number, number]) => (range ? { min: range[0], max: range[1] } : null);
  return {
    summary: summary[0],
    listen_age: ages(listen),
    independent_read_age: ages(alone),
    acclaim: entry.acclaim?.length ?? 0,
    acclaim_evidence: list(entry.acclaim, 0),
    ratings: {
      douban: rated?.zh ? { score: rated.zh[0], count: rated.zh[1] } : null,
      goodreads: rated?.en ? { score: rated.en[0], count: rated.en[1] } : null,
    },
    themes: list(entry.themes, 0),
    language_of_text: entry.lang,
    abilities: abilities?.map(([key, [score, evidence]]) => ({ key, score, evidence })),
    leveling: entry.levels && levelling(entry.levels),
    evidence_level: rated ? 'sourced' : 'thin',
    page_prompts: (entry.prompts ?? []).map(({ page, parts }) => ({ no: page, parts })),
    genres: entry.genres ?? [],
    content_notes: entry.unchecked
      ? null
      : (notes ?? []).map(({ where, evidence, ...note }) => ({
          ...note,
          where: where?.[0] ?? null,
          evidence: evidence[0],
          source: note.source ?? 'review',
        })),
    review_digest: entry.readers?.[0] ?? '',
    translations: {
      en: {
        summary: summary[1],
        themes: list(entry.themes, 1),
        acclaim_evidence: list(entry.acclaim, 1),
        review_digest: entry.readers?.[1] ?? '',
        abilities: abilities?.map(([, [, , evidence]]) => ({ evidence })),
        content_notes: (notes ?? []).map((note) => ({
          where: note.where?.[1],
          evidence: note.evidence[1],
        })),
      },
    },
  };
}

/**
 * `interest` is taken out before the rest is spread, so it appears only under its longer name.
 */
const levelling = ({ interest, ...levels }: NonNullable<Entry['levels']>) => ({
  ...levels,
  ar_interest_level: interest,
  provenance: 'Thistledown Press, Copper Kettle Books',
});
