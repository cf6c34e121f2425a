import { router, useLocalSearchParams } from 'expo-router';
import { useEffect, useState } from 'react';

import { useHandler } from '@/lib/use-handler';

const ASKED_VIEWS = ['unread', 'lists', 'away'] as const;
type AskedView = (typeof ASKED_VIEWS)[number];

/**
 * Opens the view that the page's address asks for, and removes it from the address. Returns how
 * often that has happened.
 */
export function useAskedView(show: (view: AskedView) => void): number {
  const { filter } = useLocalSearchParams<{ filter?: string }>();
  const asked = ASKED_VIEWS.find((view) => view === filter);
  const [times, setTimes] = useState(0);
  const openAsked = useHandler((view: AskedView) => {
    setTimes(times + 1);
    show(view);
    router.setParams({ filter: undefined });
  });
  useEffect(() => {
    if (asked) openAsked(asked);
  }, [asked, openAsked]);
  return times;
}
