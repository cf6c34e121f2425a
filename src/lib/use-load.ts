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
  data: T | undefined;
  loading: boolean;
  error: unknown;
}

/**
 * Loads what a screen shows. Only the newest load delivers; a failed one keeps what is shown;
 * another key or another family starts empty and loads again.
 */
export function useLoad<T>(load: () => Promise<T>, key: string | number = ''): Load<T> {
  const of = `${useSignal(scopeEpoch)}:${key}`;
  const [turn, setTurn] = useState(0);
  const [outcome, setOutcome] = useState<Outcome<T>>({
    of,
    data: undefined,
    loading: true,
    error: null,
  });
  const latest = useRef(load);
  useEffect(() => {
    latest.current = load;
  });

  useEffect(() => {
    let newest = true;
    const settle = (change: Partial<Outcome<T>>) => {
      if (!newest) return;
      setOutcome((was) => ({
        ...(was.of === of ? was : { data: undefined, error: null }),
        loading: false,
        ...change,
        of,
      }));
    };
    settle({ loading: true });
    latest.current().then(
      (data) => settle({ data, error: null }),
      (error) => settle({ error }),
    );
    return () => {
      newest = false;
    };
  }, [of, turn]);

  const current =
    outcome.of === of ? outcome : { data: undefined, loading: true, error: null as unknown };
  return {
    data: current.data,
    loading: current.loading,
    error: current.error,
    reload() {
      setTurn((was) => was + 1);
      // At once: a page that waits for it must not be drawn as if nothing more came.
      setOutcome((was) => ({ ...was, loading: true }));
    },
  };
}
