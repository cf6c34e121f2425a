import { useRef } from 'react';

import { isRecent } from '@/lib/is-recent';
import { feelWarning } from '@/platform/haptics';
import { overlayBusy } from '@/ui/overlay';

import { classifyCode, SAME_CODE_MS } from '../codes/codes';
import { useNonBookCodeHint } from '../codes/non-book-hint';

interface CodeReader {
  /** False while the page asks something else, or waits for an answer. */
  isFree: boolean;
  /** Whether the page wants this book code. Without the function it wants all of them. */
  isWanted?: (code: string) => boolean;
  /** `stayed`: the book has not left the view since its code was read before. */
  onBook: (code: string, stayed: boolean) => Promise<unknown>;
  /** Called when the camera keeps looking at a code that the page doesn't want. */
  onOther: () => void;
  /** How long the next code has to wait after a book, which may still be in view. */
  pauseMs: number;
}

/** Reads one code at a time. */
export function useCodeReader({ isFree, isWanted, onBook, onOther, pauseMs }: CodeReader) {
  const locked = useRef(false);
  const seen = useRef({ code: '', at: 0 });
  // No code is read while a sheet slides away: the choice made on it is carried out after that.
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
