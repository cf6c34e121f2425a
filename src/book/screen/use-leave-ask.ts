import { useNavigation, useRoute } from 'expo-router';
import { useEffect } from 'react';

import { useHandler } from '@/lib/use-handler';
import { useLoad } from '@/lib/use-load';
import {
  requestLeaveAsk,
  shelfAskDue,
  shelfAskTarget,
  shelfDeclined,
} from '@/shelf/asks/leave-ask';
import { loadSetAsk } from '@/shelf/asks/set-ask';

import { readStack } from '@/ui/stack';

import { type BookPage } from '../page/book-page';

async function isDue({ id, book, access }: BookPage): Promise<boolean> {
  const target = await shelfAskTarget(book);
  if (shelfDeclined(id, target) || !(await shelfAskDue(target, id, [], true))) return false;
  // Loads the question about the book's set ahead, so that it is ready when the user leaves.
  if (!access.isChild) void loadSetAsk(book);
  return true;
}

/**
 * When the user goes back from a scanned book that isn't on the shelf, asks if it belongs there.
 */
export function useLeaveAsk(page: BookPage): () => void {
  const { id, params, canShelve, wished, wishRow, logs } = page;
  const mayAsk = params.askLeave === '1' && canShelve && !wished && !wishRow?.review_status;
  const due = useLoad(
    () => (mayAsk ? isDue(page) : Promise.resolve(false)),
    [id, mayAsk, logs.length].join(),
  );
  const askIfDue = useHandler(() => {
    // If it isn't known yet whether the question is due, `ShelfAskHost` checks that before it asks.
    if (mayAsk && due.data !== false) requestLeaveAsk(id);
  });
  const navigation = useNavigation();
  const { key } = useRoute();
  useEffect(() => {
    const keys = (readStack()?.routes ?? []).map((page) => page.key);
    // Not just the page right below this one: that may be the camera's, which soon leaves the
    // stack.
    const below = keys.slice(0, keys.indexOf(key));
    let isTold = false;
    const leave = navigation.addListener('beforeRemove', ({ data: { action } }) => {
      isTold = true;
      if (action.type === 'GO_BACK' || action.type === 'POP') askIfDue();
    });
    return () => {
      leave();
      // The browser's own back button removes the page without a `beforeRemove` event.
      if (!isTold && below.includes(readStack()?.focused.key ?? '')) askIfDue();
    };
  }, [navigation, key, askIfDue]);
  return askIfDue;
}
