import { useEffect, useRef, useState } from 'react';

import { createStatement, type StatementSnapshot } from '@/api/statements';
import { localDate } from '@/lib/day';
import { parseJson } from '@/lib/json';
import { scopeGuard } from '@/lib/scope';
import { useLoad } from '@/lib/use-load';
import { useToday } from '@/lib/use-today';
import { listChildren } from '@/store/children';
import { kvGet, kvSet } from '@/store/kv';
import { countLogsInRange } from '@/store/reading-logs';
import { useLocalLoad } from '@/store/use-local-load';
import { syncFresh } from '@/sync';
import { useFrozen } from '@/ui/capsule';

import { type Period, presetRange, type StatementPreset } from './periods';

type Layout = 'a4' | 'phone';
export type StatementOption = keyof StatementSnapshot['options'];

/** What is remembered for the next statement, whichever child it is about. */
interface StatementOptions {
  opts: Record<StatementOption, boolean>;
  layout: Layout;
}

const OPTIONS = 'statement_opts';
const classKey = (childId: string) => `statement_class:${childId}`;
const DEFAULTS: StatementOptions = {
  opts: { minutes: true, signer: true, signature: true },
  layout: 'a4',
};

async function storedOptions(): Promise<StatementOptions> {
  const stored = parseJson(await kvGet(OPTIONS)) as Partial<StatementOptions> | null;
  return {
    opts: { ...DEFAULTS.opts, ...stored?.opts },
    layout: stored?.layout === 'phone' ? 'phone' : 'a4',
  };
}

export type Edge = 'from' | 'to';

/** Moves one end of a period. If it passes the other end, that one moves along. */
const movedEdge = ({ from, to }: Period, edge: Edge, day: string): Period =>
  edge === 'from'
    ? { from: day, to: day > to ? day : to }
    : { from: day < from ? day : from, to: day };

/** The choices for a statement: which child, which period, and what it shows. */
export function useStatementForm(asked: string | undefined) {
  const [chosenId, setChosenId] = useState(asked);
  const children = useLocalLoad(listChildren);
  const list = children.data ?? [];
  const child = list.find(({ id }) => id === chosenId) ?? list.at(0) ?? null;
  const childId = child?.id ?? null;

  const [preset, setPreset] = useState<StatementPreset>('month');
  const [ownPeriod, setOwnPeriod] = useState<Period | null>(null);
  const today = useToday();
  const period = ownPeriod ?? presetRange(preset, today);
  const counts = useLocalLoad(
    async () => (childId ? countLogsInRange(childId, period.from, period.to) : null),
    [childId, period.from, period.to].join(),
  );
  // The former count stays until the readings of the new period have been counted.
  const count = useFrozen(counts.error ? null : (counts.data ?? null), counts.loading);

  const [{ opts, layout }, setOptions] = useState(DEFAULTS);
  const touched = useRef(false);
  useEffect(() => {
    const adopt = (stored: StatementOptions) => touched.current || setOptions(stored);
    storedOptions().then(adopt, () => undefined);
  }, []);
  const change = (next: Partial<StatementOptions>) => {
    touched.current = true;
    setOptions((was) => ({ ...was, ...next }));
  };
  const className = useClassName(childId);

  return {
    children: list,
    child,
    chooseChild: setChosenId,
    preset,
    period,
    choosePreset(next: StatementPreset) {
      setPreset(next);
      setOwnPeriod(next === 'custom' ? period : null);
    },
    setEdge(edge: Edge, at: Date) {
      setPreset('custom');
      setOwnPeriod((was) => movedEdge(was ?? period, edge, localDate(at)));
    },
    count,
    mayGenerate: childId !== null && !!count?.times,
    opts,
    setOption: (option: StatementOption, value: boolean) =>
      change({ opts: { ...opts, [option]: value } }),
    layout,
    setLayout: (next: Layout) => change({ layout: next }),
    className: className.text,
    setClassName: className.set,
    /** Remembers the choices, and has the service issue the statement. */
    async generate(): Promise<StatementSnapshot> {
      const step = scopeGuard();
      const trimmed = className.text.trim();
      const remembered = Promise.allSettled([
        kvSet(classKey(childId!), trimmed),
        kvSet(OPTIONS, JSON.stringify({ opts, layout } satisfies StatementOptions)),
      ]);
      await step(remembered);
      // The service issues the statement from the readings that it knows, so the phone sends its
      // own first.
      await step(syncFresh());
      const { minutes, signer, signature } = opts;
      return step(
        createStatement({
          child_id: childId!,
          date_from: period.from,
          date_to: period.to,
          layout,
          class_name: trimmed,
          options: { minutes, signer, signature },
        }),
      );
    },
  };
}

/**
 * The name of the child's class, as it was last stored. What the user types is kept, even if the
 * stored name arrives later.
 */
function useClassName(childId: string | null) {
  const stored = useLoad(
    async () => (childId ? await kvGet(classKey(childId)) : null),
    childId ?? '',
  );
  const [typed, setTyped] = useState<{ of: string | null; text: string } | null>(null);
  return {
    text: typed?.of === childId ? typed.text : (stored.data ?? ''),
    set: (text: string) => setTyped({ of: childId, text }),
  };
}
