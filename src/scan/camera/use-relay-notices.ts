import { useEffect } from 'react';

import { subscribeCapsule } from '@/capsule';
import { useHandler } from '@/lib/use-handler';

/**
 * The status capsule hides on camera pages: `tell` gets the title of each notice that it would show,
 * and at once the one that it is showing.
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
