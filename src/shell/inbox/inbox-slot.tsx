import { useIsFocused } from 'expo-router';
import { type ReactNode, useEffect, useLayoutEffect, useState } from 'react';

import { getCapsuleLabel, setCapsuleStandIn } from '@/capsule';
import { useLatest } from '@/lib/use-latest';
import { HAS_BACK_SWIPE } from '@/platform/stack-events';
import { Coverable } from '@/ui/sheet/coverable';
import { useStrings } from '@/ui/use-strings';

import { closeInboxOn, expectInboxCover, markInboxHostFocused, useInboxOpenOn } from './hosts';
import { InboxSheet } from './inbox-sheet';

/** If the inbox is open this soon after the user came back to its page, it was open all along. */
const CAME_BACK_MS = 250;
const HAND_OFF_MS = { shortest: 380, longest: 900, look: 40 };

interface InboxSlotProps {
  /** The route key of the page that the inbox belongs to. */
  routeKey: string;
  gestureEnabled: boolean | undefined;
  setGestureEnabled: (enabled: boolean | undefined) => void;
}

/** The page that the inbox opens over. */
export const BehindInbox = ({ routeKey, children }: { routeKey: string; children: ReactNode }) => (
  <Coverable covered={useInboxOpenOn(routeKey)}>{children}</Coverable>
);

/** The inbox over one page. It stays open below a page that was opened from it. */
export function InboxSlot({ routeKey, gestureEnabled, setGestureEnabled }: InboxSlotProps) {
  const focused = useIsFocused();
  const open = useInboxOpenOn(routeKey);
  const [wasOpen, setWasOpen] = useState(open);
  if (open && !wasOpen) setWasOpen(true);
  const close = () => closeInboxOn(routeKey);

  useEffect(() => (focused ? markInboxHostFocused(routeKey) : undefined), [focused, routeKey]);
  useNoBackSwipe(open && focused, gestureEnabled, setGestureEnabled);
  const handsOff = useHandOff(open && focused, focused, close);

  if (!wasOpen) return null;
  return (
    <InboxSheet
      visible={open}
      suspended={!focused || handsOff}
      suspendBack={!focused}
      onClose={close}
      onStayOpen={() => expectInboxCover(routeKey)}
    />
  );
}

/** While the inbox is open, a swipe to the right must not close the page below it. */
function useNoBackSwipe(
  active: boolean,
  enabled: boolean | undefined,
  setEnabled: (enabled: boolean | undefined) => void,
) {
  const latest = useLatest({ enabled, setEnabled });
  useEffect(() => {
    if (!active || !HAS_BACK_SWIPE) return;
    const { enabled: before, setEnabled: set } = latest.current;
    set(false);
    return () => set(before);
  }, [active, latest]);
}

function useJustFocused(focused: boolean): boolean {
  const [seen, setSeen] = useState({ focused: false, fresh: false });
  if (seen.focused !== focused) setSeen({ focused, fresh: focused });
  useEffect(() => {
    if (!seen.fresh) return;
    const timer = setTimeout(() => setSeen((now) => ({ ...now, fresh: false })), CAME_BACK_MS);
    return () => clearTimeout(timer);
  }, [seen.fresh]);
  return seen.fresh;
}

/**
 * When the user comes back to a page with the inbox over it, the page's own capsule first becomes
 * the inbox's "Back"; then the sheet's capsule takes its place unseen.
 */
function useHandOff(shown: boolean, focused: boolean, close: () => void): boolean {
  const back = useStrings().common.back;
  const cameBack = useJustFocused(focused);
  const [hand, setHand] = useState({ shown: false, off: false });
  if (hand.shown !== shown) setHand({ shown, off: shown && cameBack });
  const handsOff = shown && hand.off;

  const latest = useLatest(close);
  useLayoutEffect(() => {
    if (!handsOff) return;
    const onPress = () => latest.current();
    setCapsuleStandIn({ key: 'inbox-stand-in', label: back, icon: 'back', onPress });
    const since = Date.now();
    const watch = setInterval(() => {
      const passed = Date.now() - since;
      const says = passed >= HAND_OFF_MS.shortest && getCapsuleLabel() === back;
      if (says || passed >= HAND_OFF_MS.longest) setHand((now) => ({ ...now, off: false }));
    }, HAND_OFF_MS.look);
    return () => {
      clearInterval(watch);
      setCapsuleStandIn(null);
    };
  }, [handsOff, back, latest]);
  return handsOff;
}
