import { useFocusEffect, usePathname } from 'expo-router';
import { useCallback, useEffect, useRef } from 'react';

import { useHandler } from '@/lib/use-handler';
import { useGiveWay } from '@/ui/use-give-way';

interface ReturnProps {
  onReturn: () => void;
}

/** Tells when the page that holds it is in front again. */
export function FocusReturn({ onReturn }: ReturnProps) {
  const tell = useHandler(onReturn);
  useFocusEffect(useCallback(() => tell(), [tell]));
  return null;
}

interface PathReturnProps extends ReturnProps {
  away: boolean;
  /** Somebody else has opened another page. */
  onLeave: () => void;
}

/** The same for what stands above all pages: the page that was left is in front again. */
export function PathReturn({ away, onReturn, onLeave }: PathReturnProps) {
  const path = usePathname();
  const tell = useHandler(onReturn);
  const home = useRef(path);
  const hasLeft = useRef(false);
  useGiveWay(!away, onLeave);
  useEffect(() => {
    if (!away) {
      home.current = path;
      hasLeft.current = false;
    } else if (path !== home.current) hasLeft.current = true;
    else if (hasLeft.current) tell();
  }, [away, path, tell]);
  return null;
}
