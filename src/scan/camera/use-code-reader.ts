import { useEffect, useRef } from 'react';

import { isRecent } from '@/lib/is-recent';
import { feelWarning } from '@/platform/haptics';
import { onCameraReturn } from '@/ui/camera';
import { overlayBusy } from '@/ui/overlay';

import { useCodesBesideIsbn } from '../codes/beside-isbn';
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
  /** When each code that may still be in view was read last. */
  const seen = useRef(new Map<string, number>());
  useEffect(
    () =>
      onCameraReturn(() => {
        for (const code of seen.current.keys()) seen.current.set(code, Date.now());
      }),
    [],
  );
  // No code is read while a sheet slides away: the choice made on it is carried out after that.
  const isHeld = () => !isFree || locked.current || overlayBusy();
  const hint = useNonBookCodeHint(() => {
    if (isHeld()) return false;
    feelWarning();
    onOther();
    return true;
  });
  const read = async (code: string) => {
    for (const [one, at] of seen.current) {
      if (!isRecent(at, SAME_CODE_MS)) seen.current.delete(one);
    }
    const stayed = seen.current.has(code);
    seen.current.set(code, Date.now());
    if (isHeld()) return;
    locked.current = true;
    try {
      await onBook(code, stayed);
    } finally {
      setTimeout(() => (locked.current = false), pauseMs);
    }
  };
  const isPassedOver = useCodesBesideIsbn();
  return (data: string, type: string) => {
    const named = classifyCode(data, type);
    const kind = named === 'book' && isWanted?.(data) === false ? 'notBook' : named;
    if (kind === 'qr' || isPassedOver(data, kind)) return;
    if (kind === 'notBook') return hint.notBook();
    hint.book();
    void read(data);
  };
}
