import { useSegments } from 'expo-router';
import { useEffect, useState } from 'react';

import {
  type CapsuleState,
  forgetCapsuleLook,
  onInboxRequest,
  resolve,
  setCapsuleHostHidden,
  setCapsuleSeg,
  setGuideArrowBlocked,
  takeCapsuleHandoffLift,
  useCapsule,
} from '@/capsule';

import { useOverlayCount } from '../overlay';
import { isCapsuleFree } from '../quiet-pages';
import { useKeyboardHeight } from '../use-keyboard-height';
import { useDeferred, useFrozen } from './hooks';
import { HostedCapsule } from './hosted-capsule';
import { endFading, nextHosting, NOT_HOSTED, startFading } from './hosting';
import { SETTLE_MS } from './motion';
import { useCapsuleTabLift } from './placement';
import { type Ways } from './taps';

/** A capsule that leaves deletes its text first, but never for longer than this. */
const LONGEST_LEAVING_MS = 700;

/** The one capsule at the bottom of every ordinary screen; mounted once, over the pages. */
export function StatusCapsule({ inboxOpen, ...ways }: Ways & { inboxOpen: boolean }) {
  const area: string = useSegments()[0] ?? '';
  const isFree = isCapsuleFree(area);
  const wasFree = useDeferred(isFree, SETTLE_MS);
  const overlays = useOverlayCount();
  const wanted = !isFree && !wasFree && overlays === 0;

  const [before, setHosting] = useState(NOT_HOSTED);
  const hosting = nextHosting(before, { wanted, overlays });
  if (hosting !== before) setHosting(hosting);
  const { phase, turn, covered } = hosting;
  const stays = phase === 'shown';

  const live = useCapsule();
  const state = useFrozen(live, !stays);
  const tabLift = useCapsuleTabLift();
  const { mode, action } = resolve(state);
  const ownLift = (mode === 'action' && action?.lift) || 0;
  const lift = useFrozen(area === '(tabs)' && !inboxOpen ? tabLift : ownLift, !stays);

  const { openInbox } = ways;
  useEffect(() => onInboxRequest(openInbox), [openInbox]);
  useEffect(() => setCapsuleHostHidden(isFree), [isFree]);
  useEffect(() => {
    // Forgets the height that this capsule left behind when a sheet covered it. If there is one
    // again when this capsule comes back, it is from the sheet's own capsule, whose look this one
    // then takes over.
    if (phase === 'gone' && covered) takeCapsuleHandoffLift();
    if (phase !== 'leaving') return;
    setCapsuleSeg(null);
    const timer = setTimeout(() => setHosting(startFading), LONGEST_LEAVING_MS);
    return () => clearTimeout(timer);
  }, [phase, covered]);
  useGuideArrow(live, overlays);

  if (phase === 'gone') return null;
  return (
    <HostedCapsule
      key={turn}
      state={state}
      lift={lift}
      leaving={!stays}
      fading={phase === 'fading'}
      returns={covered}
      onEmpty={() => setHosting(startFading)}
      onHidden={() => {
        setHosting(endFading);
        forgetCapsuleLook();
      }}
      {...ways}
    />
  );
}

function useGuideArrow(state: CapsuleState, overlays: number) {
  const { mode, notice, action } = resolve(state);
  const keyboard = useKeyboardHeight();
  const blocked = overlays > 0 || !!notice || !!action?.busy || mode === 'confirm' || keyboard > 0;
  useEffect(() => setGuideArrowBlocked(blocked), [blocked]);
}
