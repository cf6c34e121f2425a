/*
 * Wraps the actions of a page: each gets a copy of the page as it is at the tap, with an `isOpen`
 * made for this run, and what it throws goes to `failureSlot`.
 */
import { type RefObject, useRef } from 'react';

import { failureSlot } from '@/lib/failure';
import { currentScopeEpoch, ScopeLeft } from '@/lib/scope';
import { useHandler } from '@/lib/use-handler';
import { useLive } from '@/lib/use-live';

import { type BookAction, type BookPage, type LivePage } from './book-page';

/** Actions go on side by side, but a second tap on what already runs is for nothing. */
export function useRunner(page: RefObject<Omit<LivePage, 'isOpen'> | null>): BookPage['run'] {
  const begin = useLive();
  const running = useRef(new Set<unknown>());
  return useHandler(async <A extends unknown[]>(action: BookAction<A>, ...args: A) => {
    // The function itself is the key, so the same action with other arguments is dropped too while
    // it runs.
    if (!page.current || running.current.has(action)) return;
    running.current.add(action);
    const epoch = currentScopeEpoch();
    try {
      await action({ ...page.current, isOpen: begin() }, ...args);
    } catch (error) {
      // An error that arrives after the scope has changed is dropped, as is `ScopeLeft` itself.
      if (epoch === currentScopeEpoch() && !(error instanceof ScopeLeft)) failureSlot.call(error);
    } finally {
      running.current.delete(action);
    }
  }) as BookPage['run'];
}
