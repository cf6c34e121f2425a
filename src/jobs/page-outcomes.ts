import { userStrings } from '@/api/languages';
import { type PageEvidenceJob, type Quad } from '@/api/scanning';
import { type NoticeTone, notify } from '@/capsule';
import { scopeGuard } from '@/lib/scope';
import { getBook } from '@/store/books';
import { syncFresh } from '@/sync';

import { watchAnalysis, watchRequestedAnalysis } from './analysis-watch';
import { addBoxRegroup } from './box-regroups';
import { identifyStateOf, setIdentifyState } from './identify-photos';
import { addScanDraft } from './scan-drafts';
import { proposeVolumes } from './volume-proposals';

/** Photographed pages of one book that are being sent or read. */
export interface PageRun {
  title: string;
  /**
   * What the photos are for: a better evaluation, the book's name, or the volumes of a set, from a
   * list or from its box.
   */
  kind: 'pages' | 'identify' | 'catalog' | 'box';
  uris?: string[];
  /** For each photo, the corners of a cover that is still askew in it, or else null. */
  quads?: (Quad | null)[];
  /** This phone keeps the photos, in case they have to be sent again. */
  isKept?: boolean;
  /** The service's job, once it has the photos. */
  jobId?: string;
  /** Taken up again, as after a restart of the app, or begun on another phone. */
  isResumed?: boolean;
  /** Another member of the family has sent the photos, and gets the notice about them. */
  isQuiet?: boolean;
}

/** For photos that another member of the family has sent: brings the evaluation, without a notice. */
export async function followForOthers({ status, listing_only }: PageEvidenceJob): Promise<void> {
  if (status === 'done' && !listing_only) await syncFresh();
}

/** Tells the user what was read from the pages, or asks whether it is right. */
export async function settlePageJob(
  bookId: string,
  run: PageRun,
  job: PageEvidenceJob,
): Promise<void> {
  const { title, kind } = run;
  const { pageEvidence: t, setIsbn } = await scopeGuard()(userStrings());
  const route = `/book/${bookId}`;
  const tell = (text: string, detail: string, tone: NoticeTone, to = route) =>
    notify(text, { detail, tone, route: to, unread: true });

  if (job.status === 'failed' && kind === 'box') {
    const detail = job.error || setIsbn.boxRejectedDetail(title);
    return tell(setIsbn.boxRejected, detail, 'error', `${route}?setIsbn=1`);
  }
  if (job.status === 'failed') {
    const state = identifyStateOf(bookId);
    if (kind === 'identify' && state) {
      setIdentifyState(bookId, { ...state, error: job.error || t.identifyRejected });
    }
    const text = { identify: t.identifyRejected, catalog: t.catalogRejected, pages: t.rejected };
    return tell(text[kind as 'pages'], job.error || t.rejectedDetail(title), 'error');
  }
  if (job.status !== 'done') {
    return run.isResumed ? undefined : tell(t.slow, t.slowDetail(title), 'info');
  }
  if (!job.listing_only) {
    return job.naming ? askForName(bookId, job.naming) : followEvaluation(bookId, title, job);
  }
  if (job.box || kind === 'box') {
    await noteBox(bookId, title);
    return tell(setIsbn.boxRead, setIsbn.boxReadDetail(title), 'success', `${route}?setIsbn=1`);
  }
  if (job.set_applied) return;
  const { job_id: jobId, set_proposal: proposal } = job;
  if (!proposal) {
    return tell(t.catalogRejected, job.error || t.catalogNothingDetail(title), 'info');
  }
  proposeVolumes(bookId, { jobId, title, proposal });
  tell(t.catalogFound, job.error || t.catalogFoundDetail(title), 'info', `${route}?listing=1`);
}

const localBook = (bookId: string) => scopeGuard()(getBook(bookId).catch(() => null));

async function noteBox(bookId: string, title: string): Promise<void> {
  const book = await localBook(bookId);
  await scopeGuard()(addBoxRegroup({ bookId, title, coverUrl: book?.cover_url ?? null }));
}

async function askForName(
  bookId: string,
  naming: NonNullable<PageEvidenceJob['naming']>,
): Promise<void> {
  const { title = null, author = null, publisher = null } = naming;
  const { pages = null, price = null, pubdate = null } = naming;
  const { producer = null, translator = null } = naming;
  const book = await localBook(bookId);
  await addScanDraft({
    kind: 'name',
    source: 'pages',
    bookId,
    title,
    author,
    publisher,
    pubInfo: { pages, price, pubdate, producer, translator },
    coverUrl: null,
    photoUri: identifyStateOf(bookId)?.shots[0] ?? null,
    isbn: book?.isbn ?? null,
  });
}

async function followEvaluation(bookId: string, title: string, job: PageEvidenceJob) {
  const guard = scopeGuard();
  await guard(syncFresh());
  const book = await localBook(bookId);
  const { pageEvidence: t } = await guard(userStrings());
  const note = (job.my_reports ? t.doneNoteReport : t.doneNote)(job.legibility === 'partial');
  const watch = book?.ai_status === 'pending' ? watchAnalysis : watchRequestedAnalysis;
  await watch(bookId, title, { note, always: true });
}
