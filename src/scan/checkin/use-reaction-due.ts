import { useEffect, useState } from 'react';

import { reactionDue } from '@/log/reaction/ask';

/** Whether the child is to be asked how it liked the book; the last answer stands until the next. */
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
