import { useEffect, useState } from 'react';

import { cachedRelatedBookIds, fetchRelatedBookIds } from '@/api/related-books';

/** After this time, the picker shows other books instead of making the user wait. */
const PATIENCE_MS = 2500;

export interface RelatedIds {
  /** Null until they are known. */
  ids: string[] | null;
  /** They take so long that other books are shown meanwhile. */
  late: boolean;
}

/** The books that the service finds for a text. Only asks the service while `wanted` is true. */
export function useRelatedIds(text: string, wanted: boolean): RelatedIds {
  const [known, setKnown] = useState<{ text: string; ids: string[] } | null>(null);
  const [lateText, setLateText] = useState<string | null>(null);
  const isKnown = known?.text === text;
  useEffect(() => {
    if (!wanted || isKnown) return;
    let current = true;
    const timer = setTimeout(() => setLateText(text), PATIENCE_MS);
    const find = async () => (await cachedRelatedBookIds(text)) ?? fetchRelatedBookIds(text);
    void find().then((ids) => {
      if (!current) return;
      setLateText(null);
      setKnown({ text, ids });
    });
    return () => {
      current = false;
      clearTimeout(timer);
    };
  }, [text, wanted, isKnown]);
  return { ids: isKnown ? known.ids : null, late: lateText === text };
}
