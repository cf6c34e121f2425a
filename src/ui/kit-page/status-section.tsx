/*
 * Drives the app's shared capsule from a list of steps that set page actions, tasks and notices.
 * The steps hold no state of their own; they call the capsule's functions, and the result shows in
 * the capsule, not in this section. The one exception is the sheet step, which sets a signal that
 * a separate component over the page listens to.
 */
import { useState } from 'react';

import {
  clearPageAction,
  type NoticeOptions,
  notify,
  type PageAction,
  removeTask,
  setPageAction,
  upsertTask,
} from '@/capsule';
import { signal, useSignal } from '@/lib/signal';

import { CapsuleButton, CapsuleSplit, FloatingCapsule } from '../capsule';
import { useOverlayLock } from '../overlay';
import { type Samples, useSamples } from './samples';
import { Steps } from './steps';

/**
 * Used for setting and for clearing, so 'no action' removes whichever action was set last.
 */
const key = 'kit';
const none = () => undefined;
/**
 * Kept at module level because the step that sets it and StatusOver are mounted in different
 * places and share no state through props.
 */
const sheetOpen = signal(false);
/**
 * Returns a handler, so it can be put in the table without running. change is spread last: 'light
 * action' replaces tone, label and icon but keeps the key and the empty onPress.
 */
const action = (t: Samples, change: Partial<PageAction>) => () =>
  setPageAction({ key, label: t.scan, icon: 'scan', onPress: none, ...change });
const say = (text: string, options?: NoticeOptions) => () => notify(text, options);

/**
 * 'work starts' and 'long work' use the same id, so the second updates the first task instead of
 * adding one, and 'work ends' removes either. The question has its own id and can stand beside the
 * work.
 */
const stepsOf = (t: Samples): Record<string, () => void> => ({
  'no action': () => clearPageAction(key),
  action: action(t, {}),
  'busy action': action(t, { busy: true, busyLabel: t.busy }),
  'action with segment': action(t, { dismiss: { label: t.edit, icon: 'edit', onPress: none } }),
  'light action': action(t, { tone: 'light', label: t.save, icon: 'save' }),
  'dim action': action(t, { dim: true }),
  'work starts': () => upsertTask({ id: 'sync', kind: 'busy', title: t.syncing, detail: '' }),
  'long work': () => upsertTask({ id: 'sync', kind: 'busy', title: t.checking, detail: '' }),
  'work ends': () => removeTask('sync'),
  question: () =>
    upsertTask({ id: 'ask', kind: 'confirm', title: t.waiting, detail: '', actionLabel: t.look }),
  'question ends': () => removeTask('ask'),
  notice: say(t.saved, { tone: 'success' }),
  'long notice': say(t.backOnShelf, {
    route: '/book/1',
    unread: true,
  }),
  '3 notices': () => t.inARow.forEach((text) => notify(text, { tone: 'error' })),
  'open sheet': () => sheetOpen.set(true),
});

/** Buttons that make the capsule show actions, work, questions and notices. */
export function StatusSection() {
  return <Steps of={stepsOf(useSamples())} />;
}

/**
 * Closing unmounts SheetCapsule, which ends its use of the overlay lock and drops its ready flag,
 * so each opening starts afresh.
 */
export function StatusOver() {
  const open = useSignal(sheetOpen);
  return open && <SheetCapsule close={() => sheetOpen.set(false)} />;
}

/** What a sheet draws in the capsule's place. */
function SheetCapsule({ close }: { close: () => void }) {
  useOverlayLock(true);
  const t = useSamples();
  // Goes true once the save button reports that it has settled, and is not set back while mounted;
  // the split gets it as the sign that it may go on.
  const [ready, setReady] = useState(false);
  return (
    <FloatingCapsule>
      <CapsuleSplit ready={ready} dismiss={{ label: t.cancel, onPress: close }}>
        <CapsuleButton
          icon="save"
          label={t.saveChanges}
          onPress={close}
          onSettled={() => setReady(true)}
        />
      </CapsuleSplit>
    </FloatingCapsule>
  );
}
