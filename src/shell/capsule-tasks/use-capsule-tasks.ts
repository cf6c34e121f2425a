import { useEffect } from 'react';

import { useUiLang } from '@/ui/use-strings';

import { feedBoxes, feedDrafts, feedWishes } from './questions';
import { type Feed } from './show-task';
import { feedAnalyses, feedImports, feedLookups, feedShelving, feedSync } from './work';

const FEEDS: Feed[] = [
  feedAnalyses,
  feedLookups,
  feedSync,
  feedWishes,
  feedImports,
  feedShelving,
  feedBoxes,
  feedDrafts,
];

/** Makes the capsule tell what runs in the background, and what waits for an answer. */
export function useCapsuleTasks(): void {
  // After a change of language, the capsule gets all tasks again, with texts in the new language.
  const lang = useUiLang();
  useEffect(() => {
    const stops = FEEDS.map((feed) => feed());
    return () => stops.forEach((stop) => stop());
  }, [lang]);
}
