import { createHash } from 'node:crypto';

import { type CoverJob, type CoverJobResult, type CoverMatch } from '@/api/wire/scanning';

import { idOf, isbnOf } from '../../catalogue/books';
import { type Entry } from '../../catalogue/entry';
import { type Callers, type Member } from '../../core/callers';
import { type Fields } from '../../core/fields';
import { readImage, savePhoto } from '../../core/photos';
import { missing } from '../../core/refusal';
import { type Service } from '../../core/service';
import {
  type Book,
  bookFor,
  getBook,
  insertBook,
  isNameless,
  updateBook,
  wireBook,
} from '../catalogue';
import { candidatesFor, titledSo, toCandidate } from './cover-candidates';
import { bookBehind, booksByIsbn } from '../find-book';
import { booksAtHome } from './home-covers';
import { contribute } from '../ledger';
import { type PhotoJob, photoJobs } from './photo-jobs';
import { EVERY_ENTRY, offered, offersInvented } from '../offered';
import { recognise } from './recognise';
import { onShelf, theBook } from '../shelf';

const READING_MS = 8000;

type Asked = {
  forBookId: string | null;
  proposeOnly: boolean;
  isbn: string | null;
  notThisId: string | null;
};

/** The catalogue's book for an entry, or the one that the family has brought in by itself. */
const bookOf = (service: Service, familyId: string, entry: Entry): Book | undefined =>
  getBook(service.db, idOf(entry.key)) ?? booksByIsbn(service, familyId, isbnOf(entry))[0];

const readOff = ({ title, author, publisher }: Entry) => ({ title, author, publisher });

function resultOf(service: Service, job: PhotoJob<Asked>): CoverJobResult | null {
  const { familyId, about, seen } = job;
  const { forBookId, proposeOnly, isbn, notThisId } = about;
  const entry = EVERY_ENTRY.find(({ key }) => key === seen.key);
  const known = entry && bookOf(service, familyId, entry);
  if (!entry || (notThisId && known?.id === notThisId)) return null;
  if (proposeOnly) {
    const identified = { ...readOff(entry), isbn: isbnOf(entry) };
    return { identified, book_id: known?.id ?? null };
  }
  const asked = forBookId ? getBook(service.db, forBookId) : undefined;
  const unnamed = [asked, known].find((book) => book && isNameless(book));
  const read = {
    title: entry.title,
    confidence: 'high',
    library_candidates: known ? candidatesFor(service, familyId, known, Boolean(unnamed)) : [],
  };
  if (unnamed) {
    const { pages, price, published: pubdate, translator = null } = entry;
    const proposal = { ...readOff(entry), pubInfo: { pages, price, pubdate, translator } };
    return { ...read, book_id: unnamed.id, proposal };
  }
  const own = { ...readOff(entry), family_id: familyId, isbn: isbn ?? isbnOf(entry) };
  const book = known ?? insertBook(service, { ...own, meta_source: 'cover_ai' });
  return { ...read, book_id: book.id, book: wireBook(book) };
}

type Read = Omit<CoverJob, 'job_id'>;

const covers = photoJobs('cover', READING_MS, (service, job: PhotoJob<Asked>): Read => {
  const result = resultOf(service, job);
  if (result) return { status: 'done', result };
  // Among real books, the family's own covers were all that could be compared.
  const isUnread = !job.seen.unclear && !offersInvented(service);
  return { status: 'failed', error_code: isUnread ? 'cover_unread' : 'cover_not_recognized' };
});
export const COVER_ENDINGS = covers.endings;

const wireJob = ({ id, answer }: PhotoJob<Asked, Read>): CoverJob => ({
  job_id: id,
  ...(answer ?? { status: 'running' }),
});

/** The photo by which a book was known becomes its cover, where it is a family's own one without any. */
export function keepJobPhoto(
  service: Service,
  who: Member,
  { id, cover_url, family_id }: Book,
  jobId: string,
): string | null {
  if (!jobId || cover_url || family_id !== who.familyId) return null;
  const photo = covers.all(service, who).find((job) => job.id === jobId)?.seen.photo;
  if (!photo) return null;
  updateBook(service.db, id, { cover_url: photo });
  contribute(service, who, 'cover_shared', { bookId: id });
  return photo;
}

/** Knowing a book by a photo of its cover. */
export function coverRoutes({ member }: Callers, service: Service): void {
  const { db } = service;
  /** A phone may name a book that it has not brought here yet. */
  const idOfBook = ({ familyId }: Member, body: Fields, name: string) =>
    bookFor(db, familyId, bookBehind(service, familyId, body.text(name, 64)))?.id ?? null;

  member.upload<CoverJob>('/books/identify-cover', async ({ who, body }) => {
    const sent = body.raw('image_base64');
    const sha = sent
      ? createHash('sha256').update(String(sent)).digest('hex')
      : body.required('image_sha', 64);
    const isbn = body.textOrNull('isbn', 40);
    const asked: Asked = {
      forBookId: idOfBook(who, body, 'for_book_id'),
      proposeOnly: body.flag('propose_only'),
      isbn,
      notThisId: idOfBook(who, body, 'not_book_id'),
    };
    const known = covers.find(service, who, asked, sha);
    if (known) return wireJob(known);
    if (!sent) throw missing('cover_photo_lost');

    const image = await readImage(who, body);
    const seen = await recognise(service, image);
    const title = body.text('hint_title', 300);
    const entry =
      seen.entry ??
      (seen.unclear
        ? null
        : offered(service, EVERY_ENTRY).find(
            (one) => one.title === title || (isbn && isbnOf(one) === isbn),
          ));
    const photo = await savePhoto(service, 'covers', who.familyId, image, 900);
    const first = { key: entry?.key ?? null, unclear: seen.unclear, photo };
    return wireJob(covers.start(service, who, asked, sha, first));
  });

  member.get<CoverJob>('/books/cover-jobs/:id', ({ who, param }) =>
    wireJob(covers.get(service, who, param('id'))),
  );

  /** The photo becomes the cover of a family's own book that has none. */
  member.post<{ saved: boolean; cover_url: string | null }>(
    '/books/:id/cover-job-photo',
    ({ who, param, body }) => {
      const book = theBook(service, who, param('id'));
      const jobId = body.required('job_id', 64);
      const { photo } = covers.get(service, who, jobId).seen;
      return { saved: !!photo, cover_url: keepJobPhoto(service, who, book, jobId) };
    },
  );

  member.upload<CoverMatch>('/books/cover-match', async ({ who, body }) => {
    const { familyId } = who;
    const seen = body.raw('image_base64')
      ? await recognise(service, await readImage(who, body))
      : null;
    const setId = idOfBook(who, body, 'parent_id');
    const alike = [
      ...(seen ? await booksAtHome(service, familyId, seen) : []),
      ...(seen?.similar ?? []).flatMap((entry) => bookOf(service, familyId, entry) ?? []),
      ...titledSo(db, familyId, body.text('title', 300)),
    ];
    const books = [...new Map(alike.map((book) => [book.id, book])).values()]
      .filter((book) => !isNameless(book) && (!setId || book.parent_id === setId))
      .filter(({ id }) => body.text('scope', 20) !== 'shelf' || onShelf(db, familyId, id));
    const shown = seen?.entry ? (bookOf(service, who.familyId, seen.entry) ?? null) : null;
    const read = seen?.entry && { title: seen.entry.title, author: seen.entry.author };
    return {
      candidates: books.map((book) => toCandidate(service, who.familyId, book, shown)),
      extracted: read ?? null,
    };
  });
}
