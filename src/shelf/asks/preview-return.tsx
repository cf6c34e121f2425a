import { useFocusEffect, usePathname } from 'expo-router';
import { useCallback, useEffect, useRef } from 'react';

import { useHandler } from '@/lib/use-handler';
import { useGiveWay } from '@/ui/use-give-way';

interface ReturnProps {
  onReturn: () => void;
}

/** Calls `onReturn` each time the page that it stands on comes to the front. */
export function FocusReturn({ onReturn }: ReturnProps) {
  const tell = useHandler(onReturn);
  useFocusEffect(useCallback(() => tell(), [tell]));
  return null;
}

interface PathReturnProps extends ReturnProps {
  away: boolean;
  /** A notification or link has opened another page while the question was open. */
  onLeave: () => void;
}

/**
 * The same for a question that lies over all pages. `away`: the user has left the question to look
 * at a set. When the page that was below the question is in front again, this calls `onReturn`.
 */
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
