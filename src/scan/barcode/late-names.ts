import { asksForNames } from '@/jobs/identify-outcomes';
import { isUnidentified } from '@/lib/book-title';
import { quietly } from '@/lib/in-background';
import { type Book, getBook } from '@/store/books';
import { subscribeLocalData } from '@/store/local-changes';

import { goOnWith } from '../shots/finish-book';
import { patchShot, placeholderOf, shotById } from '../visit/queue';
import { closeSheet, isOccupied, openSheet } from '../visit/sheets';
import { needsUser, type ScanShot } from '../visit/shot';
import { type Visit } from '../visit/visit';
import { endQuestion, noteUnknownScan } from './unknown-scan';

/**
 * Watches for names that scanned books get only later, and for searches that find none. Returns the
 * way to stop.
 */
export function followNames(visit: Visit): () => void {
  const leave = subscribeLocalData(() => void quietly('scan', tellNames(visit)));
  const endAsking = asksForNames();
  return () => {
    leave();
    endAsking();
  };
}

/** Waits for the name of a scanned book, which the service still looks for. */
export function awaitName(visit: Visit, scan: ScanShot): Promise<void> {
  const others = visit.get().sought.filter(({ bookId }) => bookId !== scan.bookId);
  visit.put({ sought: [...others, scan] });
  // The search may have ended already, so its result is checked at once.
  return quietly('scan', tellNames(visit));
}

async function tellNames(visit: Visit): Promise<void> {
  const { shots, sought } = visit.get();
  for (const shot of [...shots.filter(needsUser), ...sought]) {
    const book = await bookOf(visit, shot);
    if (visit.closing) return;
    if (!book) continue;
    if (!isUnidentified(book)) tellName(visit, shot.id, book);
    else if (book.ai_status !== 'pending') tellMiss(visit, shot.id);
  }
}

async function bookOf(visit: Visit, shot: ScanShot): Promise<Book | null> {
  const bookId = placeholderOf(shot);
  return bookId ? getBook(visit.idNow(bookId)) : null;
}

/**
 * True when the shot's book has got its name before the cover was read. Then nothing is left to
 * ask, whatever the cover seems to show.
 */
export async function cameTooLate(visit: Visit, shot: ScanShot): Promise<boolean> {
  const book = await bookOf(visit, shot);
  if (!book || isUnidentified(book)) return false;
  tellName(visit, shot.id, book);
  return true;
}

const without = (scans: ScanShot[], id: string) => scans.filter((scan) => scan.id !== id);

function tellName(visit: Visit, id: string, book: Book): void {
  const { id: placeholder, title: doneLabel } = book;
  const shot = shotById(visit, id);
  // If the cover was photographed to log a reading, the check-in opens, unless the user is busy.
  const isToLog = shot?.intent === 'checkin' && shot.status !== 'done' && !isOccupied(visit);
  endQuestion(visit, placeholder);
  const { sheets, sought } = visit.get();
  visit.put({ sought: without(sought, id) });
  const { naming } = sheets;
  if (naming?.after && naming.after === shot?.isbn) {
    openSheet(visit, 'naming', { ...naming, named: placeholder });
  }
  for (const name of ['candidate', 'matches'] as const) {
    if (sheets[name]?.shotId === id) void closeSheet(visit, name);
  }
  patchShot(visit, id, { status: 'done', doneLabel });
  if (!isToLog) return;
  const finished = { shot, placeholder, closed: Promise.resolve() };
  void quietly('scan', goOnWith(visit, book, finished));
}

function tellMiss(visit: Visit, id: string): void {
  const { sought } = visit.get();
  const scan = sought.find((one) => one.id === id);
  if (!scan) return;
  visit.put({ sought: without(sought, id) });
  noteUnknownScan(visit, { ...scan, wasSought: true });
}
