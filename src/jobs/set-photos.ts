import { fetchSetPhotoJob, submitSetPhotos } from '@/api/book-photos';
import { ApiError, errorText, isRefusal } from '@/api/errors';
import { userStrings } from '@/api/languages';
import { type SetPhotoJob as Answer } from '@/api/scanning';
import { type NoticeOptions, notify, removeTask, upsertTask } from '@/capsule';
import { scopeEpoch, scopeGuard, ScopeLeft } from '@/lib/scope';
import { signal } from '@/lib/signal';
import { currentStrings } from '@/strings';
import { syncFresh } from '@/sync';

import { jobStore, storedRecords } from './job-store';
import { preparePagePhotos } from './page-photos';

const EVERY_MS = 3000;
const LONGEST_MS = 5 * 60_000;

/** Photos of one of the family's own sets that the service is reading. */
interface SetPhotoJob {
  jobId: string;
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
  work: {
    everyMs: EVERY_MS,
    async tick() {
      for (const job of await store.list()) await look(job);
    },
  },
});

interface SetPhotos {
  setId: string;
  title: string;
  uris: string[];
}

/** Photos that are still on their way to the service, by their sets. */
const sending = signal<ReadonlyMap<string, SetPhotos>>(new Map());
const reading = signal<readonly SetPhotoJob[]>([]);
/** The sets whose photos are being read, each once. */
const active = signal<string[]>([]);

scopeEpoch.subscribe(() => sending.set(new Map()));
let leaveStore: (() => void) | undefined;
const followStore = () => (leaveStore ??= store.subscribe(reading.set));

async function showTask(): Promise<void> {
  const t = active.get().length > 0 && (await userStrings()).setPhoto;
  if (!t || active.get().length === 0) return removeTask('set-photo');
  const titles = new Set([...sending.get().values(), ...reading.get()].map(({ title }) => title));
  upsertTask({ id: 'set-photo', kind: 'busy', title: t.task, detail: [...titles].join(' · ') });
}

for (const { subscribe } of [sending, reading]) {
  subscribe(() => {
    const setIds = reading.get().map(({ setId }) => setId);
    active.set([...new Set([...sending.get().keys(), ...setIds])]);
    void showTask();
  });
}

/** Calls the listener at once, and after every change. */
export function subscribeSetPhotos(listener: (setIds: string[]) => void): () => void {
  followStore();
  const leave = active.subscribe(() => listener([...active.get()]));
  listener([...active.get()]);
  return leave;
}

export function resumeSetPhotos(): Promise<void> {
  followStore();
  return store.resume();
}

type OfSet = Pick<SetPhotos, 'setId' | 'title'>;

const tell = ({ setId }: OfSet, text: string, options: NoticeOptions) =>
  notify(text, { detail: null, route: `/family-set/${setId}`, unread: true, ...options });

function tellFailure(set: OfSet, reason: string): void {
  const { setPhoto, common } = currentStrings();
  const detail = `${common.bookTitle(set.title)} · ${reason}`;
  tell(set, setPhoto.fail, { tone: 'error', detail });
}

/** Asks the service which of the catalogue's sets this is. */
export async function submitSetPhotosInBackground(photos: SetPhotos): Promise<void> {
  const { setId, uris } = photos;
  followStore();
  if (uris.length === 0 || active.get().includes(setId)) return;
  sending.set(new Map(sending.get()).set(setId, photos));
  try {
    await send(photos);
  } catch (error) {
    if (!(error instanceof ScopeLeft)) tellFailure(photos, errorText(error));
  }
  const others = [...sending.get()].filter(([, other]) => other !== photos);
  if (others.length < sending.get().size) sending.set(new Map(others));
}

async function send({ setId, title, uris }: SetPhotos): Promise<void> {
  const guard = scopeGuard();
  const images = (await guard(preparePagePhotos(uris))).filter((image) => image !== null);
  if (images.length === 0) throw new Error(currentStrings().coverUpload.processFail);
  // The service has to know a set that was put together offline.
  await guard(syncFresh().catch(() => undefined));
  const { id: jobId } = await guard(submitSetPhotos(setId, images));
  await store.change((all) =>
    all.some((job) => job.jobId === jobId)
      ? all
      : [...all, { jobId, setId, title, at: Date.now() }],
  );
}

async function look(job: SetPhotoJob): Promise<void> {
  const guard = scopeGuard();
  const answer = await guard(
    fetchSetPhotoJob(job.jobId).catch((error): Answer | 'gone' | null => {
      if (error instanceof ApiError && error.status === 404) return 'gone';
      // Without an answer the service may have finished long ago.
      return isRefusal(error) ? { status: 'refused' } : null;
    }),
  );
  if (!answer) return;
  const isFinal = answer === 'gone' || answer.status === 'done' || answer.status === 'failed';
  if (!isFinal && Date.now() - job.at <= LONGEST_MS) return;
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
    // The sync brings the family's change, and tells of it.
    const isSynced = await syncFresh().then(
      () => true,
      () => false,
    );
    if (!isSynced) tell(job, t.adopted(name || job.title), { tone: 'success' });
  } else if (outcome === 'open') tell(job, t.open, { detail: name ? t.openDetail(name) : null });
  else if (outcome === 'single' && bookId) {
    tell(job, t.single(bookTitle ?? ''), { detail: t.singleDetail, route: `/book/${bookId}` });
  } else tell(job, t.unknown, { detail: t.unknownDetail });
}
