import { useNavigationContainerRef } from 'expo-router';
import { useEffect, useState } from 'react';

import { useCelebrating } from '@/lib/celebrating';
import { useHandler } from '@/lib/use-handler';
import { isAppActive } from '@/platform/app-state';
import { subscribeLeaveAsk } from '@/shelf/asks/leave-ask';
import { noteStack, onInboxReturnRequest } from '@/ui/inbox-return';
import { overlayCount, useOverlayCount } from '@/ui/overlay';
import { readStack, setStackContainer } from '@/ui/stack';

import { focusedInboxHost, inboxOpenOn, noteInboxHostStack, openInboxOn } from './hosts';

/**
 * If the user left a book's page less than this long ago, the question whether the book belongs on
 * the shelf may still follow. So the inbox doesn't open at once.
 */
const AFTER_LEAVE_ASK_MS = 1000;
/** An inbox that had to wait opens once no sheet or celebration has been in front for this long. */
const AFTER_WAIT_MS = 520;

/** Opens the inbox on the page in front. */
export function openInboxHere(): void {
  const key = focusedInboxHost() ?? readStack()?.focused.key;
  if (key) openInboxOn(key);
}

/**
 * Opens the inbox on the page that the user comes back to after having followed a notification.
 * It doesn't open on pages whose names `isBarred` refuses. `suppressed` is true while such a page
 * is in front.
 */
export function useInboxReturn(suppressed: boolean, isBarred: (name: string) => boolean): void {
  const container = useNavigationContainerRef();
  const celebrating = useCelebrating();
  const overlays = useOverlayCount();
  const possible = !suppressed && overlays === 0 && !celebrating;
  const [waiting, setWaiting] = useState<string | null>(null);
  const lastAsk = useLastLeaveAsk();

  const land = useHandler(() => {
    const page = readStack()?.focused;
    if (!page || isBarred(page.name) || inboxOpenOn(page.key)) return;
    const isFree = overlayCount() === 0 && !celebrating && isAppActive();
    if (isFree && Date.now() - lastAsk() > AFTER_LEAVE_ASK_MS) openInboxOn(page.key);
    else setWaiting(page.key);
  });
  const follow = useHandler(() => {
    const stack = readStack();
    if (!stack) return;
    const { key } = stack.focused;
    noteInboxHostStack(new Set(stack.routes.map((route) => route.key)), key);
    setWaiting((before) => (before === key ? before : null));
    if (noteStack(stack)) land();
  });

  useEffect(() => {
    setStackContainer(container);
    const stops = [onInboxReturnRequest(land), container.addListener('state', follow)];
    return () => stops.forEach((stop) => stop());
  }, [container, land, follow]);

  if (waiting && suppressed) setWaiting(null);
  useEffect(() => {
    if (!waiting || !possible) return;
    const timer = setTimeout(() => {
      setWaiting(null);
      if (isAppActive() && overlayCount() === 0) openInboxOn(waiting);
    }, AFTER_WAIT_MS);
    return () => clearTimeout(timer);
  }, [waiting, possible]);
}

function useLastLeaveAsk(): () => number {
  const [last] = useState(() => ({ at: 0 }));
  useEffect(() => subscribeLeaveAsk(() => void (last.at = Date.now())), [last]);
  return () => last.at;
}
