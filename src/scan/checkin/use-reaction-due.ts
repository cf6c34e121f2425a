import { useEffect, useState } from 'react';

import { reactionDue } from '@/log/reaction/ask';

/**
 * Whether to ask how the child liked the book. After a change of book or child, the old result
 * stays until the new one is known.
 */
export function useReactionDue(bookId: string | null, childId: string | null): boolean {
  const [isDue, setDue] = useState(false);
  useEffect(() => {
    let newest = true;
    const asked = bookId && childId ? reactionDue(bookId, childId) : Promise.resolve(false);
    void asked
      .catch(() => false)
      .then((answer) => {
        if (newest) setDue(answer);
      });
    return () => {
      newest = false;
    };
  }, [bookId, childId]);
  return isDue;
}
