import { useState } from 'react';

import { isRecent } from '@/lib/is-recent';

import { type CodeClass, isBookishCode, SAME_CODE_MS } from './codes';

/** If an ISBN is read this soon after another code, both belong to one book: nobody is that fast. */
const TOGETHER_MS = 500;
/** The ISBN often comes into view a moment after the sticker beside it. */
const STEADY_MS = 1200;

interface OtherCode {
  since: number;
  at: number;
  /** It was seen beside an ISBN, and has not left the view since. */
  isBeside: boolean;
}

/**
 * Many books carry more codes than their ISBN, such as a shop's sticker. This returns a function
 * that tells whether to pass over a code: beside an ISBN, or as long as an ISBN may still come.
 */
export function codesBesideIsbn() {
  let isbn = '';
  const others = new Map<string, OtherCode>();
  return (code: string, kind: CodeClass): boolean => {
    const now = Date.now();
    if (kind === 'book' && isBookishCode(code)) {
      // A code that merely comes after an ISBN may be the next book's on a pile. If the ISBN is read
      // once more, the code lies beside it.
      const isAgain = code === isbn;
      isbn = code;
      for (const other of others.values()) {
        other.isBeside ||= isAgain || isRecent(other.at, TOGETHER_MS, now);
      }
      return false;
    }
    const before = others.get(code);
    const stays = before && isRecent(before.at, SAME_CODE_MS, now);
    const since = stays ? before.since : now;
    const isBeside = !!stays && before.isBeside;
    others.set(code, { since, at: now, isBeside });
    return isBeside || (kind === 'book' && now - since < STEADY_MS);
  };
}

export const useCodesBesideIsbn = () => useState(codesBesideIsbn)[0];
