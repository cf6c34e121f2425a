import { type AbilityKey } from '@/constants/abilities';
import { type ContentHow, type ContentScope, type ContentTag } from '@/constants/content-notes';
import { type GenreKey } from '@/constants/genres';
import { type TextLanguage } from '@/constants/text-languages';
import { type ContentNote } from '@/lib/insight';

/** A text in Chinese and in English. */
export type Said = [zh: string, en: string];

/** What a book is like. The language model's answers about real books get this form, too. */
export type Evaluation = {
  lang?: TextLanguage;
  /** Ages for listening and for reading alone. */
  listen?: [number, number];
  alone?: [number, number];
  genres?: GenreKey[];
  summary?: Said;
  themes?: Said[];
  /** Score from 1 to 3, and what in the book it rests on. */
  abilities?: Partial<Record<AbilityKey, [score: 1 | 2 | 3, zh: string, en: string]>>;
  notes?: Note[];
  acclaim?: Said[];
  readers?: Said;
  /** Score out of ten from Chinese readers, out of five from English ones, with how many voted. */
  rated?: { zh?: [number, number]; en?: [number, number] };
  levels?: { lexile?: string; atos?: number; grl?: string; interest?: string };
  /** What a parent can say to the child, and on which page. */
  prompts?: { page: number; parts: { zh: string; en: string; quote?: true }[] }[];
  /** The content hasn't been checked yet for things that parents may want to know. */
  unchecked?: true;
};

/** One invented book, as it is written down in this folder. */
export type Entry = Evaluation & {
  /** The name of the cover's file. The book's id is made from it, too. */
  key: string;
  /** The seven digits before the last one of its ISBN. No real book has such an ISBN. */
  no: number;
  title: string;
  author: string;
  publisher: string;
  translator?: string;
  lang: 'zh' | 'en' | 'fr' | 'bilingual' | 'wordless';
  pages: number;
  price: string;
  published: string;
  /** Levels printed on the book itself. */
  printedLevels?: { system: string; value: string }[];
  series?: [name: string, place: number];
  /** The boxed set that it came in. */
  set?: [key: string, volume: number];
  kind?: 'set';
  /** Books that a box holds and that are sold by themselves too. */
  members?: string[];
  /** Books with the same word here are editions of one work. */
  work?: string;
  audience?: 'adult';
  /** Waits for a first family to ask for its evaluation. */
  unread?: true;
};

export type Note = {
  tag: ContentTag;
  how: ContentHow | null;
  scope: ContentScope | null;
  where?: Said;
  evidence: Said;
  source?: ContentNote['source'];
};
