import { getToken, subscribeAuth } from '@/api/token';
import { failureSlot } from '@/lib/failure';
import { inTurn } from '@/lib/in-turn';
import { parseJson } from '@/lib/json';
import { currentScopeEpoch, onLocalScopeWiped, onLocalWorkWiped, ScopeLeft } from '@/lib/scope';
import { listenerSet } from '@/lib/signal';
import { withFilesNow } from '@/lib/moved-files';
import { countWrite } from '@/store/db';
import { kvGet, kvSet } from '@/store/kv';
import { type WorkKey } from '@/store/reset';

import { type BusyTask, showBusyTask } from './busy-task';

/**
 * `live()` turns false once the account or family has changed. Check it after every wait, and stop
 * when it is false: the answer that has come is about the former family's jobs.
 */
type Tick = (live: () => boolean) => Promise<void>;

interface JobStoreOptions<T> {
  /** The key under which the phone stores the jobs. */
  key: WorkKey;
  /** Turns the stored entry into jobs; `stored` is null when there is none or it cannot be read. */
  read: (stored: unknown) => T[];
  /** Turns the jobs into what is stored; without this, they are stored as they are. */
  write?: (jobs: readonly T[]) => unknown;
  /** Whether it would be a loss if the phone forgot the job, since only this phone knows of it. */
  isLoss: (job: T) => boolean;
  /** The most jobs that are kept: of a longer list the last ones are dropped. */
  most?: number;
  /** The capsule's task while there are jobs. */
  task?: BusyTask<T>;
  /** What is done again and again while there are jobs and the user is signed in. */
  work?: { everyMs: number; tick: Tick };
}

type Update<T> = (jobs: readonly T[]) => readonly T[];

export interface JobStore<T> {
  /** The jobs of this moment. A later change makes a new list, and leaves this one as it is. */
  list: () => Promise<readonly T[]>;
  /**
   * Changes the jobs, and ends once that is stored (or can't be: see `isStored`). Nothing happens
   * when the jobs stay the same, or when the phone's data is wiped before `update` has resolved:
   * the change was meant for the jobs that are gone.
   */
  change: (update: Update<T> | Promise<Update<T>>) => Promise<void>;
  /** False while the jobs are only in memory, since the phone could not write them. */
  isStored: () => boolean;
  /** Removes a job; false when it was removed or replaced already. */
  take: (job: T) => Promise<boolean>;
  /** Calls the listener once the jobs are loaded, and after every change. */
  subscribe: (listener: (jobs: readonly T[]) => void) => () => void;
  /** Loads the stored jobs and goes on with their work, with a first tick at once. */
  resume: () => Promise<void>;
  pause: () => void;
  /** Does the work once, or `act` in its place. If a tick is running, this only waits for its end. */
  tick: (act?: Tick) => Promise<void>;
}

/** The records of a stored list. */
export const storedRecords = (stored: unknown): Record<string, unknown>[] =>
  Array.isArray(stored)
    ? stored.filter((value) => typeof value === 'object' && value !== null)
    : [];

const isSame = <T>(some: readonly T[], others: readonly T[]) =>
  some.length === others.length && some.every((job, at) => job === others[at]);

const losses: (() => Promise<number>)[] = [];

/** How many jobs, of all stores, the user would miss if the phone forgot them. */
export const countLosses = async (): Promise<number> =>
  (await Promise.all(losses.map((count) => count()))).reduce((sum, count) => sum + count, 0);

/**
 * Keeps jobs through restarts of the app, until they are done or the family's data leaves the
 * phone. If the family becomes part of another one, its jobs are kept.
 */
export function jobStore<T>(options: JobStoreOptions<T>): JobStore<T> {
  const { key, read, write = (all) => all, isLoss, most, task, work } = options;
  const listeners = listenerSet<[readonly T[]]>();
  const writing = inTurn();
  let jobs: readonly T[] = [];
  let loading: Promise<void> | null = null;
  let wipes = 0;
  let timer: ReturnType<typeof setInterval> | undefined;
  let isStored = true;
  let hearsSignOut = false;
  let ticking: Promise<void> | null = null;

  async function load(): Promise<void> {
    const before = wipes;
    const text = await kvGet(key).catch(() => null);
    if (before === wipes) jobs = read(parseJson(text && withFilesNow(text)));
  }
  const loaded = () => (loading ??= load());

  /** Writes wait for each other, and each stores the jobs as they are when its turn comes. */
  async function store(): Promise<void> {
    try {
      await writing(() => kvSet(key, JSON.stringify(write(jobs))));
      isStored = true;
    } catch (error) {
      isStored = false;
      console.warn('[jobs]', key, error);
      if (jobs.some(isLoss)) failureSlot.call(error);
    }
  }

  function pause(): void {
    clearInterval(timer);
    timer = undefined;
  }

  function follow(): void {
    if (task) void showBusyTask(task, () => jobs);
    if (!work || jobs.length === 0) {
      pause();
      return;
    }
    timer ??= setInterval(() => void tick(), work.everyMs);
    if (hearsSignOut) return;
    hearsSignOut = true;
    subscribeAuth((signedIn) => {
      if (!signedIn) pause();
    });
  }

  async function lookAtJobs(act: Tick): Promise<void> {
    await loaded();
    if (jobs.length === 0 || !(await getToken())) return;
    const epoch = currentScopeEpoch();
    await act(() => epoch === currentScopeEpoch());
  }

  async function tick(act: Tick | undefined = work?.tick): Promise<void> {
    if (!act) return;
    if (ticking) return ticking;
    const mine = lookAtJobs(act)
      .catch((error) => {
        if (!(error instanceof ScopeLeft)) console.warn('[jobs]', key, error);
      })
      .finally(() => {
        if (ticking === mine) ticking = null;
      });
    ticking = mine;
    await mine;
  }

  async function change(update: Update<T> | Promise<Update<T>>): Promise<void> {
    const before = wipes;
    const [updated] = await Promise.all([update, loaded()]);
    if (before !== wipes) return;
    const next = updated(jobs).slice(0, most);
    if (isSame(next, jobs)) return;
    jobs = next;
    if (jobs.some(isLoss)) countWrite();
    listeners.call(jobs);
    follow();
    await store();
  }

  losses.push(async () => {
    await loaded();
    return jobs.filter(isLoss).length;
  });

  onLocalWorkWiped(() => {
    wipes += 1;
    // The wipe deletes the stored entry, but a write that was under way may then bring the old jobs
    // back. So the empty list is stored, too.
    const mustStore = jobs.length > 0;
    jobs = [];
    loading = Promise.resolve();
    listeners.call(jobs);
    if (mustStore) void store();
  });

  onLocalScopeWiped(() => {
    // A tick for the former family may still wait for the service. The next family's jobs don't
    // wait for that tick.
    ticking = null;
    follow();
  });

  return {
    async list() {
      await loaded();
      return jobs;
    },
    change,
    isStored: () => isStored,
    async take(job) {
      let isThere = false;
      await change((all) => {
        isThere = all.includes(job);
        return all.filter((other) => other !== job);
      });
      return isThere;
    },
    subscribe(listener) {
      const leave = listeners.add(listener);
      let follows = true;
      loaded()
        .then(() => {
          if (follows) listener(jobs);
        })
        .catch((error) => console.warn('[listener]', error));
      return () => {
        follows = false;
        leave();
      };
    },
    async resume() {
      await loaded();
      follow();
      await tick();
    },
    pause,
    tick,
  };
}
