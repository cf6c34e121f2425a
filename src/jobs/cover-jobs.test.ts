/*
 * Runs the background handling of photographed covers against a service started for each test, on
 * a clock that moves only when a test moves it. A test stores covers, either with a job that the
 * service already has or with an empty `jobId`, and then calls `resumeCoverJobs`, which asks for
 * results and sends what is left. The effects are read from the scan drafts, the stored tasks, the
 * capsule's inbox and the shown notifications. Lost connections, refusals and delays come in
 * through `service.between`, which sees a request before it is answered.
 */
import { waitFor } from '@testing-library/react-native';
import { AppState } from 'react-native';

import { startIdentifyCover } from '@/api/scanning';
import { wipeLocalScope } from '@/api/scope';
import { currentToken, setToken } from '@/api/token';
import { getCapsuleState } from '@/capsule';
import { kvGet } from '@/store/kv';
import { syncFresh, waitForSyncIdle } from '@/sync';
import { tellLocalBookRemapped } from '@/sync/listeners';

import { idOf, isbnOf } from '../../service/catalogue/books';
import { unlistedEntries } from '../../service/catalogue/unlisted-entries';
import { passTimeUntil, setClock } from '../../tests/support/clock';
import { coverPhoto, photoFile, plainPhoto } from '../../tests/support/photos';
import { shown } from '../../tests/support/notifications';
import {
  answerOf,
  serviceForTest,
  strangersAnswer,
  type TestService,
} from '../../tests/support/service';
import { signIn } from '../../tests/support/sign-in';
import {
  addCoverTask,
  keepCompared,
  listCoverTasks,
  registerCoverJobHandler,
  resumeCoverJobs,
} from './cover-jobs';
import { type CoverTask } from './cover-task';
import { listScanDrafts } from './scan-drafts';
import { resolveScannedIsbn } from './scanned-isbn';

let service: TestService;
let now: number;

beforeEach(async () => {
  now = new Date(2026, 2, 2, 10).getTime();
  // Sets the clock before the service starts and the user signs in, since the service takes its
  // time from `Date.now()` too.
  passTime(0);
  service = await serviceForTest({ now: () => Date.now() });
  await signIn(service);
});
afterEach(async () => {
  // A test may end with requests still failing or altered, so this comes first. Syncs then have to
  // finish before the local data is wiped and the service closes. `shown` is one array shared by
  // the tests, so it is emptied in place.
  service.between = null;
  await waitForSyncIdle();
  await wipeLocalScope();
  await service.close();
  AppState.currentState = 'active';
  shown.length = 0;
});

function passTime(seconds: number): void {
  now += seconds * 1000;
  setClock(new Date(now).toISOString());
}
const told = () => getCapsuleState().inbox.map(({ title, route }) => [title, route]);

/** Takes the photo, and leaves the rest to the background. */
async function shoot(photo: string, task: Partial<CoverTask> = {}): Promise<void> {
  const { forBookId = null, isbn = null, proposeOnly } = task;
  // Starts the job directly, without comparing the cover first. The stored task thus has a
  // `jobId`, and `resumeCoverJobs` only asks for its result.
  const { job_id: jobId } = await startIdentifyCover(photo, { forBookId, isbn, proposeOnly });
  const usual = { id: jobId, jobId, photoUri: 'file:///cover.jpg', placeholderId: null };
  // `task` is spread last, so a test can override the usual `id` or `placeholderId`.
  await addCoverTask({ ...usual, forBookId, isbn, ...task });
}

test('a cover becomes a draft of its kind, told outside the app', async () => {
  const [mole] = unlistedEntries;
  const scanned = await resolveScannedIsbn(isbnOf(mole!));
  // The three photos take different ways through `draftOf`: a known book gives a shelf draft, a
  // proposal for `forBookId` a name draft, and `proposeOnly` a lookup draft.
  await shoot(await coverPhoto('thunder'));
  await shoot(await coverPhoto('adun-no'), {
    forBookId: scanned.bookId,
    intent: 'checkin',
    childId: 'c',
    scanAt: 5,
  });
  await shoot(await coverPhoto('slow-train'), { proposeOnly: true, isbn: '9799900000018' });
  AppState.currentState = 'background';
  passTime(9);
  await resumeCoverJobs();

  const photoUri = 'file:///cover.jpg';
  expect(await listScanDrafts()).toMatchObject([
    { kind: 'shelf', bookId: idOf('thunder'), photoUri },
    { kind: 'name', bookId: scanned.bookId, intent: 'checkin', childId: 'c', scanAt: 5 },
    { kind: 'lookup', sharedBookId: idOf('slow-train'), scanIsbn: '9799900000018' },
  ]);
  expect(shown).toHaveLength(3);
  expect(await kvGet('cover_jobs')).toBe('[]');
  // The jobs were taken out of the store when they were settled, so a second round must not notify
  // again.
  await resumeCoverJobs();
  expect(shown).toHaveLength(3);
});

test('a shelf photographed book by book loses none of its covers', async () => {
  const task = { photoUri: null, forBookId: null, placeholderId: null, isbn: null };
  // None of these tasks has `proposeOnly`, so `isLoss` is true for each of them.
  for (let at = 0; at < 26; at++) await addCoverTask({ id: `${at}`, jobId: `${at}`, ...task });
  expect(await listCoverTasks()).toHaveLength(26);
});

test('the photo of a book scanned in a dead spot names that book', async () => {
  service.between = () => Promise.reject(new Error('offline'));
  const { bookId: forBookId } = await resolveScannedIsbn('9799900000018');
  service.between = null;
  await shoot(await coverPhoto('thunder'), { forBookId, placeholderId: forBookId });
  const [task] = await listCoverTasks();
  // `shoot` was given the id from the offline scan, but `addCoverTask` stores the id that
  // `bookIdNow` returns.
  expect(task!.placeholderId).not.toBe(forBookId);
  passTime(9);
  await resumeCoverJobs();
  expect(await listScanDrafts()).toMatchObject([{ kind: 'name', bookId: task!.placeholderId }]);
});

test('a cover is compared after all when the app, or the session of its visit, has ended before', async () => {
  const rest = { jobId: '', placeholderId: null, forBookId: null, isbn: null };
  await addCoverTask({ id: 'a', photoUri: await photoFile(coverPhoto('thunder')), ...rest });
  // With an empty `jobId` the cover has yet to be sent. The failed attempt must leave it stored,
  // so that the next call can compare it.
  service.between = () => Promise.reject(new Error('offline'));
  await resumeCoverJobs();
  service.between = null;
  await resumeCoverJobs();
  expect(await listScanDrafts()).toMatchObject([{ kind: 'shelf', bookId: idOf('thunder') }]);

  // `keepCompared` marks the cover as one that its visit sends itself, so the background passes
  // over it and it stays in the list.
  await keepCompared([{ id: 'b', photoUri: await photoFile(coverPhoto('moss')), ...rest }]);
  await resumeCoverJobs();
  expect(await listCoverTasks()).toHaveLength(1);
  // Setting even the same token begins a new session, which clears those marks. The next sync may
  // then send the cover.
  await setToken(currentToken());
  passTime(1);
  await syncFresh();
  // The sync starts `resumeCoverJobs` without awaiting it, so the test has to wait for the list to
  // empty.
  await waitFor(async () => expect(await listCoverTasks()).toEqual([]));
  expect(await listScanDrafts()).toHaveLength(2);
});

test('a cover that nobody knows is sent once, unless the service has lost it', async () => {
  const rest = { jobId: '', placeholderId: null, forBookId: null, isbn: null };
  const sent: string[] = [];
  let isLost = false;
  service.between = async ({ path, body }, answer) => {
    // Records only requests that carry the whole picture; later ones can refer to it by
    // `image_sha`.
    if (body?.image_base64) sent.push(path);
    return isLost && body?.image_sha ? answerOf(404) : answer();
  };
  for (const id of ['a', 'b']) {
    await addCoverTask({ id, photoUri: await photoFile(plainPhoto()), ...rest });
    await resumeCoverJobs();
    isLost = true;
  }
  expect((await listCoverTasks()).map(({ jobId }) => Boolean(jobId))).toEqual([true, true]);
  const [compare, read] = ['/books/cover-match', '/books/identify-cover'];
  // Cover `a` is uploaded for the comparison, and its reading needs only the hash. For `b` the
  // hash gets a 404, so the picture is uploaded again for the reading: two uploads to compare, one
  // to read.
  expect(sent).toEqual([compare, compare, read]);
});

test('a cover that a proxy finds too large holds up no other, and waits', async () => {
  const rest = { jobId: '', placeholderId: null, forBookId: null, isbn: null };
  for (const id of ['thunder', 'moss']) {
    await addCoverTask({ id, photoUri: await photoFile(coverPhoto(id)), ...rest });
  }
  let asked = 0;
  // New covers go to the front of the list, so `moss`, stored last, is sent first and gets the
  // 413. `asked` counts comparisons alone, because the path is checked before it is raised.
  service.between = async ({ path }, answer) =>
    path === '/books/cover-match' && ++asked === 1 ? strangersAnswer(413) : answer();
  await resumeCoverJobs();
  expect(await listScanDrafts()).toMatchObject([{ bookId: idOf('thunder') }]);
  // The cover that a proxy has refused isn't sent again with every sync.
  await resumeCoverJobs();
  // One request for `moss` and one for `thunder`. `moss` is resting after the refusal, so the
  // second round sends nothing.
  expect(asked).toBe(2);
  expect(await listCoverTasks()).toMatchObject([{ id: 'moss' }]);
});

test('covers that are left from before hold up no find of the camera', async () => {
  const left = { id: 'left', jobId: '', photoUri: await photoFile(coverPhoto('moss')) };
  await addCoverTask({ ...left, placeholderId: null, forBookId: null, isbn: null });
  await shoot(await coverPhoto('thunder'));
  const found: string[] = [];
  // `push` returns the new length, so this handler takes each outcome it is offered.
  const leave = registerCoverJobHandler(({ id }) => found.push(id) > 0);
  let goOn = (_?: unknown) => {};
  const slow = new Promise((resolve) => (goOn = resolve));
  service.between = ({ path }, answer) =>
    path === '/books/cover-match' ? slow.then(answer) : answer();
  await passTimeUntil(() => true, service);
  // Not awaited: the comparison of `moss` hangs until `goOn` is called, and the result for
  // `thunder` has to arrive meanwhile. `finally` releases the comparison even if that fails, so
  // that `sent` can settle.
  const sent = resumeCoverJobs();
  const idle = () => new Promise<void>(setImmediate);
  await passTimeUntil(() => found.length > 0, { idle }).finally(goOn);
  await sent;
  leave();
});

test('only an answer ends a job: a lost one, or hours offline, do not', async () => {
  await shoot(await plainPhoto(), { id: 'blank', placeholderId: 'p' });
  await shoot(await coverPhoto('thunder'), { id: 'gone' });
  // The stored task follows the rename from `p` to `known`, which shows later in the route of its
  // notice.
  tellLocalBookRemapped([{ from: 'p', to: 'known' }]);
  // Three hours are far beyond the ten minutes a job may take, but that limit is applied only when
  // the service answers. A failed connection gives no outcome, so both tasks stay.
  passTime(3 * 3600);
  service.between = () => Promise.reject(new Error('connection reset'));
  await resumeCoverJobs();
  expect([told(), await listCoverTasks()]).toMatchObject([[], [{ id: 'gone' }, { id: 'blank' }]]);

  // The task's own `id` is `gone`, but the request path contains the service's job id, so that is
  // looked up here.
  const gone = (await listCoverTasks())[0]!.jobId;
  service.between = async ({ path }, answer) => (path.includes(gone) ? answerOf(410) : answer());
  await resumeCoverJobs();
  expect(told()).toEqual([
    ['这张封面没认出来', '/book/known'],
    ['这张封面没认出来', '/scan'],
  ]);
});

test('an open scan screen is asked first, the newest of them before the others', async () => {
  const asked: string[] = [];
  const answer = (name: string, takes: boolean) =>
    registerCoverJobHandler((_task, _outcome, { adoptOrphan }) => {
      asked.push(`${name} ${adoptOrphan}`);
      return takes && adoptOrphan;
    });
  const leave = [answer('old', true), answer('new', false)];
  await shoot(await coverPhoto('thunder'));
  passTime(9);
  await resumeCoverJobs();
  leave.forEach((stop) => stop());
  // Handlers are asked in two rounds, newest first, and only the second lets them adopt a photo of
  // an earlier visit. `old` takes it there, so no draft is written.
  expect(asked).toEqual(['new false', 'old false', 'new true', 'old true']);
  expect(await listScanDrafts()).toEqual([]);
});

test('whoever has another book before the camera finds in the inbox alone that a cover was read in vain', async () => {
  // A registered handler counts as an open camera even if it declines the outcome. The failure is
  // then delivered silently: unseen in the inbox, without a notice.
  const leave = registerCoverJobHandler(() => false);
  await shoot(await plainPhoto());
  passTime(9);
  await resumeCoverJobs();
  leave();
  expect(told()).toEqual([['这张封面没认出来', '/scan']]);
  expect(getCapsuleState()).toMatchObject({ notice: null, unseen: 1 });
});

test('a find of the last family is dropped with its job', async () => {
  await shoot(await coverPhoto('thunder'));
  passTime(9);
  service.between = async ({ path }, answer) => {
    // Another user signs in while the job's result is being fetched. The answer then belongs to a
    // scope that has been left, and the guard keeps it from becoming a draft or a notice.
    if (path.includes('cover-jobs')) await signIn(service, '13800000002');
    return answer();
  };
  await resumeCoverJobs();
  expect([await listScanDrafts(), await listCoverTasks(), told()]).toEqual([[], [], []]);
});
