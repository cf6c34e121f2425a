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

/** What runs or waits in the background is told by the capsule, as long as that is drawn. */
export function useCapsuleTasks(): void {
  // In another language all is said anew.
  const lang = useUiLang();
  useEffect(() => {
    const stops = FEEDS.map((feed) => feed());
    return () => stops.forEach((stop) => stop());
  }, [lang]);
}
