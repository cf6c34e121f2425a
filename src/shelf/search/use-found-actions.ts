/*
 * Carries out opening and wishing for found books. Both first store the book on this phone and
 * remember its local id under the card's key, then go on to the page or the wish list. Busy and
 * wished marks use the same keys, so the cards can look up their own state.
 */
import { openRoute } from '@/ui/open-route';
import { useRef, useState } from 'react';

import { errorText } from '@/api/errors';
import { notify } from '@/capsule';
import { watchAnalysis } from '@/jobs/analysis-watch';
import { ScopeLeft } from '@/lib/scope';
import { useLive } from '@/lib/use-live';
import { type Child } from '@/store/children';
import { bookIdNow } from '@/sync';
import { useToast } from '@/ui/toast';
import { useStrings } from '@/ui/use-strings';

import { type FoundCard } from './found-cards';
import { takeIn, wishFor } from './take-in';

const NONE: ReadonlySet<string> = new Set();

/**
 * Builds a new set, as does `removed`, because React notices a change of state by identity. It
 * also keeps the shared `NONE` empty.
 */
const added = (keys: ReadonlySet<string>, key: string) => new Set([...keys, key]);
const removed = (keys: ReadonlySet<string>, key: string) =>
  new Set([...keys].filter((other) => other !== key));

/** What a tap on a found book does. Several may be under way at once. */
export function useFoundActions(child: Child | null) {
  const t = useStrings();
  const toast = useToast();
  const begin = useLive();
  const [busy, setBusy] = useState(NONE);
  const [wished, setWished] = useState(NONE);
  // Local ids by card key. A card's own `bookId` stays null even after its book has been added to
  // the catalogue.
  const [takenIds, setTakenIds] = useState<ReadonlyMap<string, string>>(new Map());
  // A ref, so that an action still waiting sees the latest tap and not the value from its own
  // render.
  const opening = useRef<string | null>(null);

  const take = async (card: FoundCard) => {
    const taken = await takeIn(card);
    // Noted before the next step, so the id is known even if the wish then fails. The updater form
    // keeps the ids of books taken in at the same time.
    setTakenIds((ids) => new Map([...ids, [card.key, taken.localId]]));
    return taken;
  };

  // Opening and wishing share the card's key, so one blocks the other while the card is shown as
  // busy. Other cards go on independently. Errors end in the catch, so the busy mark is removed
  // after a failure too.
  const run = async (key: string, act: (live: () => boolean) => Promise<void>) => {
    if (busy.has(key)) return;
    const live = begin();
    setBusy((keys) => added(keys, key));
    try {
      await act(live);
    } catch (error) {
      if (!(error instanceof ScopeLeft)) toast.show(errorText(error), 'error');
    }
    setBusy((keys) => removed(keys, key));
  };

  return {
    busy,
    wished,
    /**
     * The present id of a found book. Null if the catalogue lacks the book, and nobody has opened or
     * wished for it here yet.
     */
    idOf: ({ key, bookId }: FoundCard) => bookIdNow(takenIds.get(key) ?? bookId),
    open(card: FoundCard) {
      opening.current = card.key;
      void run(card.key, async (live) => {
        const { localId, title, isEvaluated } = await take(card);
        // Not awaited, and its errors are dropped, so the page opens without waiting for the
        // evaluation.
        if (!isEvaluated) void watchAnalysis(localId, title).catch(() => {});
        // If several books have been tapped, only the last one opens.
        if (live() && opening.current === card.key) {
          openRoute(`/book/${localId}`);
        }
      });
    },
    wish(card: FoundCard) {
      void run(card.key, async () => {
        const { localId, title, isEvaluated } = await take(card);
        const asked = await wishFor(localId, child?.id ?? null);
        // Set only after the wish has gone through. After an error the button can be tapped again.
        setWished((keys) => added(keys, card.key));
        const { wishToast, wishToastAnalyze } = t.webSearch;
        const told = isEvaluated ? wishToast(title) : wishToastAnalyze(title);
        notify(asked ? t.wishReview.sentToast : told, { tone: 'success', route: '/wishlist' });
      });
    },
  };
}

export type FoundActions = ReturnType<typeof useFoundActions>;
