import { createHash } from 'node:crypto';

import { type PageEvidenceJob, type SetProposal } from '@/api/wire/scanning';

import { insightOf } from '../../catalogue/books';
import { type Callers, type Member } from '../../core/callers';
import { type Fields } from '../../core/fields';
import { readImages, savePhoto } from '../../core/photos';
import { Refusal } from '../../core/refusal';
import { localTime, type Service } from '../../core/service';
import { type Book, getBook, insightIn, isNameless, updateBook } from '../catalogue';
import { startEvaluation } from '../evaluation/evaluation';
import { bookBehind } from '../find-book';
import { contribute, settleContribution } from '../ledger';
import { theBook } from '../shelf';
import { keepAsCover } from './keep-cover';
import { type PhotoJob, photoJobs, type Sight } from './photo-jobs';
import { boxPrintOf, entryOf, printOf } from './printed';
import { canRead, readPrint, type Shown } from './read-print';
import { recognise } from './recognise';
import { notListed } from './set-entries';
import { cornersOf, straightenCover } from './straighten-cover';

const READING_MS = 15_000;
/** The app waits eight minutes. */
const LONGEST_MS = 7 * 60_000;
const MOST_PAGES = 10;
const PURPOSES = ['catalog', 'box'] as const;

type Asked = { bookId: string; purpose: (typeof PURPOSES)[number] | null };
type Read = Partial<PageEvidenceJob> & { status: string };

/** Photos as a request brings them, each looked at; `sha` knows them again. */
export async function lookAtPhotos(
  service: Service,
  who: Member,
  body: Fields,
  tooMany: (most: number) => Refusal,
  most: number,
) {
  const images = await readImages(who, body);
  if (images.length > most) throw tooMany(most);
  const hash = createHash('sha256');
  images.forEach((image) => hash.update(image));
  const shown = await Promise.all(images.map((image) => recognise(service, image)));
  const at = shown.findIndex(({ entry }) => entry);
  const unclear = shown.every((photo) => photo.unclear);
  return { sha: hash.digest('hex'), images, unclear, entry: shown[at]?.entry ?? null, at };
}

/** It may have become another one while its pages were read. */
const bookOf = (service: Service, { familyId, about }: PhotoJob<Asked>) =>
  getBook(service.db, bookBehind(service, familyId, about.bookId))!;

/** A book becomes a set only by several volumes. */
const fewestFor = ({ kind }: Book) => (kind === 'set' ? 1 : 2);

/** The volumes that are listed on the photos, and that the book has yet to get. */
function proposalOf(service: Service, job: PhotoJob<Asked>): SetProposal | null {
  const book = bookOf(service, job);
  const volumes = notListed(service, job.familyId, book, job.seen.print?.volumes ?? []);
  if (book.kind === 'volume' || volumes.length < fewestFor(book)) return null;
  return { action: book.kind === 'set' ? 'add' : 'split', volumes, count: volumes.length };
}

/** What the photos say; null when they say nothing. */
function read(service: Service, job: PhotoJob<Asked>): Partial<PageEvidenceJob> | null {
  const { familyId, about, seen } = job;
  const { print, photo } = seen;
  if (seen.unclear || !print) return null;
  const book = bookOf(service, job);
  if (about.purpose) {
    if (print.volumes.length < fewestFor(book)) return null;
    if (about.purpose === 'box') return { listing_only: true, box: true };
    return { listing_only: true, set_proposal: proposalOf(service, job) };
  }
  if (isNameless(book)) {
    if (!print.title) return null;
    const { title, author, publisher, pages, price, pubdate, translator } = print;
    if (photo) keepAsCover(service, familyId, book, photo);
    const naming = { title, author, publisher, pages, price, pubdate, translator, producer: null };
    return { naming };
  }
  const insight = insightIn(book) ?? seen.insight;
  const waiting = insight && JSON.stringify({ ...insight, evidence_level: 'pages' });
  updateBook(service.db, book.id, { waiting, ai_status: 'none' });
  startEvaluation(service, book.id);
  return { my_reports: noteReevaluated(service, job) };
}

/** Whoever had doubts about the evaluation sees that it was made anew. */
function noteReevaluated({ db, now }: Service, { userId, about }: PhotoJob<Asked>): boolean {
  const changed = db.run(
    `UPDATE user_reports SET data = json_set(data, '$.reevaluated_at', ?)
     WHERE user_id = ? AND book_id = ? AND kind = 'report'`,
    localTime(now()),
    userId,
    about.bookId,
  );
  return changed > 0;
}

/** What is photographed of a book, as its reader is told. */
const shownOf = (book: Book, purpose: Asked['purpose']): Shown | null =>
  purpose ? 'box' : isNameless(book) ? 'pages' : null;

const pages = photoJobs('pages', {
  ms: READING_MS,
  longest: LONGEST_MS,
  read: async (service, job: PhotoJob<Asked>, photos) => {
    const shown = shownOf(bookOf(service, job), job.about.purpose);
    return { print: shown && (await readPrint(service, job.familyId, photos, shown)) };
  },
  end: (service, job): Read => {
    const found = read(service, job);
    const outcome = found ? 'effective' : 'rejected';
    settleContribution(service, 'page_evidence', job.id, outcome, found ? null : 'unusable');
    return found ? { ...found, status: 'done' } : { status: 'failed' };
  },
});
export const PAGE_ENDINGS = pages.endings;

const jobsFor = (service: Service, who: Member, { id }: Book) =>
  pages
    .all(service, who)
    .filter(({ about }) => bookBehind(service, who.familyId, about.bookId) === id);

/** What a photographed box told of the set that the book comes in. */
export function boxOf(service: Service, who: Member, book: Book) {
  const job = jobsFor(service, who, book).find(({ answer }) => answer && 'box' in answer);
  const print = job?.seen.print;
  return print ? { title: print.title, volumes: print.volumes.map(({ title }) => title) } : null;
}

/** Where nobody reads, neither other pages nor more light would help. */
const UNREAD = {
  nobody: {
    zh: '这个服务读不了照片上的字，重拍也一样',
    en: 'This service can’t read the text in photos, so new ones won’t help',
  },
  busy: {
    zh: 'AI 这会儿有点忙，没来得及读，过一两分钟再试一次',
    en: 'The AI was too busy to read them. Try again in a minute or two',
  },
};

function wireJob(
  service: Service,
  { userId }: Member,
  lang: 'zh' | 'en',
  job: PhotoJob<Asked, Read>,
) {
  const { id, about, seen, answer } = job;
  return {
    job_id: id,
    purpose: about.purpose,
    mine: job.userId === userId,
    ...(answer ?? { status: 'running' }),
    ...(answer?.status === 'failed' && seen.unread && { error: UNREAD[seen.unread][lang] }),
    // The set may have got them since.
    ...(answer?.set_proposal && { set_proposal: proposalOf(service, job) }),
  };
}

type PageEvidenceList = { items: PageEvidenceJob[]; eligible: boolean };

/** Photographed pages: a book is known, or evaluated anew, by what stands in it. */
export function pageEvidenceRoutes({ member }: Callers, service: Service): void {
  void pages.goOn(service);
  const keepCover = async (who: Member, image: Buffer, quad: unknown) => {
    const cover = await straightenCover(image, cornersOf(quad));
    return savePhoto(service, 'covers', who.familyId, cover, 900);
  };
  member.upload<PageEvidenceJob>('/books/:id/page-evidence', async ({ who, param, body, lang }) => {
    const book = theBook(service, who, param('id'));
    const purpose = PURPOSES.find((one) => one === body.text('purpose', 20)) ?? null;
    const tooMany = (max: number) => new Refusal(413, 'too_many_photos', { max });
    const photos = await lookAtPhotos(service, who, body, tooMany, MOST_PAGES);
    const { sha, images, unclear } = photos;
    const about = { bookId: book.id, purpose };
    const entry = entryOf(book, photos.entry?.key ?? null, purpose !== null);
    const shown = shownOf(book, purpose);
    const isRead = !entry && !unclear && shown && canRead(service, shown);
    // The app sends the cover before the copyright page.
    const coverAt = entry ? photos.at : images.length > 1 ? 0 : -1;
    const cover = images[coverAt];
    const isWanted = cover && (entry || isRead) && !purpose && isNameless(book) && !book.cover_url;
    const isNew = pages.find(service, who, about, sha)?.answer?.status !== 'done';
    const quad = [body.raw('quads')].flat()[coverAt];
    const first: Sight = {
      unclear,
      ...(entry && { print: (purpose ? boxPrintOf : printOf)(entry), insight: insightOf(entry) }),
      ...(isWanted && isNew && { photo: await keepCover(who, cover, quad) }),
    };
    const job = pages.start(service, who, about, sha, first, isRead ? images : []);
    const given = { bookId: book.id, about: job.id, status: 'pending' } as const;
    if (!job.answer) contribute(service, who, 'page_evidence', given);
    return wireJob(service, who, lang, job);
  });

  member.get<PageEvidenceJob>('/books/page-evidence/:id', ({ who, param, lang }) =>
    wireJob(service, who, lang, pages.get(service, who, param('id'))),
  );

  member.get<PageEvidenceList>('/books/:id/page-evidence', ({ who, param, lang }) => {
    const book = theBook(service, who, param('id'));
    const jobs = jobsFor(service, who, book);
    const evidence = insightIn(book)?.evidence_level ?? null;
    const eligible = !isNameless(book) && ['thin', 'none', null].includes(evidence);
    return { items: jobs.map((job) => wireJob(service, who, lang, job)), eligible };
  });
}
