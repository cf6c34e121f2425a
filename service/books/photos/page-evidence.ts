/*
 * Turns photos of a book's pages, of a list of volumes or of a box into a job whose outcome the
 * phone can ask for later. The upload first compares the photos with known covers; what that shows
 * goes into the job as its first sight, and the photos are handed over for reading only if no
 * known book was recognised. The `read` step then gets the print or a judgement, and `end` lets
 * `findingOf` apply it and settles the sender's contribution. `wireJob` shapes the answer for the
 * upload and for both queries.
 */
import { createHash } from 'node:crypto';

import { type PageEvidenceJob } from '@/api/wire/scanning';

import { insightOf } from '../../catalogue/books';
import { type Callers, type Member } from '../../core/callers';
import { type Fields } from '../../core/fields';
import { readImages, savePhoto } from '../../core/photos';
import { Refusal } from '../../core/refusal';
import { type Service } from '../../core/service';
import { type Book, insightIn, isNameless } from '../catalogue';
import { bookBehind } from '../find-book';
import { contribute, settleContribution } from '../ledger';
import { theBook } from '../shelf';
import { judgePages } from './judge-pages';
import { type Asked, bookOf, findingOf, proposalOf, PURPOSES } from './page-findings';
import { type PhotoJob, photoJobs, type Sight } from './photo-jobs';
import { boxPrintOf, entryOf, printOf } from './printed';
import { canRead, readPrint, type Shown } from './read-print';
import { recognise } from './recognise';
import { straightenCover } from './straighten-cover';

const READING_MS = 15_000;
/** The app waits eight minutes, so the service gives up a little earlier. */
const LONGEST_MS = 7 * 60_000;
const MOST_PAGES = 10;

type Read = Partial<PageEvidenceJob> & { status: string };

/**
 * The photos of a request, each compared with the known covers. `sha` tells when the same
 * photos are sent again.
 */
export async function lookAtPhotos(
  service: Service,
  who: Member,
  body: Fields,
  tooMany: (most: number) => Refusal,
  most: number,
) {
  const sent = await readImages(who, body);
  if (sent.length > most) throw tooMany(most);
  // The hash covers the photos in the order they were sent and before the cover is straightened.
  // So the same photos with other corners keep their `sha`, but in another order they get a new
  // one.
  const hash = createHash('sha256');
  sent.forEach((image) => hash.update(image));
  // The app sends the cover first. No other photo has corners.
  const [quad] = [body.raw('quads')].flat();
  const images = [await straightenCover(sent[0], quad), ...sent.slice(1)];
  const shown = await Promise.all(images.map((image) => recognise(service, image)));
  const at = shown.findIndex(({ entry }) => entry);
  const unclear = shown.every((photo) => photo.unclear);
  return { sha: hash.digest('hex'), images, unclear, entry: shown[at]?.entry ?? null, at };
}

/** What the photos show, in the words of `readPrint`. */
const shownOf = (purpose: Asked['purpose']): Shown => (purpose ? 'box' : 'pages');

const pages = photoJobs('pages', {
  ms: READING_MS,
  longest: LONGEST_MS,
  // A nameless book is read for its name, and its pages aren't judged in the same job. Which of
  // the two happens depends on the book as it is when the reading starts, not as it was at the
  // upload.
  read: async (service, job: PhotoJob<Asked>, photos) => {
    const { purpose } = job.about;
    const book = bookOf(service, job);
    if (purpose || isNameless(book)) {
      return { print: await readPrint(service, job.familyId, photos, shownOf(purpose)) };
    }
    return { judged: await judgePages(service, job.familyId, book, photos) };
  },
  // `findingOf` doesn't just look: it may store a cover or an evaluation before it answers. If it
  // returns null, the job has failed, and the contribution is settled as rejected under the same
  // job id.
  end: (service, job): Read => {
    const found = findingOf(service, job);
    const outcome = found ? 'effective' : 'rejected';
    settleContribution(service, 'page_evidence', job.id, outcome, found ? null : 'unusable');
    return found ? { ...found, status: 'done' } : { status: 'failed' };
  },
});
export const PAGE_ENDINGS = pages.endings;

/**
 * A job keeps the book id it was started with. After a merge that id is out of date, so it is
 * resolved before it is compared.
 */
const jobsFor = (service: Service, who: Member, { id }: Book) =>
  pages
    .all(service, who)
    .filter(({ about }) => bookBehind(service, who.familyId, about.bookId) === id);

/** What is printed on a photographed box about the set that the book comes in. */
export function boxOf(service: Service, who: Member, book: Book) {
  // Only a finding for the purpose "box" has the key `box`, so running and failed jobs are passed
  // over, as are lists of volumes.
  const job = jobsFor(service, who, book).find(({ answer }) => answer && 'box' in answer);
  const print = job?.seen.print;
  return print ? { title: print.title, volumes: print.volumes.map(({ title }) => title) } : null;
}

/** Shown when the photos weren't read. Other pages or more light wouldn't help then. */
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
  // The order of the spreads matters, since a later one replaces what an earlier one set. A stored
  // proposal of two volumes is worked out again here: if a set has got one of them since, one is
  // left to add, and if it has got both, the proposal becomes null.
  return {
    job_id: id,
    purpose: about.purpose,
    mine: job.userId === userId,
    ...(answer ?? { status: 'running' }),
    ...(answer?.status === 'failed' && seen.unread && { error: UNREAD[seen.unread][lang] }),
    // The set may have got some of the proposed volumes since.
    ...(answer?.set_proposal && { set_proposal: proposalOf(service, job) }),
  };
}

type PageEvidenceList = { items: PageEvidenceJob[]; eligible: boolean };

/** Photographed pages: they give a book its name, or a new evaluation. */
export function pageEvidenceRoutes({ member }: Callers, service: Service): void {
  void pages.goOn(service);
  member.upload<PageEvidenceJob>('/books/:id/page-evidence', async ({ who, param, body, lang }) => {
    const book = theBook(service, who, param('id'));
    const purpose = PURPOSES.find((one) => one === body.text('purpose', 20)) ?? null;
    const tooMany = (max: number) => new Refusal(413, 'too_many_photos', { max });
    const photos = await lookAtPhotos(service, who, body, tooMany, MOST_PAGES);
    const { sha, images, unclear } = photos;
    const about = { bookId: book.id, purpose };
    const entry = entryOf(book, photos.entry?.key ?? null, purpose !== null);
    const isRead = !entry && !unclear && canRead(service, shownOf(purpose));
    // Of several photos that are to name a book, the app sends the cover first.
    const coverAt = entry ? photos.at : images.length > 1 ? 0 : -1;
    // With -1 there is no cover: `images[-1]` is undefined. That is the case for a single photo
    // that matched no known book, while of three such photos the first is taken, and a recognised
    // one is taken wherever it stands.
    const cover = images[coverAt];
    const isWanted = cover && (entry || isRead) && !purpose && isNameless(book) && !book.cover_url;
    // When the same photos already led to a finished job, the cover isn't saved a second time. A
    // failed job doesn't count as finished, so sending its photos again does save it.
    const isNew = pages.find(service, who, about, sha)?.answer?.status !== 'done';
    const first: Sight = {
      unclear,
      ...(entry && { print: (purpose ? boxPrintOf : printOf)(entry), insight: insightOf(entry) }),
      ...(isWanted &&
        isNew && { photo: await savePhoto(service, 'covers', who.familyId, cover, 900) }),
    };
    // Without images to read, the job has only `first` to go by, as when the book was recognised
    // or every photo was unclear.
    const job = pages.start(service, who, about, sha, first, isRead ? images : []);
    const given = { bookId: book.id, about: job.id, status: 'pending' } as const;
    // A job that already has its answer has been through `end`, which is what settles a
    // contribution, so a pending one is opened only for a job that still runs.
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
    // More pages are welcome while the evaluation rests on little or is missing altogether; once
    // its level is "pages", this is false.
    const eligible = ['thin', 'none', null].includes(evidence);
    return { items: jobs.map((job) => wireJob(service, who, lang, job)), eligible };
  });
}
