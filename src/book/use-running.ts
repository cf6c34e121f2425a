import { useEffect, useState } from 'react';

import { useHandler } from '@/lib/use-handler';

/** Whether work on this very thing goes on in the background; calls `onEnd` once it has ended. */
export function useRunning(
  subscribe: (listener: (ids: string[]) => void) => () => void,
  id: string,
  onEnd: () => void,
): boolean {
  const [running, setRunning] = useState(false);
  const ended = useHandler(onEnd);
  useEffect(() => {
    let was = false;
    return subscribe((ids) => {
      const is = ids.includes(id);
      if (was && !is) ended();
      was = is;
      setRunning(is);
    });
  }, [subscribe, id, ended]);
  return running;
}
