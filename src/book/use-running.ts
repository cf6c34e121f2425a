import { useEffect, useState } from 'react';

import { useHandler } from '@/lib/use-handler';

/** Whether background work on the thing with this id is under way. Calls `onEnd` when it ends. */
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
