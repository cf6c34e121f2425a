import { orSync } from './or-sync';
import { get, path, post } from './request';
import { uploadTimeoutMs } from './uploads';
import {
  type ExportQuota,
  type ImportPreview,
  type ImportRecord,
  type ImportSummary,
  type ShelfExport,
} from './wire/imports';

export type * from './wire/imports';

/** Reads a shelf that another app has saved as a spreadsheet. */
export const parseImport = (filename: string | null, base64: string) =>
  post<ImportPreview>(
    '/import/parse',
    { filename, data_b64: base64 },
    uploadTimeoutMs([base64], 30_000),
  );

/** How large an imported file may be. Null if the request fails: then the app's own limit holds. */
export const getImportConfig = () =>
  get<{ max_bytes?: number; message?: string } | null>('/import/config', 10_000).catch(() => null);

export const reportImportRejected = async (
  bytes: number,
  filename: string | null,
): Promise<void> => {
  await post('/import/reject', { bytes, filename }, 10_000).catch(() => undefined);
};

export const commitImport = (importId: string) =>
  orSync(post<ImportRecord>(path`/import/${importId}/commit`, undefined, 60_000));

export const getImport = (importId: string) => get<ImportRecord>(path`/import/${importId}`, 20_000);

export const resolveImportRow = (
  importId: string,
  rowId: string,
  action: 'confirm' | 'reject',
  bookId: string | null = null,
) =>
  orSync(
    post<ImportRecord>(
      path`/import/${importId}/rows/${rowId}`,
      { action, book_id: bookId },
      30_000,
    ),
  );

export const listImports = async (): Promise<ImportSummary[]> =>
  (await get<{ jobs?: ImportSummary[] } | null>('/import', 20_000))?.jobs ?? [];

export const getExportQuota = () => get<ExportQuota>('/export/shelf', 10_000);

/** Sends the shelf as a spreadsheet by e-mail. */
export const exportShelf = (email: string) => post<ShelfExport>('/export/shelf', { email }, 60_000);
