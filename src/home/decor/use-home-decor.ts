import { useState, useSyncExternalStore } from 'react';

import { useUiLang } from '@/ui/use-strings';

import { BUILTIN_DECOR } from './builtin';
import { type Decor, sameDecor } from './decor';
import { msToNextDecorChange, pickDecor } from './pick';
import { useRemoteDecor } from './remote-themes';
import { decorTimeKey } from './schedule';

const DAY_MS = 86_400_000;
/** A timer may be early by a little. */
const LATE_MS = 500;

/** Tells whenever another decor may be due. */
const changesOf = (decors: Decor[]) => (tell: () => void) => {
  let timer: ReturnType<typeof setTimeout>;
  const wait = () => {
    const ms = msToNextDecorChange(decors, new Date());
    if (ms === null) return;
    timer = setTimeout(
      () => {
        tell();
        wait();
      },
      Math.min(ms + LATE_MS, DAY_MS),
    );
  };
  wait();
  return () => clearTimeout(timer);
};

const now = () => decorTimeKey(new Date());

/** The decor for this moment; the same object as long as nothing changes that is seen. */
export function useHomeDecor(): Decor {
  const themes = useRemoteDecor();
  const lang = useUiLang() === 'en' ? 'en' : 'zh';
  const decors = [...BUILTIN_DECOR, ...themes];
  // Every drawing looks at the clock too: the phone may have slept over the timer.
  const minute = useSyncExternalStore(changesOf(decors), now, now);
  const due = pickDecor(decors, new Date(minute.replace(' ', 'T')), lang);
  const [shown, setShown] = useState(due);
  if (sameDecor(shown, due)) return shown;
  setShown(due);
  return due;
}
