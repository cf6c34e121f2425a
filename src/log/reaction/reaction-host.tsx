/*
 * Takes the prompts that subscribeReaction delivers, holds each back until the app is free, and
 * shows it in a ReactionSheet whose answer it stores. A prompt moves from waiting to shown in
 * HostOfFamily, and Ask then handles its answer. A change of scopeEpoch remounts the host, which
 * drops both prompts.
 */
import { useSegments } from 'expo-router';
import { useEffect, useState } from 'react';

import { useCelebrating } from '@/lib/celebrating';
import { failureSlot } from '@/lib/failure';
import { currentScopeEpoch, scopeEpoch } from '@/lib/scope';
import { useSignal } from '@/lib/signal';
import { saveReadingFeedback } from '@/store/reactions';
import { sync } from '@/sync';
import { useBookId } from '@/sync/use-book-id';
import { useGiveWay } from '@/ui/use-give-way';
import { useStrings, useUiLang } from '@/ui/use-strings';

import { type ReactionPrompt, skipReaction, subscribeReaction } from './ask';
import { ReactionSheet } from './reaction-sheet';

/** The question waits while the scanner or the reading mode is open. */
const BUSY_PAGES = new Set(['scan', 'coread']);
const SETTLE_MS = 500;

/** Asks how the child liked the book that was just read, once the app is free. */
export const ReactionHost = () => <HostOfFamily key={useSignal(scopeEpoch)} />;

function HostOfFamily() {
  // A newer prompt replaces one that still waits. While a question is shown, the next one stays
  // here until it has ended.
  const [waiting, setWaiting] = useState<ReactionPrompt | null>(null);
  const [shown, setShown] = useState<ReactionPrompt | null>(null);
  const isFree = useIsFree();
  const celebrating = useCelebrating();
  useEffect(() => subscribeReaction(setWaiting), []);
  // This runs during rendering; clearing waiting makes the condition false, so it doesn't loop.
  if (waiting && !shown && isFree && !celebrating) {
    setShown(waiting);
    setWaiting(null);
  }
  useGiveWay(!!shown, () => setShown(null));
  return shown && <Ask key={shown.logId} prompt={shown} onEnd={() => setShown(null)} />;
}

function useIsFree(): boolean {
  const segments: string[] = useSegments();
  const path = segments.join('/');
  const isBusy = BUSY_PAGES.has(segments[0] ?? '');
  // Set at once on a busy page, but released only after SETTLE_MS without a change of route.
  // Leaving 'scan' and moving on 300 ms later frees the app after 800 ms.
  const [held, setHeld] = useState(isBusy);
  if (isBusy && !held) setHeld(true);
  useEffect(() => {
    if (isBusy || !held) return;
    const timer = setTimeout(() => setHeld(false), SETTLE_MS);
    return () => clearTimeout(timer);
  }, [isBusy, held, path]);
  return !held;
}

function Ask({ prompt, onEnd }: { prompt: ReactionPrompt; onEnd: () => void }) {
  const { reaction: t } = useStrings();
  const lang = useUiLang();
  const bookId = useBookId(prompt.bookId);
  const { logId, childId, durationMin } = prompt;

  /** Closes the sheet and stores the answer in the background. Only a failure is shown. */
  const end = (write: () => Promise<unknown>) => {
    // Remembered before the write, so that a failure arriving after a change of scope isn't shown
    // there.
    const epoch = currentScopeEpoch();
    onEnd();
    write().catch((error) => {
      if (epoch === currentScopeEpoch()) failureSlot.call(error);
    });
  };
  return (
    <ReactionSheet
      visible
      uiLang={lang}
      title={t.loggedTitle(prompt.readCount)}
      subtitle={[prompt.bookTitle, durationMin ? `${durationMin} min` : null]
        .filter(Boolean)
        .join(' · ')}
      childName={prompt.childName}
      onSubmit={(feedback) =>
        end(async () => {
          await saveReadingFeedback(logId, feedback);
          // An answer without a feeling also counts as skipped. If saving fails, neither this nor
          // the sync runs.
          if (!feedback.reaction) await skipReaction(bookId, childId);
          void sync();
        })
      }
      onSkip={() => end(() => skipReaction(bookId, childId))}
    />
  );
}
