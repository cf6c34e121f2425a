import { type ImportPreview } from '@/api/imports';

export const DEFAULT_MAX_BYTES = 4 * 1024 * 1024;

const TABLES = new Set(['xls', 'xlsx', 'csv', 'txt']);

/**
 * Whether a file's name has an ending that spreadsheets don't have. Without any ending, the file
 * may still be one.
 */
export function obviouslyNotTable(name: string | null): boolean {
  const ending = /\.([a-z\d]{1,5})$/i.exec(name ?? '')?.[1];
  return ending !== undefined && !TABLES.has(ending.toLowerCase());
}

export function nameFromUri(uri: string): string | null {
  const last = uri.split('?')[0]!.split('/').pop()!;
  try {
    return decodeURIComponent(last) || null;
  } catch {
    return null;
  }
}

const MIB = 1024 * 1024;

export function fmtSize(bytes: number): string {
  if (bytes < MIB) return `${Math.round(bytes / 1024)} KB`;
  const size = bytes / MIB;
  return `${Number.isInteger(size) ? size : (Math.round(size * 10) / 10).toFixed(1)} MB`;
}

/** The size of the file behind a base64 text, or one or two bytes more. */
export const bytesIn = (base64: string): number => Math.floor((base64.length * 3) / 4);

const takenOver = ({ counts }: ImportPreview) => counts.match + counts.lookup + counts.check;

export const hasSomething = (preview: ImportPreview): boolean => takenOver(preview) > 0;

/** A row that names a series counts as the books that it stands for. */
export const booksToImport = (preview: ImportPreview): number =>
  takenOver(preview) - (preview.series_rows ?? 0) + (preview.series_books ?? 0);

const NO_USE_OF_ISBN = new Set(['no_isbn', 'bad_isbn', 'many_editions']);

/** Whether at least half of these rows have no ISBN that leads to a single book. */
export const mostlyWithoutIsbn = (rows: { reason: string | null }[]): boolean =>
  rows.filter(({ reason }) => NO_USE_OF_ISBN.has(reason ?? '')).length * 2 >= rows.length;
