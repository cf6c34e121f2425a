import { useRef } from 'react';

import { feelWarning } from '@/platform/haptics';

import { classifyCode } from '../codes/codes';
import { useNonBookCodeHint } from '../codes/non-book-hint';

interface CodeReader {
  /** Nothing else is asked or answered on the page. */
  isFree: boolean;
  /** Of the numbers that can name a book, those that the page is about. */
  isWanted?: (code: string) => boolean;
  onBook: (code: string) => Promise<unknown>;
  /** The camera keeps looking at something else. */
  onOther: () => void;
  /** What was read is still in view: so long it doesn't count again. */
  pauseMs: number;
}

/** Reads one code at a time. */
export function useCodeReader({ isFree, isWanted, onBook, onOther, pauseMs }: CodeReader) {
  const locked = useRef(false);
  const hint = useNonBookCodeHint(() => {
    if (!isFree || locked.current) return false;
    feelWarning();
    onOther();
    return true;
  });
  const read = async (code: string) => {
    if (!isFree || locked.current) return;
    locked.current = true;
    try {
      await onBook(code);
    } finally {
      setTimeout(() => (locked.current = false), pauseMs);
    }
  };
  return (data: string, type: string) => {
    const kind = classifyCode(data, type);
    if (kind === 'qr') return;
    if (kind === 'notBook' || isWanted?.(data) === false) return hint.notBook();
    hint.book();
    void read(data);
  };
}
