import { useNavigation } from 'expo-router';
import { type RefObject, useRef } from 'react';

import { failureSlot } from '@/lib/failure';
import { currentScopeEpoch, ScopeLeft } from '@/lib/scope';
import { unfinished } from '@/lib/unfinished';
import { useHandler } from '@/lib/use-handler';
import { useLive } from '@/lib/use-live';
import { overlayBusy } from '@/ui/overlay';

import { type BookAction, type BookPage, type LivePage } from '../page/book-page';
import { shelveVolume } from '../shelve/shelve-actions';

const LOOK_AGAIN_MS = 150;

/**
 * Runs the page's actions. Different ones may run side by side, but a second tap on one that is
 * still running does nothing.
 */
export function useRunner(
  page: RefObject<Omit<LivePage, 'isOpen' | 'isFree'> | null>,
): BookPage['run'] {
  const navigation = useNavigation();
  const begin = useLive();
  const running = useRef(new Set<unknown>());
  return useHandler(async <A extends unknown[]>(action: BookAction<A>, ...args: A) => {
    // Each volume counts as an action of its own, so that quick taps on several shelve them all.
    const isVolume = (action as unknown) === shelveVolume;
    const about = isVolume ? (args[0] as { id: string }).id : action;
    if (!page.current || running.current.has(about)) return;
    running.current.add(about);
    const epoch = currentScopeEpoch();
    const live = begin();
    const { sheets } = page.current;
    const isOpen = () => live() && navigation.isFocused();
    const isFree = async () => {
      while (isOpen() && (sheets.opened.get() || overlayBusy())) {
        await new Promise((resolve) => setTimeout(resolve, LOOK_AGAIN_MS));
      }
      return isOpen();
    };
    try {
      await unfinished(Promise.resolve(action({ ...page.current, isOpen, isFree }, ...args)));
    } catch (error) {
      if (epoch === currentScopeEpoch() && !(error instanceof ScopeLeft)) failureSlot.call(error);
    } finally {
      running.current.delete(about);
    }
  }) as BookPage['run'];
}
