import { getLangPrefs } from '@/api/languages';
import { lookupLater } from '@/api/scanning';
import { scopeGuard } from '@/lib/scope';
import { subscribeSync, sync, type SyncState, waitForSyncIdle } from '@/sync';

import { type IdentifyOutcome, tellIdentifyOutcomes } from './identify-outcomes';
import { type IdentifyWatchEntry, judgeWatched, type Verdict } from './identify-verdict';
import { jobStore, storedRecords } from './job-store';
import { onSynced } from './on-synced';
import { onBooksRenamed } from './renamed-books';
import { addScanDraft, type CheckinIntent } from './scan-drafts';

export type { IdentifyWatchEntry } from './identify-verdict';

const EVERY_MS = 20_000;

const textOrNull = (value: unknown) => (typeof value === 'string' ? value : null);

const store = jobStore<IdentifyWatchEntry>({
  key: 'identify_watch',
  read: (stored) =>
    storedRecords(stored).flatMap(({ bookId, kind, isbn, title, at, intent, childId, scanAt }) =>
      typeof bookId !== 'string'
        ? []
        : {
            bookId,
            kind: kind === 'insight' ? 'insight' : 'title',
            isbn: textOrNull(isbn),
            title: textOrNull(title),
            at: typeof at === 'number' ? at : Date.now(),
            ...(intent === 'checkin' && { intent }),
            childId: textOrNull(childId),
            ...(typeof scanAt === 'number' && { scanAt }),
          },
    ),
  task: {
    id: 'identify',
    say(entries, { capsule, common }) {
      const allTitles = entries.every(({ kind }) => kind === 'title');
      const titles = entries.flatMap(({ title }) => (title ? common.bookTitle(title) : []));
      const about = allTitles ? capsule.identifyDetail : capsule.jobsDetail;
      return {
        title: (allTitles ? capsule.identifyTask : capsule.jobsTask)(entries.length),
        detail: titles.join(' ') || about,
      };
    },
  },
  work: {
    everyMs: EVERY_MS,
    async tick(live) {
      await sync().catch(() => undefined);
      await waitForSyncIdle();
      if (live()) await look(live);
    },
  },
});

export interface WatchOptions extends CheckinIntent {
  kind?: IdentifyWatchEntry['kind'];
  isbn?: string | null;
  title?: string | null;
}

/** Follows a book until it has its title and evaluation, and tells the user how it went. */
export const watchIdentify = (
  bookId: string,
  { kind = 'title', isbn = null, title = null, intent, childId = null, scanAt }: WatchOptions = {},
): Promise<void> =>
  store.change((entries) =>
    entries.some((entry) => entry.bookId === bookId)
      ? entries
      : [...entries, { bookId, kind, isbn, title, at: Date.now(), intent, childId, scanAt }],
  );

/** Has the service look for the book once more, and follows that. */
export async function queueLookupAndWatch(bookId: string, options: WatchOptions) {
  const answer = await scopeGuard()(lookupLater(bookId));
  if (answer.queued || answer.reason === 'running') await watchIdentify(bookId, options);
  return answer;
}

export const unwatchIdentify = (bookId: string): Promise<void> =>
  store.change((entries) => entries.filter((entry) => entry.bookId !== bookId));

export const isWatchingIdentify = async (bookId: string): Promise<boolean> =>
  (await store.list()).some((entry) => entry.bookId === bookId);

export const resumeIdentifyWatch = store.resume;
export const pauseIdentifyWatch = store.pause;
export const dismissAllIdentifyWatches = (): Promise<void> => store.change(() => []);

onBooksRenamed((idNow) =>
  store.change((entries) =>
    entries
      .map((entry) => {
        const bookId = idNow(entry.bookId);
        // Scanned offline, it is only now being looked for.
        return bookId === entry.bookId
          ? entry
          : { ...entry, bookId, at: Date.now(), scanAt: entry.scanAt ?? entry.at };
      })
      .filter(({ bookId }, at, all) => all.findIndex((one) => one.bookId === bookId) === at),
  ),
);

let synced: SyncState | null = null;

subscribeSync((state) => void (synced = state));
onSynced(() => void store.tick(look));

/** Without the service nothing is known to have failed or taken too long. */
const hasHeard = () => Boolean(synced?.lastSyncedAt) && !synced?.running && !synced?.error;

async function look(live: () => boolean): Promise<void> {
  await getLangPrefs().catch(() => undefined);
  const verdicts = new Map<IdentifyWatchEntry, Verdict>();
  for (const entry of await store.list()) {
    const verdict = await judgeWatched(entry, hasHeard);
    // The user may have named the book meanwhile.
    const isWatched = (await store.list()).includes(entry);
    if (!live()) return;
    if (verdict.draft && isWatched) await addScanDraft(verdict.draft);
    verdicts.set(entry, verdict);
  }
  const outcomes: IdentifyOutcome[] = [];
  await store.change((entries) =>
    entries.flatMap((entry) => {
      const { next, outcome } = verdicts.get(entry) ?? { next: entry };
      if (outcome) outcomes.push({ ...outcome, bookId: entry.bookId });
      return next ?? [];
    }),
  );
  if (live()) tellIdentifyOutcomes(outcomes);
}
