/*
 * Carries out the user's answer on the "found" sheet. Each function first takes the sheet's state
 * and the shot that its taskId names, since both are needed after the sheet has closed. A
 * confirmed book goes through adoptLookup. A title goes there only for a shot with notThis,
 * directly or by way of the naming sheet; otherwise the shot leaves the queue and the title search
 * opens.
 */
import { adoptLookup } from '../correct/choose-book';
import { settling } from '../shots/settling';
import { removeShot, shotById } from '../visit/queue';
import { closeSheet, openSheet } from '../visit/sheets';
import { type Visit } from '../visit/visit';
import { searchTitle } from './search-title';

/** The user confirms the book that the service has read off the cover. */
export async function confirmFound(visit: Visit): Promise<void> {
  const { found } = visit.get().sheets;
  // After a failed reading the sheet is open with identified set to null, so there is no book to
  // confirm.
  if (!found?.identified) return;
  const shot = shotById(visit, found.taskId);
  const { title, author, publisher, isbn } = found.identified;
  const request = {
    isbn,
    title: title ?? undefined,
    author,
    publisher,
    source: 'cover_ai',
    job_id: found.jobId,
    book_id: found.bookId,
    scan_isbn: shot?.isbn ?? null,
  };
  const closed = closeSheet(visit, 'found');
  await settling(visit, shot, async () => {
    // The sheet starts closing before settling begins, but the adoption waits until it has closed.
    await closed;
    return adoptLookup(visit, request, { notThis: shot?.notThis, place: shot?.place });
  });
}

/** The service has read the cover wrongly: the user types the title. */
export async function typeFoundTitle(visit: Visit): Promise<void> {
  const { found } = visit.get().sheets;
  if (!found) return;
  const shot = shotById(visit, found.taskId);
  await closeSheet(visit, 'found');
  // This shot stays in the queue: the naming sheet passes its id on, and submitTitle takes the
  // book's place from it.
  if (shot?.notThis) {
    const { id: shotId, notThis } = shot;
    openSheet(visit, 'naming', { shotId, placeholderId: null, excluded: [], notThis });
    return;
  }
  removeShot(visit, found.taskId);
  const photo = { uri: found.photoUri, jobId: found.jobId };
  searchTitle(visit, { title: shot?.extracted?.title, isbn: shot?.isbn, photo });
}

/** Nothing could be read: the user has typed the title into the sheet itself. */
export async function searchFoundTitle(visit: Visit, title: string): Promise<void> {
  const { found } = visit.get().sheets;
  if (!found) return;
  const shot = shotById(visit, found.taskId);
  const closed = closeSheet(visit, 'found');
  if (shot?.notThis) {
    const { notThis, place } = shot;
    await settling(visit, shot, async () => {
      await closed;
      return adoptLookup(visit, { title, source: 'manual' }, { notThis, place });
    });
    return;
  }
  await closed;
  removeShot(visit, found.taskId);
  searchTitle(visit, {
    title,
    isbn: shot?.isbn,
    photo: { uri: found.photoUri, jobId: found.jobId },
  });
}
