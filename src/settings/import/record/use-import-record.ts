import { useFocusEffect } from 'expo-router';
import { useCallback, useRef, useState } from 'react';

import { getImport, type ImportRecord, type ImportRow, resolveImportRow } from '@/api/imports';
import { watchImport } from '@/jobs/import-watch';
import { sync } from '@/sync';
import { useToast } from '@/ui/toast';
import { ScopeLeft, scopeGuard } from '@/lib/scope';
import { useLatest } from '@/lib/use-latest';
import { useStrings } from '@/ui/use-strings';

import { importErrorText } from '../import-texts';
import { startPoll } from './poll';
import { type DecidedRows, groupOf, NO_BOOKS } from './rows';

type RowAction = 'confirm' | 'reject';

/** An import as the service sees it, and what the user decides about its rows. */
export function useImportRecord(id: string) {
  const { importPage: t } = useStrings();
  const toast = useToast();
  const [record, setRecord] = useState<ImportRecord | null>(null);
  const [loading, setLoading] = useState(true);
  const [failure, setFailure] = useState<unknown>(null);
  const [decided, setDecided] = useState<DecidedRows>({});
  /**
   * Which action waits for the service's answer: the row's id, followed by `confirm`, `reject` or
   * the id of the chosen book or series. Null if none does.
   */
  const [running, setRunning] = useState<string | null>(null);
  const status = useRef<string | null>(null);
  const poll = useRef<ReturnType<typeof startPoll>>(null);
  const actions = useRef(0);

  const show = (answer: ImportRecord) => {
    status.current = answer.status;
    setRecord(answer);
    setFailure(null);
  };

  const load = async (): Promise<string | null> => {
    const before = actions.current;
    try {
      const answer = await getImport(id);
      // The user has decided about a row in the meantime, and this answer may not show it yet.
      if (before !== actions.current) return await load();
      show(answer);
      return answer.status;
    } catch (error) {
      setFailure(error);
      return null;
    } finally {
      setLoading(false);
    }
  };

  const latest = useLatest(load);
  useFocusEffect(
    useCallback(() => {
      const mine = startPoll(
        () => latest.current(),
        () => status.current,
      );
      poll.current = mine;
      return mine.end;
    }, [latest]),
  );

  const outcome = (row: ImportRow, action: RowAction, answer: ImportRecord): string => {
    const group = groupOf(row);
    if (action === 'reject') return group === 'other' ? t.doneRejected : t.doneSkipped;
    if (group === 'away') return t.donePutBack;
    if (group === 'other') return t.doneShelved;
    const { children } = answer.rows.find((one) => one.id === row.id) ?? {};
    return t.expandedLine({ ...NO_BOOKS, ...children });
  };

  /** Sends what the user has decided about a row. True if the service has accepted it. */
  const act = async (row: ImportRow, action: RowAction, choice?: string): Promise<boolean> => {
    if (!record) return false;
    setRunning(row.id + (choice ?? action));
    try {
      const answer = await scopeGuard()(resolveImportRow(record.id, row.id, action, choice));
      actions.current += 1;
      const line = outcome(row, action, answer);
      setDecided((was) => ({
        ...was,
        [row.id]: { row, confirmed: action === 'confirm', line },
      }));
      show(answer);
      if (action === 'confirm') void sync();
      if (answer.status === 'running') {
        void watchImport(answer.id, answer.counts.lookup);
        poll.current?.poke();
      }
      return true;
    } catch (error) {
      if (error instanceof ScopeLeft) return false;
      toast.show(importErrorText(t, error), 'error');
      void load();
      return false;
    } finally {
      setRunning(null);
    }
  };

  const error = failure === null ? null : importErrorText(t, failure);
  return { record, loading, error, decided, running, act };
}

export type ActOnRow = ReturnType<typeof useImportRecord>['act'];
