import { createHash } from 'node:crypto';

import { type ProposalAnswer, type ProposalScan } from '@/api/wire/contributions';

import { mayAsk } from '../../core/ask-model';
import { type Callers, type Member } from '../../core/callers';
import { type Fields } from '../../core/fields';
import { startLater } from '../../core/later';
import { readImages } from '../../core/photos';
import { missing } from '../../core/refusal';
import { newId, type Service } from '../../core/service';
import { type Book, isNameless } from '../catalogue';
import { contribute } from '../ledger';
import { entryOf } from '../photos/printed';
import { canRead } from '../photos/read-print';
import { recognise } from '../photos/recognise';
import { theBook } from '../shelf';
import { believeAtOnce, copyrightPages, leaveUnread } from './corrections';
import { type Correction, dataOf, getReport, nameIn, takeReport } from './report-rows';
import { REVIEW_MS } from './review';

const CHECKING_MS = 20_000;

export function correctionItems(service: Service, id: string): Correction['items'] {
  const report = getReport(service, id);
  return report ? dataOf<Correction>(report).items : [];
}

/** What families say about the data that is printed in a book, and the photos of its copyright page. */
export function correctionRoutes({ member }: Callers, service: Service): void {
  const { db } = service;
  void copyrightPages.goOn(service);

  const read = (who: Member, reportId: string, photos: Buffer[]) => {
    if (!canRead(service, 'pages')) return leaveUnread(service, reportId, 'unread');
    if (!mayAsk(service, who.familyId, 'photo')) return leaveUnread(service, reportId, 'used_up');
    copyrightPages.start(service, who, { reportId }, reportId, { unclear: false }, photos);
  };

  /** Takes photographed pages that are to be compared with all that is known of the book. */
  const scan = async (who: Member, book: Book, name: string, photos: Buffer[], shas: string[]) => {
    const seen = await Promise.all(photos.map((photo) => recognise(service, photo)));
    const expected = entryOf(book, null);
    // Only checked for invented books: any page of a real one may look a little like a known cover.
    const other = expected && seen.find(({ entry }) => entry && entry !== expected);
    const outcome = seen.every(({ unclear }) => unclear) ? 'unreadable' : other && 'other_book';
    const kept = {
      name,
      bookId: book.id,
      data: { status: 'checking', outcome, nameless: isNameless(book) },
    };
    return db.transaction(() => {
      const { report, isNew } = takeReport(service, who, 'scan', shas.join(), kept);
      if (isNew && !outcome && !expected) read(who, report.id, photos);
      else if (isNew) startLater(service, 'proposal-scan', report.id, CHECKING_MS);
      return { scan_id: report.id, status: 'checking' };
    });
  };

  /** Takes a correction of single fields, and returns its id. */
  const correct = (who: Member, book: Book, body: Fields, photos: Buffer[], shas: string[]) => {
    const values = Object.entries(Object(body.raw('values')) as Record<string, unknown>)
      .filter((pair): pair is [string, string] => typeof pair[1] === 'string' && pair[1] !== '')
      .slice(0, 20);
    const toRead = body.texts('read_fields').filter((name) => !values.some(([f]) => f === name));
    const items = [...values, ...toRead.map((field) => [field, null] as const)].map(
      ([field, value]) => ({
        id: newId(service),
        status: 'open',
        field: field.slice(0, 40),
        value: value?.slice(0, 300) ?? null,
        reads: value === null,
      }),
    );
    const note = body.textOrNull('note');
    const kept = {
      name: nameIn(body),
      bookId: book.id,
      data: { note, items, nameless: isNameless(book) },
    };
    const sent = { values, toRead, note, shas };
    const { report, isNew } = takeReport(service, who, 'correction', sent, kept);
    if (!isNew) return report.id;
    startLater(service, 'correction-review', report.id, REVIEW_MS);
    for (const { id: about, field } of items) {
      const given = { bookId: book.id, about, batchId: report.id, detail: { field } };
      contribute(service, who, 'proposal', { ...given, status: 'pending' });
    }
    // The copyright page of an invented book is known, and needs no reading.
    if (photos.length > 0 && !entryOf(book, null)) read(who, report.id, photos);
    else {
      if (photos.length > 0) startLater(service, 'correction', report.id, CHECKING_MS);
      believeAtOnce(service, report);
    }
    return report.id;
  };

  member.upload<ProposalAnswer>('/books/:id/proposals', async ({ who, param, body }) => {
    const book = theBook(service, who, param('id'));
    const hasPhotos = body.has('evidence_images_base64');
    const photos = hasPhotos ? await readImages(who, body, 'evidence_images_base64') : [];
    const shas = photos.map((photo) => createHash('sha256').update(photo).digest('hex'));
    if (hasPhotos && body.flag('read_all')) return scan(who, book, nameIn(body), photos, shas);
    const id = db.transaction(() => correct(who, book, body, photos, shas));
    const items = correctionItems(service, id);
    const adopted = items.filter(({ status }) => status === 'adopted').length;
    const isDone = adopted === items.length;
    // With photos, the phone hears of all items together once they are read, even of those
    // already decided.
    const tell = (status: string) => (hasPhotos && !isDone ? 'checking' : status);
    return {
      status: tell(isDone ? 'adopted' : adopted > 0 ? 'partial' : 'open'),
      items: items.map((item) => ({ status: tell(item.status), proposal_id: item.id })),
    };
  });

  member.get<ProposalScan>('/books/:id/proposal-scans/:scan', ({ who, param }) => {
    const report = getReport(service, param('scan'));
    if (report?.user_id !== who.userId) throw missing('job_not_found');
    const read = dataOf<ProposalScan>(report);
    return read.status === 'checking' ? { status: 'checking' } : read;
  });
}
