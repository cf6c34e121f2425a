import { fetchSetPhotoJob, submitSetPhotos } from '@/api/book-photos';
import { errorText, isDefinitiveMiss, isFinal } from '@/api/errors';
import { type SetPhotoJob as Answer } from '@/api/scanning';
import { type NoticeOptions, notify } from '@/capsule';
import { scopeGuard, ScopeLeft } from '@/lib/scope';
import { getFamilySet } from '@/store/family-sets';
import { currentStrings } from '@/strings';
import { syncFresh } from '@/sync';

import { jobStore, storedRecords } from './job-store';
import { preparePagePhotos } from './page-photos';

const EVERY_MS = 3000;
const LONGEST_MS = 5 * 60_000;

/** Photos of one of the family's own sets that the service is reading. */
interface SetPhotoJob {
  /** Null while the photos are being sent. */
  jobId: string | null;
  setId: string;
  title: string;
  at: number;
}

const store = jobStore<SetPhotoJob>({
  key: 'set_photo.jobs',
  read: (stored) =>
    storedRecords(stored).filter(
      ({ jobId, setId }) => typeof jobId === 'string' && typeof setId === 'string',
    ) as unknown as SetPhotoJob[],
  write: (jobs) => jobs.filter(({ jobId }) => jobId),
  isLoss: ({ jobId }) => !jobId,
  task: {
    id: 'set-photo',
    say: (jobs, { setPhoto }) => ({
      title: setPhoto.task,
      detail: jobs.map(({ title }) => title).join(' · '),
    }),
  },
  work: {
    everyMs: EVERY_MS,
    async tick() {
      for (const job of await store.list()) await look(job);
    },
  },
});

/** Calls the listener with the sets whose photos are on their way or being read. */
export const subscribeSetPhotos = (listener: (setIds: string[]) => void) =>
  store.subscribe((jobs) => listener(jobs.map(({ setId }) => setId)));

export const resumeSetPhotos = store.resume;

const tell = ({ setId }: SetPhotoJob, text: string, options: NoticeOptions) =>
  notify(text, { detail: null, route: `/family-set/${setId}`, unread: true, ...options });

function tellFailure(job: SetPhotoJob, reason: string): void {
  const { setPhoto, common } = currentStrings();
  const detail = `${common.bookTitle(job.title)} · ${reason}`;
  tell(job, setPhoto.fail, { tone: 'error', detail });
}

interface SetPhotos {
  setId: string;
  title: string;
  uris: string[];
}

/** Sends photos of the family's own set. The service looks for the same set in the catalogue. */
export async function submitSetPhotosInBackground(photos: SetPhotos): Promise<void> {
  const { setId, title, uris } = photos;
  if (uris.length === 0) return;
  const guard = scopeGuard();
  const sending: SetPhotoJob = { jobId: null, setId, title, at: Date.now() };
  await store.change((jobs) =>
    jobs.some((job) => job.setId === setId) ? jobs : [...jobs, sending],
  );
  if (!(await store.list()).includes(sending)) return;
  const jobId = await guard(send(photos)).catch((error) => {
    if (!(error instanceof ScopeLeft)) tellFailure(sending, errorText(error));
    return null;
  });
  const sent = jobId ? { ...sending, jobId, at: Date.now() } : [];
  await store.change((jobs) => jobs.flatMap((job) => (job === sending ? sent : job)));
}

async function send({ setId, uris }: SetPhotos): Promise<string> {
  const guard = scopeGuard();
  const images = (await guard(preparePagePhotos(uris))).filter((image) => image !== null);
  if (images.length === 0) throw new Error(currentStrings().coverUpload.processFail);
  // The service has to know a set that was put together offline.
  await guard(syncFresh().catch(() => undefined));
  return (await submitSetPhotos(setId, images)).id;
}

async function look(job: SetPhotoJob): Promise<void> {
  if (!job.jobId) return;
  const guard = scopeGuard();
  const answer = await guard(
    fetchSetPhotoJob(job.jobId).catch((error): Answer | 'gone' | null => {
      if (isDefinitiveMiss(error)) return 'gone';
      // Without an answer the phone asks again later: the service may have read the photos by now.
      return isFinal(error) ? { status: 'refused' } : null;
    }),
  );
  if (!answer) return;
  const hasEnded = answer === 'gone' || answer.status === 'done' || answer.status === 'failed';
  if (!hasEnded && Date.now() - job.at <= LONGEST_MS) return;
  if ((await guard(store.take(job))) && answer !== 'gone') await guard(report(job, answer));
}

async function report(job: SetPhotoJob, { status, error, result }: Answer): Promise<void> {
  const { setPhoto: t } = currentStrings();
  if (status !== 'done') {
    const reasons: Record<string, string> = t.failReason;
    const known = status === 'failed' && error && Object.hasOwn(reasons, error);
    return tellFailure(job, known ? reasons[error]! : t.failReason.read_failed);
  }
  const { outcome, name, book_id: bookId, book_title: bookTitle } = result ?? {};
  if (outcome === 'adopted' || outcome === 'subset') {
    // If the catalogue's set has replaced the family's own one, the sync has told the user already.
    // Otherwise this notice tells the user, as when the family's set stays with other books in it.
    const isTold = await syncFresh().then(
      async () => !(await getFamilySet(job.setId)),
      () => false,
    );
    if (!isTold) tell(job, t.adopted(name || job.title), { tone: 'success' });
  } else if (outcome === 'open') tell(job, t.open, { detail: name ? t.openDetail(name) : null });
  else if (outcome === 'single' && bookId) {
    tell(job, t.single(bookTitle ?? ''), { detail: t.singleDetail, route: `/book/${bookId}` });
  } else tell(job, t.unknown, { detail: t.unknownDetail });
}
