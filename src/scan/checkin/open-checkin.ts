import { type Book } from '@/store/books';
import { listVolumes } from '@/store/sets';
import { isOnShelf } from '@/store/shelf';

import { openSheet } from '../visit/sheets';
import { EMPTY_FORM } from '../visit/state';
import { type Visit } from '../visit/visit';
import { dayToLog } from './day-to-log';

interface Found {
  readCount: number;
  isNew: boolean;
  /** The barcode that has led to the book; with it, the sheet offers to correct the find. */
  scanIsbn?: string | null;
}

/** Opens the sheet that logs a reading of the book. */
export async function openCheckin(
  visit: Visit,
  book: Book,
  { readCount, isNew, scanIsbn = null }: Found,
): Promise<void> {
  const volumes = book.kind === 'set' ? await visit.guard(listVolumes(book.id)) : [];
  const isHome = await visit.guard(isOnShelf(book.id));
  if (visit.closing) return;
  visit.put({ form: EMPTY_FORM });
  const day = dayToLog(visit);
  openSheet(visit, 'checkin', { book, readCount, isNew, isHome, volumes, scanIsbn, day });
}
