import { isFinal } from '@/api/errors';
import { notify } from '@/capsule';
import { queueLookupAndWatch } from '@/jobs/identify-watch';
import { addScanDraft, type NewScanDraft } from '@/jobs/scan-drafts';
import { currentStrings } from '@/strings';
import { sync } from '@/sync';

import { intentOf, placeholderOf } from './queue';
import { type ScanShot } from './shot';
import { type Visit } from './visit';

/** A cover that the catalogue seems to know waits in the inbox as its first candidate. */
export function matchDraft(visit: Visit, shot: ScanShot): NewScanDraft | null {
  const [found] = shot.candidates;
  if (!found) return null;
  const about = {
    title: found.title,
    author: found.author ?? null,
    publisher: found.publisher ?? null,
    coverUrl: found.cover_url ?? null,
    photoUri: shot.uri,
  };
  if (shot.lookup) {
    const { notThis } = shot;
    return {
      kind: 'lookup',
      viaMatch: true,
      bookId: shot.id,
      ...about,
      extracted: shot.extracted?.title ?? null,
      scanIsbn: notThis ? null : shot.isbn,
      isbn: notThis?.isbn ?? shot.isbn,
      sharedBookId: found.book_id,
      ...correctionOf(visit, shot),
    };
  }
  return {
    kind: 'shelf',
    bookId: found.book_id,
    ...about,
    isbn: found.isbn ?? null,
    placeholderId: placeholderOf(shot) ?? undefined,
    ...(found.claims_volume && { claimsVolume: true, setTitle: found.set_title ?? null }),
    ...intentOf(visit, shot, found.book_id, shot.bookId),
  };
}

const correctionOf = (visit: Visit, { notThis, shotAt }: ScanShot) =>
  notThis && {
    notThis,
    ...(notThis.mode === 'checkin' && {
      intent: 'checkin' as const,
      childId: visit.get().childId,
      scanAt: shotAt,
    }),
  };

/** What waits on a shot's chip, to wait in the inbox instead. */
function draftOf(visit: Visit, shot: ScanShot): NewScanDraft | null {
  const { deepBook, proposal, identified, notThis, jobId } = shot;
  if (shot.status === 'confirm_match') return matchDraft(visit, shot);
  if (shot.status === 'confirm_lookup' && identified?.title) {
    return {
      kind: 'lookup',
      bookId: jobId ?? shot.id,
      title: identified.title,
      author: identified.author ?? null,
      publisher: identified.publisher ?? null,
      coverUrl: null,
      photoUri: shot.uri,
      isbn: notThis?.isbn ?? identified.isbn ?? null,
      extracted: shot.extracted?.title ?? null,
      scanIsbn: notThis ? null : shot.isbn,
      sharedBookId: shot.lookupBookId,
      ...correctionOf(visit, shot),
    };
  }
  if (shot.status !== 'confirm_deep' || !deepBook) return null;
  const found = {
    bookId: deepBook.id,
    title: deepBook.title,
    author: deepBook.author,
    publisher: deepBook.publisher,
    coverUrl: deepBook.cover_url,
    photoUri: shot.uri,
    jobId: jobId ?? undefined,
    ...intentOf(visit, shot, deepBook.id, shot.bookId),
  };
  const placeholderId = placeholderOf(shot) ?? undefined;
  // The proposal's title, author and publisher are laid over the book already.
  if (!proposal) return { kind: 'shelf', ...found, isbn: deepBook.isbn, placeholderId };
  const pubInfo = proposal.pubInfo ?? undefined;
  const isbn = shot.isbn ?? deepBook.isbn;
  return { kind: 'name', ...found, isbn, pubInfo, isToShelve: !placeholderId };
}

const UNDER_WAY = ['queued', 'matching', 'deep', 'handed'];

/** True when the service goes on looking for the book. */
export async function handOff(visit: Visit, shot: ScanShot): Promise<boolean> {
  if (UNDER_WAY.includes(shot.status)) return true;
  if (shot.status === 'unresolved' && shot.bookId) {
    const { isbn } = shot;
    const options = { isbn, ...intentOf(visit, shot, shot.bookId) };
    return queueLookupAndWatch(shot.bookId, options).then(
      ({ queued, reason }) => queued === true || reason === 'running',
      // Without an answer the service is asked again with a later sync.
      (error) => !isFinal(error),
    );
  }
  const draft = draftOf(visit, shot);
  if (draft) await addScanDraft(draft);
  return false;
}

/** The page closes: what is unfinished goes on in the inbox and in the background. */
export async function handOffPending(visit: Visit): Promise<void> {
  const { shots } = visit.get();
  if (!visit.live() || shots.every(({ status }) => status === 'done')) return;
  const handed = await Promise.all(shots.map((shot) => handOff(visit, shot).catch(() => false)));
  if (!visit.live()) return;
  const count = handed.filter(Boolean).length;
  if (count > 0) {
    const { capsule: t } = currentStrings();
    notify(t.scanHandoff(count), { detail: t.scanHandoffDetail, tone: 'info' });
  }
  void sync();
}
