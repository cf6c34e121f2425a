import { asksForNames } from '@/jobs/identify-outcomes';
import { isUnidentified } from '@/lib/book-title';
import { quietly } from '@/lib/in-background';
import { type Book, getBook } from '@/store/books';
import { subscribeLocalData } from '@/store/local-changes';

import { patchShot, scanOf } from '../visit/queue';
import { type ScanShot } from '../visit/shot';
import { type Visit } from '../visit/visit';
import { endQuestion, noteUnknownScan } from './unknown-scan';

/** Names come while other books are scanned, or never. What it returns ends that. */
export function followNames(visit: Visit): () => void {
  const leave = subscribeLocalData(() => void quietly('scan', tellNames(visit)));
  const endAsking = asksForNames((bookId) => scanOf(visit, { bookId }) !== null);
  return () => {
    leave();
    endAsking();
  };
}

/** Follows a scanned book that is being looked for. */
export function awaitName(visit: Visit, scan: ScanShot): Promise<void> {
  const others = visit.get().sought.filter(({ bookId }) => bookId !== scan.bookId);
  visit.put({ sought: [...others, scan] });
  // The search may have ended sooner than the scan.
  return quietly('scan', tellNames(visit));
}

async function tellNames(visit: Visit): Promise<void> {
  const { shots, sought } = visit.get();
  const chips = shots.filter(({ kind, status }) => kind === 'scan' && status === 'unresolved');
  for (const { id, bookId } of [...chips, ...sought]) {
    const book = await getBook(visit.idNow(bookId!));
    if (visit.closing) return;
    if (!book) continue;
    if (!isUnidentified(book)) tellName(visit, id, book);
    else if (book.ai_status !== 'pending') tellMiss(visit, id);
  }
}

const without = (scans: ScanShot[], id: string) => scans.filter((scan) => scan.id !== id);

function tellName(visit: Visit, id: string, { id: bookId, title: doneLabel }: Book): void {
  endQuestion(visit, bookId);
  const { shots, sought } = visit.get();
  visit.put({ sought: without(sought, id) });
  if (!shots.some((shot) => shot.id === id && shot.status === 'unresolved')) return;
  patchShot(visit, id, { status: 'done', doneLabel });
}

function tellMiss(visit: Visit, id: string): void {
  const { sought } = visit.get();
  const scan = sought.find((one) => one.id === id);
  if (!scan) return;
  visit.put({ sought: without(sought, id) });
  noteUnknownScan(visit, { ...scan, wasSought: true });
}
