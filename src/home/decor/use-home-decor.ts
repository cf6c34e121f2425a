import { useState, useSyncExternalStore } from 'react';

import { useUiLang } from '@/ui/use-strings';

import { BUILTIN_DECOR } from './builtin';
import { type Decor, sameDecor } from './decor';
import { msToNextDecorChange, pickDecor } from './pick';
import { useRemoteDecor } from './remote-themes';
import { decorTimeKey } from './schedule';

const DAY_MS = 86_400_000;
/** Added to every wait: a timer that fires a little early would find the old decor still due. */
const LATE_MS = 500;

/** Calls `tell` whenever another decor may be due. */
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

/** The decor for this moment. It stays the same object until something visible changes. */
export function useHomeDecor(): Decor {
  const themes = useRemoteDecor();
  const lang = useUiLang() === 'en' ? 'en' : 'zh';
  const decors = [...BUILTIN_DECOR, ...themes];
  // The clock is also read with every drawing, since no timer fires while the phone sleeps.
  const minute = useSyncExternalStore(changesOf(decors), now, now);
  const due = pickDecor(decors, new Date(minute.replace(' ', 'T')), lang);
  const [shown, setShown] = useState(due);
  if (sameDecor(shown, due)) return shown;
  setShown(due);
  return due;
}
