import { useSegments } from 'expo-router';
import { useEffect, useRef, useState } from 'react';

import { scopeEpoch } from '@/lib/scope';
import { useSignal } from '@/lib/signal';
import { useOverlayCount } from '@/ui/overlay';
import { isCapturePage } from '@/ui/quiet-pages';

import { loadLeaveAsk, subscribeLeaveAsk } from './leave-ask';
import { ShelfAskFlow, type ShelfAskRequest } from './shelf-ask-flow';

const SETTLE_MS = 420;

/**
 * After the user has left a book's page, asks whether the book belongs on the shelf. The question
 * waits while a sheet is open, and on the pages for scanning and of the reading mode.
 */
export const ShelfAskHost = () => <HostOfFamily key={useSignal(scopeEpoch)} />;

function HostOfFamily() {
  const area: string = useSegments()[0] ?? '';
  const isFree = useOverlayCount() === 0 && !isCapturePage(area);
  const freeSince = useRef(0);
  const asked = useRef(0);
  const [left, setLeft] = useState<{ bookId: string; at: number } | null>(null);
  const [request, setRequest] = useState<ShelfAskRequest | null>(null);

  useEffect(() => subscribeLeaveAsk((bookId) => setLeft({ bookId, at: Date.now() })), []);
  useEffect(() => {
    if (isFree) freeSince.current = Date.now();
  }, [isFree]);
  useEffect(() => {
    if (!left || !isFree) return;
    let current = true;
    const settled = Math.max(left.at, freeSince.current) + SETTLE_MS;
    // If the clock has been set back, `settled` may lie far ahead.
    const rest = Math.min(SETTLE_MS, settled - Date.now());
    const pause = new Promise((resolve) => setTimeout(resolve, rest));
    const loading = loadLeaveAsk(left.bookId).catch(() => null);
    void Promise.all([loading, pause]).then(([ask]) => {
      if (!current) return;
      setLeft(null);
      if (!ask) return;
      asked.current += 1;
      const { title, author, cover_url } = ask.book;
      setRequest({
        n: asked.current,
        bookId: left.bookId,
        target: ask.target,
        set: ask.set,
        book: { title, author, cover_url },
      });
    });
    return () => {
      current = false;
    };
  }, [left, isFree]);

  return <ShelfAskFlow host request={request} onDone={() => setRequest(null)} />;
}
