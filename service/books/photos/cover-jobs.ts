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
  ANY_EDITION,
  type Book,
  bookFor,
  getBook,
  insertBook,
  isNameless,
  wireBook,
} from '../catalogue';
import { candidatesFor, titledSo, toCandidate } from './cover-candidates';
import { bookBehind, booksByIsbn, cleanIsbn } from '../find-book';
import { EVERY_ENTRY, mayBeInvented, offered, offersInvented } from '../offered';
import { askOutside } from '../outside/outside-books';
import { isKeptFrom } from '../search/search';
import { onShelf, theBook } from '../shelf';
import { bookOfPrint, findEdition } from './find-printed';
import { booksAtHome } from './home-covers';
import { keepAsCover } from './keep-cover';
import { type PhotoJob, photoJobs } from './photo-jobs';
import { type Print, printOf } from './printed';
import { canRead, readPrint } from './read-print';
import { recognise } from './recognise';

const READING_MS = 8000;
/** The app waits ten minutes, so the service gives up a little earlier. */
const LONGEST_MS = 9 * 60_000;

type Asked = {
  forBookId: string | null;
  proposeOnly: boolean;
  isbn: string | null;
  notThisId: string | null;
};

/** The catalogue's book for an entry or, if the catalogue lacks it, a book with the entry's ISBN. */
const bookOf = (service: Service, familyId: string, entry: Entry): Book | undefined =>
  getBook(service.db, idOf(entry.key)) ?? booksByIsbn(service, familyId, isbnOf(entry))[0];

/**
 * Adds the book that a cover shows. No search finds it before the family has said that it is
 * the right one.
 */
function insertSeen(service: Service, job: PhotoJob<Asked>, print: Print): Book {
  const { familyId: family_id, about, seen } = job;
  const number = about.isbn ?? print.isbn;
  const isbn = number ?? seen.edition ?? null;
  const { title, author, publisher } = print;
  const read = { title: title!, author, publisher, isbn, family_id };
  // Without a number, a cover may be any edition's. The book is marked as such, and gives way to
  // the edition whose barcode is scanned later.
  const book = insertBook(service, { ...read, meta_source: number ? 'cover_ai' : ANY_EDITION });
  askOutside(service, isbn, 'lookup', book.id);
  return book;
}

function resultOf(service: Service, job: PhotoJob<Asked>): CoverJobResult | null {
  const { db } = service;
  const { familyId, about, seen } = job;
  const { forBookId, proposeOnly, isbn, notThisId } = about;
  const { print } = seen;
  if (!print?.title) return null;
  const { title, author, publisher, pages, price, pubdate, translator } = print;
  const known = bookOfPrint(service, familyId, print);
  if (known && known.id === notThisId) return null;
  if (proposeOnly) {
    // If no ISBN is known, the book is added here and marked as any edition. A book with this title
    // that the family scans later takes its place.
    const book = known ?? (isbn || print.isbn ? null : insertSeen(service, job, print));
    const identified = { title, author, publisher, isbn: print.isbn ?? book?.isbn ?? null };
    return { identified, book_id: book?.id ?? null };
  }
  // The book that was asked about may have become another one while the cover was read.
  const asked = forBookId ? getBook(db, bookBehind(service, familyId, forBookId)) : undefined;
  const unnamed = [asked, known].find((book) => book && isNameless(book));
  // A model that can't read a cover names a famous book. So without a printed number, the
  // family is asked.
  const isSure = Boolean(print.isbn);
  const read = {
    title,
    confidence: isSure ? 'high' : null,
    library_candidates: known
      ? candidatesFor(service, familyId, known, Boolean(unnamed) || !isSure)
      : [],
  };
  if (unnamed) {
    const pubInfo = { pages, price, pubdate, translator };
    return { ...read, book_id: unnamed.id, proposal: { title, author, publisher, pubInfo } };
  }
  const book = known ?? insertSeen(service, job, print);
  return { ...read, book_id: book.id, book: wireBook(book) };
}

/**
 * Reads a cover, and takes the names from Open Library if it has the book: a cover has its title in
 * capitals, and much else around it.
 */
async function readCover(service: Service, { familyId }: PhotoJob<Asked>, photos: Buffer[]) {
  const print = await readPrint(service, familyId, photos, 'cover');
  const edition = print && !print.isbn && (await findEdition(service, familyId, print));
  if (!edition) return { print };
  const { isbn, ...told } = edition;
  return { print: { ...print, ...told }, edition: isbn };
}

/** How many covers are kept after a comparison, of all families. */
const MOST_COMPARED = 30;

const covers = photoJobs('cover', {
  ms: READING_MS,
  longest: LONGEST_MS,
  read: readCover,
  end: (service, job: PhotoJob<Asked>): Read => {
    const result = resultOf(service, job);
    return result
      ? { status: 'done', result }
      : { status: 'failed', error_code: whyNot(service, job) };
  },
});
export const COVER_ENDINGS = covers.endings;

type Read = Omit<CoverJob, 'job_id'>;

function whyNot(service: Service, { seen, about }: PhotoJob<Asked>): string {
  if (seen.unread === 'busy') return 'cover_ai_busy';
  const isbn = about.isbn ?? getBook(service.db, about.forBookId ?? '')?.isbn ?? null;
  const isReal = isbn ? !mayBeInvented(service, { isbn }) : !offersInvented(service);
  // Without a model that sees, the service can't read the cover of a real book, and another photo
  // wouldn't help.
  const isUnread = seen.unread === 'nobody' && !seen.unclear && isReal;
  return isUnread ? 'cover_unread' : 'cover_not_recognized';
}

const wireJob = ({ id, answer }: PhotoJob<Asked, Read>): CoverJob => ({
  job_id: id,
  ...(answer ?? { status: 'running' }),
});

/** The photo by which a book was recognised becomes its cover for this family, if it has none. */
export function keepJobPhoto(
  service: Service,
  who: Member,
  book: Book,
  jobId: string,
): string | null {
  const job = jobId ? covers.all(service, who).find(({ id }) => id === jobId) : null;
  const { photo } = job?.seen ?? {};
  return photo && keepAsCover(service, who, book, photo) ? photo : null;
}

/** Recognises books by photos of their covers. */
export function coverRoutes({ member }: Callers, service: Service): void {
  const { db } = service;
  void covers.goOn(service);

  /** The id of the book that a request names. Null if the phone hasn't sent that book yet. */
  const idOfBook = ({ familyId }: Member, body: Fields, name: string) =>
    bookFor(db, familyId, bookBehind(service, familyId, body.text(name, 64)))?.id ?? null;

  /**
   * The covers that were compared last, by family and hash. If no book was found, the phone asks
   * next to have its cover read, and needn't send it again.
   */
  const compared = new Map<string, Buffer>();
  const hashOf = (sent: unknown) => createHash('sha256').update(String(sent)).digest('hex');

  member.upload<CoverJob>('/books/identify-cover', async ({ who, body }) => {
    const sent = body.raw('image_base64');
    const sha = sent ? hashOf(sent) : body.required('image_sha', 64);
    const kept = compared.get(who.familyId + sha);
    compared.delete(who.familyId + sha);
    const isbn = cleanIsbn(body.text('isbn', 40));
    const asked: Asked = {
      forBookId: idOfBook(who, body, 'for_book_id'),
      proposeOnly: body.flag('propose_only'),
      isbn,
      notThisId: idOfBook(who, body, 'not_book_id'),
    };
    const known = covers.find(service, who, asked, sha);
    // Somebody who sends a photo again after a failure wants it looked at again.
    const isNew = sent || kept;
    if (known && !(isNew && known.answer?.status === 'failed')) return wireJob(known);
    if (!isNew) throw missing('cover_photo_lost');

    const image = kept ?? (await readImage(who, body));
    const { unclear, ...seen } = await recognise(service, image);
    const title = body.text('hint_title', 300);
    const entry =
      seen.entry ??
      (unclear
        ? null
        : offered(service, EVERY_ENTRY).find(
            (one) => one.title === title || (isbn && isbnOf(one) === isbn),
          ));
    const photo = await savePhoto(service, 'covers', who.familyId, image, 900);
    const first = { unclear, photo, print: entry && printOf(entry) };
    const isRead = !entry && !unclear && canRead(service, 'cover');
    return wireJob(covers.start(service, who, asked, sha, first, isRead ? [image] : []));
  });

  member.get<CoverJob>('/books/cover-jobs/:id', ({ who, param }) =>
    wireJob(covers.get(service, who, param('id'))),
  );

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
    const sent = body.raw('image_base64');
    const image = sent ? await readImage(who, body) : null;
    const seen = image && (await recognise(service, image));
    if (image) {
      compared.set(familyId + hashOf(sent), image);
      if (compared.size > MOST_COMPARED) compared.delete(compared.keys().next().value!);
    }
    const setId = idOfBook(who, body, 'parent_id');
    const alike = [
      ...(seen ? await booksAtHome(service, familyId, seen) : []),
      ...(seen?.similar ?? []).flatMap((entry) => bookOf(service, familyId, entry) ?? []),
      ...titledSo(db, familyId, body.text('title', 300)),
    ];
    const books = [...new Map(alike.map((book) => [book.id, book])).values()]
      .filter((book) => !isNameless(book) && !isKeptFrom(service, who, book))
      .filter((book) => !setId || book.parent_id === setId)
      .filter(({ id }) => body.text('scope', 20) !== 'shelf' || onShelf(db, familyId, id));
    const shown = seen?.entry ? (bookOf(service, who.familyId, seen.entry) ?? null) : null;
    const read = seen?.entry && { title: seen.entry.title, author: seen.entry.author };
    return {
      candidates: books.map((book) => toCandidate(service, who.familyId, book, shown)),
      extracted: read ?? null,
    };
  });
}
