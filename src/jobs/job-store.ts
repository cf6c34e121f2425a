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
 * `live()` turns false once the account or family has changed: after every wait, stop when it has.
 * What was waited for belongs to others then.
 */
type Tick = (live: () => boolean) => Promise<void>;

export interface JobStoreOptions<T> {
  /** The entry that keeps the jobs. */
  key: WorkKey;
  /** What the stored entry still holds; null when there is none or it cannot be read. */
  read: (stored: unknown) => T[];
  /** How the jobs are stored, when not as they are. */
  write?: (jobs: readonly T[]) => unknown;
  /** Whether something is lost when the phone forgets the job: nobody else knows of it. */
  isLoss: (job: T) => boolean;
  /** Only the first so many stay. */
  most?: number;
  /** The capsule's task while there are jobs. */
  task?: BusyTask<T>;
  /** What is done again and again while there are jobs and the user is signed in. */
  work?: { everyMs: number; tick: Tick };
}

type Update<T> = (jobs: readonly T[]) => readonly T[];

export interface JobStore<T> {
  /** The jobs of this moment; they are replaced, never changed. */
  list: () => Promise<readonly T[]>;
  /**
   * Ends when the change is stored. Nothing is written when the jobs stay the same, nor when the
   * local data was wiped before the change could be made, also while its `update` was awaited.
   */
  change: (update: Update<T> | Promise<Update<T>>) => Promise<void>;
  /** False while the jobs are only in memory, since the phone could not write them. */
  isStored: () => boolean;
  /** Removes a job; false when somebody else has done so meanwhile. */
  take: (job: T) => Promise<boolean>;
  /** Calls the listener once the jobs are loaded, and after every change. */
  subscribe: (listener: (jobs: readonly T[]) => void) => () => void;
  /** Takes the work up again, with one tick at once. */
  resume: () => Promise<void>;
  pause: () => void;
  /** While one runs there is no other; `act` takes the place of the usual work. */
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

/** How many jobs of all stores would be missed. */
export const countLosses = async (): Promise<number> =>
  (await Promise.all(losses.map((count) => count()))).reduce((sum, count) => sum + count, 0);

/**
 * Work that goes on by itself, through restarts, until it is done or the family's data leaves the
 * phone. Where the family becomes part of another one, it goes on there.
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

  /** Whichever write comes last stores what holds by then. */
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
    // The wipe deletes the entry, except for what was written while it ran.
    const mustStore = jobs.length > 0;
    jobs = [];
    loading = Promise.resolve();
    listeners.call(jobs);
    if (mustStore) void store();
  });

  onLocalScopeWiped(() => {
    // The next family doesn't wait for answers to the last one.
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
