/*
 * Reports background work to the capsule: analyses, lookups, sync, imports and shelving. Each feed
 * listens to one or two sources and redraws its tasks from the newest state, with a fixed id per
 * task, so that repeated reports update it instead of adding more. News that should outlast the
 * work, such as failures or a finished import, goes through `notify`. The returned functions end
 * the subscriptions, while `told` lives in the module and survives them.
 */
import { notify, removeTask } from '@/capsule';
import { onBatchShelveDone, subscribeBatchShelve } from '@/jobs/batch-shelving';
import { clearFailures, subscribeJobs } from '@/jobs/enrich-queue';
import { type IdentifyWatchEntry, subscribeIdentifyWatch } from '@/jobs/identify-watch';
import { onImportDone, subscribeImports } from '@/jobs/import-watch';
import { subscribeWaitingScans, type WaitingScan } from '@/jobs/waiting-scans';
import { currentStrings } from '@/strings';
import { subscribeSync, sync } from '@/sync';
import { openRoute } from '@/ui/open-route';

import { type Feed, show } from './show-task';

/** How many failures the user has heard of. */
let told = 0;

/**
 * When the feeds start again after a change of language, `told` still holds the old count, so
 * known failures aren't announced a second time.
 */
export const feedAnalyses: Feed = () => {
  return subscribeJobs(({ pending, current, failures }) => {
    const { capsule: t, common } = currentStrings();
    show(
      'jobs',
      pending.length > 0 && {
        kind: 'busy',
        title: t.jobsTask(pending.length),
        detail: current ? t.jobsBook(current.label) : t.jobsDetail,
      },
    );

    // Relies on new failures being added at the end. With `told` at 2 and the failures fox, bear
    // and owl, `known` is fox and bear, and `fresh` is owl. A shorter list lowers `told`, so after
    // a clearing to 0 the next failure is fresh again.
    const [known, fresh] = [failures.slice(0, told), failures.slice(told)];
    told = failures.length;
    if (fresh.length > 0) {
      notify(t.failuresTask(failures.length), {
        tone: 'error',
        unread: true,
        // Names the new failures first. If only one is new, a tap on the notice opens its book.
        detail: [...fresh, ...known].map(({ label }) => label).join(common.listSep),
        route: fresh.length === 1 ? `/book/${fresh[0]!.bookId}` : null,
      });
    }
    show(
      'job-failures',
      failures.length > 0 && {
        kind: 'busy',
        quiet: true,
        title: t.failuresTask(failures.length),
        detail: failures
          .map(({ label, message }) => `${label}${common.colon}${message}`)
          .join(' · '),
        actionLabel: t.inboxClear,
        onAction: clearFailures,
      },
    );
  });
};

/** A scanned book waits for its turn, then for its name, and last for its evaluation. */
export const feedLookups: Feed = () => {
  let waiting: readonly WaitingScan[] = [];
  let watched: readonly IdentifyWatchEntry[] = [];
  // Either list can change alone, so both are kept outside and the task is built from the two
  // together.
  const tell = () => {
    const { capsule: t, common, scan } = currentStrings();
    // Counts as a search while a scan waits, or while all watched entries are of kind `title`.
    // `every` is also true for an empty list, but if nothing waits either, the task is removed
    // anyway.
    const isSearch = waiting.length > 0 || watched.every(({ kind }) => kind === 'title');
    // For a moment, a book stands in both lists. It counts once.
    const books = new Set([
      ...waiting.map(({ isbn }) => isbn),
      ...watched.map(({ isbn, bookId }) => isbn ?? bookId),
    ]);
    // An entry without a title gives an empty array, which `flatMap` drops, so no gaps appear in
    // the joined text.
    const titles = watched.flatMap(({ title }) => (title ? common.bookTitle(title) : []));
    const about = isSearch ? t.identifyDetail : t.jobsDetail;
    // The detail prefers known titles, then the text for waiting scans, and last the general one.
    show(
      'identify',
      books.size > 0 && {
        kind: 'busy',
        title: (isSearch ? t.identifyTask : t.jobsTask)(books.size),
        detail: titles.join(' ') || (waiting.length > 0 ? scan.busyQuery : about),
      },
    );
  };
  const stops = [
    subscribeWaitingScans((scans) => {
      waiting = scans;
      tell();
    }),
    subscribeIdentifyWatch((entries) => {
      watched = entries;
      tell();
    }),
  ];
  return () => stops.forEach((stop) => stop());
};

export const feedSync: Feed = () => {
  return subscribeSync(({ running, catchingUp, pendingCount }) => {
    const t = currentStrings().capsule;
    if (running && catchingUp) {
      show('sync-catchup', { kind: 'busy', title: t.catchUpTask, detail: t.catchUpDetail });
    } else {
      // Calls `removeTask` directly because `show` has no way to pass on `immediate`.
      removeTask('sync-catchup', { immediate: true });
    }
    // Needs `running` to be false, whereas the catch-up task needs it to be true, so one report
    // never shows both.
    show(
      'sync',
      pendingCount > 0 &&
        !running && {
          kind: 'busy',
          quiet: true,
          title: t.syncTask(pendingCount),
          detail: t.syncDetail,
          actionLabel: t.open,
          onAction: () => void sync(),
        },
    );
  });
};

export const feedImports: Feed = () => {
  const stops = [
    subscribeImports(({ running }) => {
      const t = currentStrings().capsule;
      const first = running[0];
      // One task stands for all imports: with 3 and 4 books left, the title counts 7. A tap opens
      // the first of them.
      show(
        'import',
        !!first && {
          kind: 'busy',
          title: t.importTask(running.reduce((sum, { left }) => sum + left, 0)),
          detail: t.importDetail,
          actionLabel: t.open,
          onAction: () => openRoute(`/import/${first.id}`),
        },
      );
    }),
    onImportDone(({ id, shelved, check }) =>
      notify(currentStrings().capsule.importDone(shelved, check), {
        tone: 'success',
        unread: true,
        route: `/import/${id}`,
      }),
    ),
  ];
  return () => stops.forEach((stop) => stop());
};

export const feedShelving: Feed = () => {
  const stops = [
    subscribeBatchShelve(({ total, done }) => {
      const t = currentStrings().capsule;
      // With 10 books in total and 4 done, the title counts 6 and the detail gets 4 and 10. A
      // total of 0 removes the task.
      show(
        'batch-shelve',
        total > 0 && {
          kind: 'busy',
          title: t.shelveTask(total - done),
          detail: t.shelveDetail(done, total),
        },
      );
    }),
    onBatchShelveDone(({ ok, failed, from }) => {
      const t = currentStrings().seriesShelf;
      // One batch can cause both notices: 8 successes and 2 failures tell of each separately, and
      // only the failure leads back to `from`.
      if (ok > 0) notify(t.added(ok), { tone: 'success', unread: true, route: '/(tabs)' });
      if (failed > 0) notify(t.failed(failed), { tone: 'error', unread: true, route: from });
    }),
  ];
  return () => stops.forEach((stop) => stop());
};
