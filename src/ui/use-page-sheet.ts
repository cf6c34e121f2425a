import { type Href, router } from 'expo-router';
import { useRef, useState } from 'react';

/** A page that is one sheet over the page below: it leaves once its sheet has gone down. */
export function usePageSheet(home = '/(tabs)/settings') {
  const [visible, setVisible] = useState(true);
  const next = useRef<(() => void) | null>(null);
  const close = () => setVisible(false);
  return {
    close,
    /** Opens something else in place of this page. */
    closeTo(route: string) {
      next.current = () => router.push(route as Href);
      setVisible(false);
    },
    frame: {
      inline: true,
      overlayLock: true,
      visible,
      onClose: close,
      onSwipeBack: close,
      onClosed() {
        if (router.canGoBack()) router.back();
        else router.replace(home as Href);
        next.current?.();
      },
    },
  };
}
