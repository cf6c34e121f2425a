import { useEffect, useRef, useState } from 'react';

import { scopeEpoch } from './scope';
import { useSignal } from './signal';

export interface Load<T> {
  /** `undefined` until loaded, `null` where there is none. */
  data: T | undefined;
  loading: boolean;
  error: unknown;
  reload: () => void;
}

interface Outcome<T> {
  of: string;
  /** Which of the loads it came from; 0 as long as none has ended. */
  turn: number;
  data: T | undefined;
  error: unknown;
}

const nothingYet = { turn: 0, data: undefined, error: null };

/**
 * Loads what a screen shows. Only the newest load delivers; a failed one keeps what is shown;
 * another key or another family starts empty and loads again.
 */
export function useLoad<T>(load: () => Promise<T>, key: string | number = ''): Load<T> {
  const of = `${useSignal(scopeEpoch)}:${key}`;
  const [turn, setTurn] = useState(1);
  const [last, setOutcome] = useState<Outcome<T>>({ of, ...nothingYet });
  const outcome = last.of === of ? last : { of, ...nothingYet };
  if (outcome !== last) setOutcome(outcome);

  const latest = useRef(load);
  useEffect(() => {
    latest.current = load;
  });

  useEffect(() => {
    let newest = true;
    const settle = (change: Partial<Outcome<T>>) => {
      if (newest) setOutcome((was) => (was.of === of ? { ...was, ...change, turn } : was));
    };
    latest.current().then(
      (data) => settle({ data, error: null }),
      (error) => settle({ error }),
    );
    return () => {
      newest = false;
    };
  }, [of, turn]);

  return {
    data: outcome.data,
    loading: outcome.turn !== turn,
    error: outcome.error,
    reload: () => setTurn((was) => was + 1),
  };
}
