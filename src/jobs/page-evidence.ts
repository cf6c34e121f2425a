import { fetchPageEvidence, listPageEvidence, startPageEvidence } from '@/api/book-photos';
import { errorText, isDefinitiveMiss, isFinal } from '@/api/errors';
import { type PageEvidenceJob, type Quad } from '@/api/scanning';
import { notify } from '@/capsule';
import { quietly } from '@/lib/in-background';
import { scopeEpoch, scopeGuard, ScopeLeft } from '@/lib/scope';
import { getPageEvidenceDraft } from '@/store/page-drafts';
import { currentStrings } from '@/strings';

import { type BusyTask, showBusyTask } from './busy-task';
import { byBook } from './by-book';
import { identifyStateOf, setIdentifyState } from './identify-photos';
import { jobStore, storedRecords } from './job-store';
import { discardPageEvidenceDraft, forgetPageCount, keepPages } from './kept-pages';
import { onSynced } from './on-synced';
import { followForOthers, type PageRun, settlePageJob } from './page-outcomes';
import { photosNow, preparePagePhotos } from './page-photos';
import { keepBookIds } from './renamed-books';

const EVERY_MS = 5000;
const MOST_LOOKS = 96;

const running = byBook<PageRun>();

scopeEpoch.subscribe(running.clear);

interface KeptRun extends PageRun {
  bookId: string;
}

/** The runs are also stored on the phone, so that the app can go on with them after a restart. */
const kept = jobStore<KeptRun>({
  key: 'page_evidence',
  read: (stored) =>
    storedRecords(stored).filter(
      ({ bookId }) => typeof bookId === 'string',
    ) as unknown as KeptRun[],
  // Photos that are kept as a draft are counted by `countWaitingPhotos`.
  isLoss: ({ jobId, isKept }) => !jobId && !isKept,
});
keepBookIds(kept);

function keepRun(run: PageRun): Promise<void> {
  const bookId = bookOf(run);
  return kept.change((runs) => [
    ...runs.filter((other) => other.bookId !== bookId),
    { ...run, bookId },
  ]);
}

const keptRun = async (bookId: string) => (await kept.list()).find((run) => run.bookId === bookId);

interface PageEvidenceRequest {
  bookId: string;
  title: string;
  /** The photos, in the order in which they are sent. */
  uris: string[];
  /** For each photo, the corners of a cover that is still askew in it, or else null. */
  quads?: (Quad | null)[];
  /** The photos are to identify a book that has no name yet. */
  identify?: boolean;
  /** The photos show the list of a set's volumes… */
  catalog?: boolean;
  /** …on the back of its box. */
  box?: boolean;
}

/**
 * Sends photographed pages, which the service reads. While photos of a book are being sent or read,
 * further ones are ignored. Only a run with `isResumed` gives way to new photos.
 */
export function submitPageEvidenceInBackground(request: PageEvidenceRequest): void {
  const { bookId, title, uris, quads, identify, catalog, box } = request;
  const before = running.get(bookId);
  if (before && !before.isResumed) return;
  const kind = box ? 'box' : catalog ? 'catalog' : identify ? 'identify' : 'pages';
  if (kind === 'identify') setIdentifyState(bookId, { shots: uris, error: null });
  void begin(bookId, { title, kind, uris, quads }, send);
}

const beingRead = new Set<string>();

/** Sends a book's kept pages again; false when neither this phone nor the service has any. */
export async function retryPageEvidenceInBackground(bookId: string): Promise<boolean> {
  if (running.get(bookId) || beingRead.has(bookId)) return true;
  beingRead.add(bookId);
  try {
    const draft = await scopeGuard()(getPageEvidenceDraft(bookId).catch(() => null));
    if (!draft) {
      forgetPageCount(bookId);
      // The service may have got the pages already, and still be reading them.
      return Boolean((await keptRun(bookId))?.jobId);
    }
    void begin(bookId, { title: draft.title, kind: 'pages', isKept: true }, send);
    return true;
  } finally {
    beingRead.delete(bookId);
  }
}

/**
 * If the service is still reading pages of the book, follows that work. Returns whether it has
 * already read others for the book's evaluation.
 */
export async function resumePageEvidence(bookId: string, title: string): Promise<boolean> {
  const jobs = (await scopeGuard()(listPageEvidence(bookId))).filter(({ purpose }) => !purpose);
  const open = jobs.find(isOpen);
  const left = await scopeGuard()(keptRun(bookId));
  // If this phone has sent the photos but got no answer, it sends them again after a sync, and
  // follows the job then. So the job isn't followed here.
  const isLeft = left && !left.jobId;
  if (open && !isLeft && !running.get(bookId)) {
    void begin(
      bookId,
      { title, kind: 'pages', jobId: open.job_id, isResumed: true, isQuiet: !open.mine },
      async () => open,
    );
  }
  return jobs.some(({ status, listing_only, naming }) =>
    Boolean(status === 'done' && !listing_only && !naming),
  );
}

/**
 * After each sync, takes up the photos again that were being sent or read when the app ended, or
 * that the service has not read in time.
 */
export const startPageRuns = (): (() => void) => onSynced(() => void takeUpAll());

async function takeUpAll(): Promise<void> {
  for (const run of await kept.list()) {
    if (!running.get(run.bookId)) await quietly('page-evidence', takeUp(run));
  }
}

async function takeUp(run: KeptRun): Promise<void> {
  const guard = scopeGuard();
  const { bookId, kind, jobId } = run;
  const jobs = await guard(
    listPageEvidence(bookId).catch((error) => {
      if (isFinal(error)) return [];
      throw error;
    }),
  );
  // The kept pages are gone, as when the user has discarded them to take new ones.
  const isDropped = run.isKept && !jobId && !(await guard(getPageEvidenceDraft(bookId)));
  if (isDropped) return void (await kept.take(run));
  const job = jobs.find(({ job_id }) => job_id === jobId);
  const uris = await guard(photosNow(run.uris ?? []));
  if (!(await kept.list()).includes(run) || running.get(bookId)) return;
  if (kind === 'identify') setIdentifyState(bookId, { shots: uris, error: null });
  // If the service has got the photos, but its answer was lost, sending them again leads to the same job.
  void begin(bookId, { ...run, uris, isResumed: true }, (now) =>
    job ? arrived(now, job) : send(now),
  );
}

/** Calls the listener at once, and after every change. */
export const subscribePageEvidence = (listener: (bookIds: string[]) => void) =>
  running.follow((runs) => listener([...runs.keys()]));

/** The same, but only with the books whose lists of volumes are being read. */
export const subscribeCatalogPending = (listener: (bookIds: string[]) => void) =>
  running.follow((runs) =>
    listener([...runs].flatMap(([bookId, run]) => (isCatalog(run) ? bookId : []))),
  );

const isCatalog = ({ kind }: PageRun) => kind === 'catalog' || kind === 'box';
const isOpen = ({ status }: PageEvidenceJob) => status === 'queued' || status === 'running';

const TASK: BusyTask<PageRun> = {
  id: 'page-evidence',
  say(runs, { pageEvidence: t }) {
    const detail = runs.map((run) => run.title).join(' · ');
    if (runs.every(({ kind }) => kind === 'identify')) return { title: t.identifyTask, detail };
    return { title: runs.every(isCatalog) ? t.catalogTask : t.task(runs.length), detail };
  },
};

running.follow(() => void showBusyTask(TASK, () => [...running.all().values()]));

/** The run's book, whose id may change while its pages are read; undefined after a change of family. */
const findBook = (run: PageRun): string | undefined =>
  [...running.all()].find(([, other]) => other === run)?.[0];

function bookOf(run: PageRun): string {
  const bookId = findBook(run);
  if (!bookId) throw new ScopeLeft('superseded');
  return bookId;
}

type Start = (run: PageRun) => Promise<PageEvidenceJob>;

async function begin(bookId: string, run: PageRun, start: Start): Promise<void> {
  running.put(bookId, run);
  const isSlow = await follow(run, start).catch((error: unknown) => {
    const id = findBook(run);
    if (id && !run.isQuiet) tellFailure(id, run, error);
  });
  const id = findBook(run);
  if (!id) return;
  running.drop(id);
  if (isSlow) return;
  await kept.change((runs) =>
    runs.filter(({ bookId, jobId }) => bookId !== id || jobId !== run.jobId),
  );
}

/**
 * Waits until the pages are read, and tells what they have led to. True when the service is still
 * reading after the longest wait: it is asked again after a later sync.
 */
async function follow(run: PageRun, start: Start): Promise<boolean> {
  const guard = scopeGuard();
  const job = await guard(untilRead(await guard(start(run))));
  if (run.isQuiet) await followForOthers(job);
  else await settlePageJob(bookOf(run), run, job);
  return isOpen(job);
}

/**
 * Sends the photos. Unless they show a list of volumes, they stay on this phone until the service
 * has taken them.
 */
async function send(run: PageRun): Promise<PageEvidenceJob> {
  const guard = scopeGuard();
  await guard(keepRun(run));
  const draft = run.isKept ? await guard(getPageEvidenceDraft(bookOf(run))) : null;
  const photos = draft?.images ?? (await guard(preparePagePhotos(run.uris ?? [])));
  const images = photos.filter((image) => image !== null);
  if (images.length === 0) throw new Error(currentStrings().pageEvidence.processFail);
  run.quads = run.quads?.filter((_, at) => photos[at]);
  if (!isCatalog(run) && !draft) {
    run.isKept = await guard(keepPages({ bookId: bookOf(run), title: run.title, images }));
    await guard(keepRun(run));
  }
  const purpose = isCatalog(run) ? run.kind : null;
  const sending = startPageEvidence(bookOf(run), images, purpose, run.quads);
  const job = await guard(sending).catch(async (error) => {
    if (isFinal(error)) await forget(run);
    throw error;
  });
  return arrived(run, job);
}

/**
 * The service has the photos. The phone stores the job's id before it deletes them: if the app ends
 * in between, it can still ask what they have led to.
 */
async function arrived(run: PageRun, job: PageEvidenceJob): Promise<PageEvidenceJob> {
  run.jobId = job.job_id;
  await scopeGuard()(keepRun(run));
  await forget(run);
  return job;
}

async function forget(run: PageRun): Promise<void> {
  if (!run.isKept) return;
  run.isKept = false;
  await discardPageEvidenceDraft(bookOf(run));
}

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

async function untilRead(job: PageEvidenceJob): Promise<PageEvidenceJob> {
  const guard = scopeGuard();
  let now = job;
  for (let looks = 0; isOpen(now) && looks < MOST_LOOKS; looks += 1) {
    await guard(pause(EVERY_MS));
    now = await guard(
      fetchPageEvidence(now.job_id).catch((error) => {
        if (isDefinitiveMiss(error)) throw error;
        return now;
      }),
    );
  }
  return now;
}

function tellFailure(bookId: string, run: PageRun, error: unknown): void {
  const { title, kind, isKept } = run;
  const { pageEvidence: t } = currentStrings();
  const reason = errorText(error);
  const state = identifyStateOf(bookId);
  if (kind === 'identify' && state) setIdentifyState(bookId, { ...state, error: reason });
  notify(t.fail, {
    detail: (isKept ? t.failDetailKept : t.failDetail)(title, reason),
    tone: 'error',
    route: `/book/${bookId}`,
    retry: isKept ? { kind: 'page-evidence', bookId } : null,
    unread: true,
  });
}
