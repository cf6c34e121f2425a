import { useEffect, useRef, useState } from 'react';

import {
  commitImport,
  getImportConfig,
  type ImportPreview,
  parseImport,
  reportImportRejected,
} from '@/api/imports';
import { watchImport } from '@/jobs/import-watch';
import { isOwnFile } from '@/lib/own-file';
import { ScopeLeft, scopeGuard } from '@/lib/scope';
import { useLatest } from '@/lib/use-latest';
import { readFile } from '@/platform/read-file';
import { isHandedOver, pickTable, type TableFile } from '@/platform/table-file';
import { sync } from '@/sync';
import { useStrings } from '@/ui/use-strings';

import { importErrorText } from './import-texts';
import {
  bytesIn,
  DEFAULT_MAX_BYTES,
  fmtSize,
  nameFromUri,
  obviouslyNotTable,
} from './table-checks';

type Busy = 'reading' | 'committing' | null;

/** Reads a spreadsheet, shows what the service makes of it, and imports its books. */
export function useImport(file: string | undefined) {
  const { importPage: t } = useStrings();
  const [preview, setPreview] = useState<ImportPreview | null>(null);
  const [busy, setBusy] = useState<Busy>(null);
  const [error, setError] = useState<string | null>(null);
  const [limit, setLimit] = useState<number | null>(null);
  const newest = useRef(0);
  const maxBytes = limit ?? DEFAULT_MAX_BYTES;

  /**
   * Marks the beginning of a step, and returns a function that tells whether it is still the newest
   * one. If the user has chosen another file meanwhile, the answer about the earlier one is
   * ignored.
   */
  const start = (what: Busy) => {
    const turn = ++newest.current;
    setBusy(what);
    setError(null);
    return () => turn === newest.current;
  };
  const tell = (failure: unknown) => {
    if (!(failure instanceof ScopeLeft)) setError(importErrorText(t, failure));
  };

  const refuse = (bytes: number, name: string | null) => {
    void reportImportRejected(bytes, name);
    setError(t.tooBig(fmtSize(maxBytes)));
  };

  const ingest = async ({ uri, name, size }: TableFile) => {
    const guard = scopeGuard();
    const isNewest = start('reading');
    setPreview(null);
    try {
      if (obviouslyNotTable(name)) return setError(t.errors['import:format']);
      if (size && size > maxBytes) return refuse(size, name);
      const content = await guard(readFile(uri)).catch((failure) => {
        throw failure instanceof ScopeLeft ? failure : new Error(t.readFail);
      });
      if (!isNewest()) return;
      if (bytesIn(content) > maxBytes) return refuse(bytesIn(content), name);
      const parsed = await guard(parseImport(name, content));
      if (isNewest()) setPreview(parsed);
    } catch (failure) {
      if (isNewest()) tell(failure);
    } finally {
      if (isNewest()) setBusy(null);
    }
  };

  const pick = async () => {
    setError(null);
    try {
      const chosen = await pickTable();
      if (chosen) await ingest(chosen);
    } catch (failure) {
      tell(failure);
    }
  };

  /** Starts the import and returns its id. The page then stays busy until it closes. */
  const commit = async (): Promise<string | null> => {
    if (!preview) return null;
    const guard = scopeGuard();
    start('committing');
    try {
      const { id, status, counts } = await guard(commitImport(preview.id));
      if (status === 'running') await watchImport(id, counts.lookup + counts.match);
      void sync();
      return id;
    } catch (failure) {
      tell(failure);
      setBusy(null);
      return null;
    }
  };

  const drop = () => {
    setPreview(null);
    setError(null);
  };

  useEffect(() => {
    let mounted = true;
    void getImportConfig().then((config) => {
      if (mounted) setLimit(config?.max_bytes || DEFAULT_MAX_BYTES);
    });
    return () => {
      mounted = false;
    };
  }, []);

  const seen = useRef<string>(undefined);
  const openFile = useLatest((uri: string) => ingest({ uri, name: nameFromUri(uri), size: null }));
  const isSettled = limit !== null;
  useEffect(() => {
    // A file that another app has handed over waits until the service has told how large it may be.
    if (!isSettled || !file || file === seen.current) return;
    seen.current = file;
    if (isHandedOver(file) && !isOwnFile(file)) void openFile.current(file);
  }, [isSettled, file, openFile]);

  return { preview, busy, error, pick, commit, drop };
}
