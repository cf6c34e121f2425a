import { useRef } from 'react';

import { isRecent } from '@/lib/is-recent';
import { feelWarning } from '@/platform/haptics';
import { overlayBusy } from '@/ui/overlay';

import { classifyCode, SAME_CODE_MS } from '../codes/codes';
import { useNonBookCodeHint } from '../codes/non-book-hint';

interface CodeReader {
  /** Nothing else is asked or answered on the page. */
  isFree: boolean;
  /** Of the numbers that can name a book, those that the page is about. */
  isWanted?: (code: string) => boolean;
  /** `stayed`: the book has not left the view since its code was read before. */
  onBook: (code: string, stayed: boolean) => Promise<unknown>;
  /** The camera keeps looking at something else. */
  onOther: () => void;
  /** What was read is still in view: so long it doesn't count again. */
  pauseMs: number;
}

/** Reads one code at a time. */
export function useCodeReader({ isFree, isWanted, onBook, onOther, pauseMs }: CodeReader) {
  const locked = useRef(false);
  const seen = useRef({ code: '', at: 0 });
  // A sheet that slides away has yet to hand on what was chosen there.
  const isHeld = () => !isFree || locked.current || overlayBusy();
  const hint = useNonBookCodeHint(() => {
    if (isHeld()) return false;
    feelWarning();
    onOther();
    return true;
  });
  const read = async (code: string) => {
    const last = seen.current;
    seen.current = { code, at: Date.now() };
    if (isHeld()) return;
    locked.current = true;
    try {
      await onBook(code, last.code === code && isRecent(last.at, SAME_CODE_MS));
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
