import { useEffect, useState } from 'react';

import { lookupWord, type WordLookup } from '@/api/words';

import { wordKey } from '../../words/senses';

/** A word is looked up once nothing was typed for this long. */
const PAUSE_MS = 700;

interface Asked {
  of: string;
  answer: WordLookup | null;
}

/** Looks up a word while it is being typed. Does nothing without a word. */
export function useWordLookup(word: string | null, sentence: string, uiLang: string) {
  const of = JSON.stringify([word?.trim() ?? null, sentence.trim(), uiLang]);
  const [asked, setAsked] = useState<Asked | null>(null);
  useEffect(() => {
    const [wanted, line, lang] = JSON.parse(of) as [string | null, string, string];
    if (!wanted) return;
    let newest = true;
    const settle = (answer: WordLookup | null) => newest && setAsked({ of, answer });
    const timer = setTimeout(() => {
      lookupWord(wanted, line || null, lang).then(settle, () => settle(null));
    }, PAUSE_MS);
    return () => {
      newest = false;
      clearTimeout(timer);
    };
  }, [of]);
  const answer = asked?.answer ?? null;
  const fits = !!word && !!answer && wordKey(answer.word) === wordKey(word);
  return {
    /** The last answer for this word stays while its line changes. */
    answer: fits && answer.senses.length > 0 ? answer : null,
    looking: !!word && asked?.of !== of,
  };
}
