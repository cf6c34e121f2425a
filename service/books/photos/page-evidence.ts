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
import { contribute, settleContribution } from '../ledger';
import { type PhotoJob, photoJobs } from './photo-jobs';
import { EVERY_ENTRY } from '../offered';
import { entryOf, volumesIn } from './printed';
import { recognise } from './recognise';
import { lackingVolumes } from './set-entries';
import { theBook } from '../shelf';
import { cornersOf, straightenCover } from './straighten-cover';

const READING_MS = 15_000;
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
  return {
    sha: hash.digest('hex'),
    seen: { key: shown[at]?.entry?.key ?? null, unclear },
    /** The one that a cover is on. */
    cover: images[at] ? { image: images[at], at } : null,
  };
}

/** What stands on the photos, as far as anybody can read it here. */
const shownIn = ({ db }: Service, { about, seen }: PhotoJob<Asked>) =>
  entryOf(getBook(db, about.bookId)!, seen.key, about.purpose !== null);

/** The volumes that are listed on the photos, and that the book has yet to get. */
function proposalOf(service: Service, job: PhotoJob<Asked>): SetProposal | null {
  const book = getBook(service.db, job.about.bookId)!;
  const volumes = lackingVolumes(service, job.familyId, book, shownIn(service, job));
  if (book.kind === 'volume' || volumes.length === 0) return null;
  return { action: book.kind === 'set' ? 'add' : 'split', volumes, count: volumes.length };
}

/** What the photos say; null when they say nothing. */
function read(service: Service, job: PhotoJob<Asked>): Partial<PageEvidenceJob> | null {
  const { about, seen } = job;
  const book = getBook(service.db, about.bookId)!;
  const entry = shownIn(service, job);
  if (seen.unclear || !entry) return null;
  if (about.purpose) {
    if (volumesIn(entry).length === 0) return null;
    if (about.purpose === 'box') return { listing_only: true, box: true };
    return { listing_only: true, set_proposal: proposalOf(service, job) };
  }
  if (isNameless(book)) {
    const { title, author, publisher, pages, price, published: pubdate } = entry;
    const { translator = null } = entry;
    if (seen.photo && !book.cover_url) updateBook(service.db, book.id, { cover_url: seen.photo });
    const naming = { title, author, publisher, pages, price, pubdate, translator, producer: null };
    return { naming };
  }
  const insight = insightIn(book) ?? insightOf(entry);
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

const pages = photoJobs('pages', READING_MS, (service, job: PhotoJob<Asked>): Read => {
  const found = read(service, job);
  const outcome = found ? 'effective' : 'rejected';
  settleContribution(service, 'page_evidence', job.id, outcome, found ? null : 'unusable');
  return found ? { ...found, status: 'done' } : { status: 'failed' };
});
export const PAGE_ENDINGS = pages.endings;

/** What a photographed box told of the set that the book comes in. */
export function boxOf(service: Service, who: Member, book: Book) {
  const job = pages
    .all(service, who)
    .find(({ about, answer }) => about.bookId === book.id && answer?.box);
  const entry = job && entryOf(book, job.seen.key, true);
  if (!entry) return null;
  const set = EVERY_ENTRY.find(({ key }) => key === (entry.set?.[0] ?? entry.key))!;
  return { title: set.title, volumes: volumesIn(entry).map(({ title }) => title) };
}

/** Real books aren't read here: neither other pages nor more light would help. */
const UNREAD = {
  zh: '这个服务读不了照片上的字，重拍也一样',
  en: 'This service can’t read the text in photos, so new ones won’t help',
};

function wireJob(
  service: Service,
  { userId }: Member,
  lang: 'zh' | 'en',
  job: PhotoJob<Asked, Read>,
) {
  const { id, about, seen, answer } = job;
  const isUnread = answer?.status === 'failed' && !seen.unclear && !shownIn(service, job);
  return {
    job_id: id,
    purpose: about.purpose,
    mine: job.userId === userId,
    ...(answer ?? { status: 'running' }),
    ...(isUnread && { error: UNREAD[lang] }),
    // The set may have got them since.
    ...(answer?.set_proposal && { set_proposal: proposalOf(service, job) }),
  };
}

type PageEvidenceList = { items: PageEvidenceJob[]; eligible: boolean };

/** Photographed pages: a book is known, or evaluated anew, by what stands in it. */
export function pageEvidenceRoutes({ member }: Callers, service: Service): void {
  const keepCover = async (
    who: Member,
    { image, at }: { image: Buffer; at: number },
    body: Fields,
  ) => {
    const corners = cornersOf([body.raw('quads')].flat()[at]);
    return savePhoto(service, 'covers', who.familyId, await straightenCover(image, corners), 900);
  };
  member.upload<PageEvidenceJob>('/books/:id/page-evidence', async ({ who, param, body, lang }) => {
    const book = theBook(service, who, param('id'));
    const purpose = PURPOSES.find((one) => one === body.text('purpose', 20)) ?? null;
    const tooMany = (max: number) => new Refusal(413, 'too_many_photos', { max });
    const { sha, seen, cover } = await lookAtPhotos(service, who, body, tooMany, MOST_PAGES);
    const about = { bookId: book.id, purpose };
    // A family's own book gets its cover that way.
    const isWanted = !purpose && isNameless(book) && !book.cover_url;
    const isNew = !pages.find(service, who, about, sha);
    const photo = cover && isWanted && isNew ? await keepCover(who, cover, body) : undefined;
    const job = pages.start(service, who, about, sha, { ...seen, photo });
    const given = { bookId: book.id, about: job.id, status: 'pending' } as const;
    if (!job.answer) contribute(service, who, 'page_evidence', given);
    return wireJob(service, who, lang, job);
  });

  member.get<PageEvidenceJob>('/books/page-evidence/:id', ({ who, param, lang }) =>
    wireJob(service, who, lang, pages.get(service, who, param('id'))),
  );

  member.get<PageEvidenceList>('/books/:id/page-evidence', ({ who, param, lang }) => {
    const book = theBook(service, who, param('id'));
    const jobs = pages.all(service, who).filter(({ about }) => about.bookId === book.id);
    const evidence = insightIn(book)?.evidence_level ?? null;
    const eligible = !isNameless(book) && ['thin', 'none', null].includes(evidence);
    return { items: jobs.map((job) => wireJob(service, who, lang, job)), eligible };
  });
}
