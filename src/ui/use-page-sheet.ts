import { type Href, router, useNavigation } from 'expo-router';
import { useRef, useState } from 'react';

import { leavePageOr } from './leave-page';
import { whenInFront } from './when-in-front';

interface PageSheetOptions {
  /** Where to go if there is no page to go back to. */
  home?: string;
  /** The user can't close the sheet, because its work must not be left half done. */
  held?: boolean;
}

/** A page that is one sheet over the page below: it leaves once its sheet has gone down. */
export function usePageSheet({ home = '/(tabs)/settings', held = false }: PageSheetOptions = {}) {
  const navigation = useNavigation();
  const [visible, setVisible] = useState(true);
  const next = useRef<(() => void) | null>(null);
  const close = () => setVisible(false);
  const leave = () => {
    if (!held) close();
  };
  const closeThen = (act: () => void) => {
    next.current = act;
    close();
  };
  return {
    close,
    closeThen,
    /** Opens something else in place of this page. */
    closeTo: (route: string) => closeThen(() => router.push(route as Href)),
    frame: {
      inline: true,
      overlayLock: true,
      visible,
      onClose: leave,
      onSwipeBack: leave,
      onClosed() {
        whenInFront(navigation, () => {
          leavePageOr(home);
          next.current?.();
        });
      },
    },
  };
}
