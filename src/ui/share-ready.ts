import { createContext, use, useEffect, useRef, useState } from 'react';

import { useHandler } from '@/lib/use-handler';

/** After this time a card can be shared, even if one of its pictures never comes. */
const LONGEST_WAIT_MS = 8000;

interface Gate {
  /** To be called when an image begins to load. Returns the function to call when it is done. */
  add: () => () => void;
}

interface ShareReadyGate {
  gate: Gate;
  ready: boolean;
}

/** Stands around a card that becomes an image. Its covers and photos report to this gate. */
export const ShareReadyContext = createContext<Gate | null>(null);

/** Holds sharing back until all images of the card are there. */
export function useShareReadyGate(): ShareReadyGate {
  const [pending, setPending] = useState(0);
  const [gate] = useState<Gate>(() => ({
    add() {
      let counts = true;
      setPending((count) => count + 1);
      return () => {
        if (counts) setPending((count) => count - 1);
        counts = false;
      };
    },
  }));
  const [waitedFor, setWaitedFor] = useState<number | null>(null);
  if (waitedFor !== null && waitedFor !== pending) setWaitedFor(null);
  useEffect(() => {
    if (pending === 0) return;
    const timer = setTimeout(() => setWaitedFor(pending), LONGEST_WAIT_MS);
    return () => clearTimeout(timer);
  }, [pending]);
  return { gate, ready: pending <= 0 || waitedFor === pending };
}

/** For an image in a card for sharing. Call the returned function when it has loaded or failed. */
export function useShareImageReady(key: string | null): () => void {
  const gate = use(ShareReadyContext);
  const loaded = useRef<string | null>(null);
  const release = useRef(() => {});
  useEffect(() => {
    if (!gate || key === null || loaded.current === key) return;
    const done = gate.add();
    release.current = done;
    return done;
  }, [gate, key]);
  return useHandler(() => {
    loaded.current = key;
    release.current();
  });
}
