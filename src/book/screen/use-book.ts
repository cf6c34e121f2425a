import { useIsFocused } from 'expo-router';
import { useEffect, useRef, useSyncExternalStore } from 'react';

import { subscribeCurrentChild } from '@/api/current-child';
import { onSynced } from '@/jobs/on-synced';
import { currentScopeEpoch } from '@/lib/scope';
import { useHandler } from '@/lib/use-handler';
import { useLatest } from '@/lib/use-latest';
import { useLoad } from '@/lib/use-load';
import { localDataRev, subscribeLocalData } from '@/store/db';
import { useBookId } from '@/sync/use-book-id';
import { useReloadOnReturn } from '@/ui/use-reload-on-return';

import { fetchBook } from '../page/fetch-book';
import { type BookFacts, loadBook } from '../page/load-book';
import { followRemoteFacts, refreshRemoteFacts, remoteFactsOf } from '../page/remote-facts';

/**
 * Reads what the phone knows of a book, and reads it again when the family's data change while the
 * page is in front.
 */
export function useBookFacts(opened: string) {
  const id = useBookId(opened);
  const isFocused = useIsFocused();
  /**
   * A book made offline gets another id with its first sync. Until the book is found under the new
   * id, the page goes on showing what was known.
   */
  const last = useRef<{ epoch: number; facts: BookFacts | null }>(null);
  const seen = useRef({ id, rev: localDataRev() });
  const facts = useLoad(async () => {
    const epoch = currentScopeEpoch();
    const known = last.current?.epoch === epoch ? last.current.facts : null;
    last.current = { epoch, facts: (await loadBook(id)) ?? known };
    return last.current.facts;
  }, opened);

  const { loading } = facts;
  const reload = useHandler(facts.reload);
  useEffect(() => {
    if (!isFocused || loading) return;
    const look = () => {
      const now = { id, rev: localDataRev() };
      if (now.id === seen.current.id && now.rev === seen.current.rev) return;
      seen.current = now;
      reload();
    };
    look();
    return subscribeLocalData(look);
  }, [isFocused, loading, id, reload]);
  // The user may choose another child on a page that lies over this one.
  useEffect(() => subscribeCurrentChild(reload), [reload]);
  return { id, facts };
}

/** Asks the service about the book whenever the page comes to the front, and after each sync. */
export function useBookService(id: string) {
  const isFocused = useLatest(useIsFocused());
  const fetched = useLoad(async () => {
    refreshRemoteFacts(id).catch(() => undefined);
    await fetchBook(id);
  }, id);
  const reload = useHandler(fetched.reload);
  useReloadOnReturn(reload);
  useEffect(() => {
    // `onSynced` calls back at once for the last sync, which brings nothing new here.
    let isNews = false;
    const leave = onSynced(() => {
      if (isNews && isFocused.current) reload();
    });
    isNews = true;
    return leave;
  }, [isFocused, reload]);

  const remoteNow = () => remoteFactsOf(id);
  const remote = useSyncExternalStore(followRemoteFacts, remoteNow, remoteNow);
  return { fetched, remote };
}
