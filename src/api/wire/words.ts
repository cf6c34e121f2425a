export interface WordSense {
  pos?: string | null;
  zh?: string | null;
  en?: string | null;
}

export interface WordLookup {
  word: string;
  lang: string | null;
  phonetic: string | null;
  senses: WordSense[];
  /** The sense that fits the sentence. */
  pick: number | null;
  source: 'dict' | 'ai' | (string & {});
}

/** A word that other families kept from the same book. */
export interface SharedWord {
  word: string;
  lang: string | null;
  phonetic: string | null;
  senses: WordSense[];
  meaning_zh: string | null;
  sentence: string | null;
  families: number;
  source: string | null;
}

export interface WordPhoto {
  photo_url: string;
  /** The line that holds the word. */
  sentence: string | null;
  sentence_trans: string | null;
  lines: { text: string; trans: string | null }[];
  others: { word: string; lang: string | null; sentence: string | null }[];
}
