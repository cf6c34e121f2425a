import { useEffect } from 'react';

import { subscribeCapsule } from '@/capsule';
import { useHandler } from '@/lib/use-handler';

/**
 * On camera pages no capsule is drawn: `tell` gets the titles of its notices instead. If there is a
 * notice already when the page opens, that is the first.
 */
export function useRelayCapsuleNotices(tell: (title: string) => void): void {
  const latest = useHandler(tell);
  useEffect(() => {
    let lastId = 0;
    return subscribeCapsule(({ notice }) => {
      if (!notice || notice.id === lastId) return;
      lastId = notice.id;
      latest(notice.title);
    });
  }, [latest]);
}
