/*
 * Checks that a job store keeps its jobs through restarts, works them off, stops at a sign-out and
 * lets nothing pass from one family to the next. `open` stands for a start of the app: each call
 * makes a store with its own memory over the same stored entry. The shared `answer` lets a test
 * hold a tick halfway, change the account or the jobs, and then let it go on. Stores are paused
 * after each test, since their timers would otherwise tick into the next one.
 */
import { wipeLocalScope } from '@/api/scope';
import { setToken } from '@/api/token';
import { getTasks } from '@/capsule';
import { cacheUri } from '@/platform/files';
import { kvGet, kvSet } from '@/store/kv';

import { type JobStore, jobStore, storedRecords } from './job-store';

interface Job {
  id: string;
}

let opened: JobStore<Job>[] = [];
let ticked: string[] = [];
/** Each tick waits for this before it deals with its job. */
let answer: Promise<unknown> = Promise.resolve();

/** The same store after a restart of the app. */
function open(): JobStore<Job> {
  const jobs = jobStore<Job>({
    key: 'box_regroup',
    read: (stored) =>
      storedRecords(stored).flatMap(({ id }) => (typeof id === 'string' ? [{ id }] : [])),
    isLoss: () => false,
    most: 3,
    task: { id: 'test', say: (all) => ({ title: `${all.length}`, detail: '' }) },
    work: {
      everyMs: 10,
      async tick(live) {
        const [first] = await jobs.list();
        await answer;
        // Checked after the wait, because the family may have changed while the answer was
        // pending.
        if (!live()) return;
        ticked.push(first!.id);
        // Compares objects, not ids, so only the very job that was read above is removed.
        await jobs.change((all) => all.filter((job) => job !== first));
      },
    },
  });
  opened.push(jobs);
  return jobs;
}

/**
 * New jobs go to the front, and the store drops from the end. With `most` at 3, adding a, b, c, d
 * leaves d, c, b.
 */
const add = (jobs: JobStore<Job>, ...ids: string[]) =>
  Promise.all(ids.map((id) => jobs.change((all) => [{ id }, ...all])));
const idsOf = async (jobs: JobStore<Job>) => (await jobs.list()).map(({ id }) => id);
const moment = (ms = 40) => new Promise((resolve) => setTimeout(resolve, ms));

beforeEach(async () => {
  await setToken('token');
  await kvSet('box_regroup', '[]');
});

afterEach(() => {
  opened.forEach((jobs) => jobs.pause());
  opened = [];
  ticked = [];
  answer = Promise.resolve();
});

test('jobs survive a restart, the newest first and no more than wanted', async () => {
  const before = open();
  before.pause();
  // Without a token a tick returns before it touches a job, so the four jobs stay for the restart.
  await setToken(null);
  await add(before, 'a', 'b', 'c', 'd');
  expect(await idsOf(open())).toEqual(['d', 'c', 'b']);

  await kvSet('box_regroup', '{"half');
  expect(await idsOf(open())).toEqual([]);
  // `storedRecords` drops null and 5, and the check of the id's type drops 7.
  await kvSet('box_regroup', '[null, 5, {"id": 7}, {"id": "left"}]');
  expect(await idsOf(open())).toEqual(['left']);

  // On iOS an update of the app moves its files to another folder.
  const folder = 'file:///var/mobile/Containers/Data/Application/FORMER/Library/Caches/';
  await kvSet('box_regroup', JSON.stringify([{ id: `${folder}ImagePicker/a.jpg` }]));
  // The folder is replaced in the stored text before it is parsed, so `read` gets the path that is
  // valid now.
  expect(await idsOf(open())).toEqual([`${cacheUri()}ImagePicker/a.jpg`]);
});

test('work goes on until it is done, and the capsule shows it', async () => {
  const jobs = open();
  const heard: number[] = [];
  jobs.subscribe((all) => heard.push(all.length));
  let arrives = (_: unknown) => {};
  answer = new Promise((resolve) => (arrives = resolve));
  await add(jobs, 'a', 'b');
  // The timer fires several times in these 40 ms, but a running tick is shared, so b is worked on
  // once.
  await moment();
  expect(getTasks()).toMatchObject([{ id: 'test', kind: 'busy', title: '2' }]);

  arrives(null);
  while (heard.at(-1) !== 0) await moment(5);
  expect(ticked).toEqual(['b', 'a']);
  expect(await kvGet('box_regroup')).toBe('[]');
});

test('after a sign-out nothing is asked until somebody takes the work up again', async () => {
  const jobs = open();
  await add(jobs, 'a');
  await setToken(null);
  await moment();
  expect(ticked).toEqual([]);

  await setToken('token');
  // Resuming awaits a first tick, so the job is done without waiting for the timer.
  await jobs.resume();
  expect(ticked).toEqual(['a']);
});

test('nothing of one family reaches the next', async () => {
  await kvSet('box_regroup', '[{"id": "stored"}]');
  const jobs = open();
  let arrives = (_: unknown) => {};
  answer = new Promise((resolve) => (arrives = resolve));
  const tick = jobs.resume();
  // Gives the tick time to read `stored` and reach its wait, so that the wipe comes in the middle
  // of it.
  await moment(5);
  const asleep = open();
  // This change begins before the wipe and is meant for the former family's jobs, so it must have
  // no effect.
  const late = add(asleep, 'late');
  const heard: (readonly Job[])[] = [];
  jobs.subscribe((all) => heard.push(all));

  await wipeLocalScope();
  // Added after the wipe, so it belongs to the next family. The old tick must neither remove it
  // nor report it as done.
  await add(jobs, 'new');
  arrives(null);
  await Promise.all([tick, late]);

  expect(ticked).toEqual([]);
  expect(heard.at(-1)).toEqual([{ id: 'new' }]);
  expect(await idsOf(asleep)).toEqual([]);
  expect(await kvGet('box_regroup')).toBe('[{"id":"new"}]');
});
