import { setImmediate as nextTurn } from 'node:timers/promises';

import { type Db, type Value } from '../../service/core/database';
import { startService } from '../../service/start';
import { signIn } from '../../service/test-client';
import { compareTimes, figure, processorTime } from './figure';
import { growService, LARGE_PHONE } from './grown-service';
import { NEEDING_MORE, usualRequests } from './usual-requests';

/**
 * How long one request may keep all others waiting, compared with the time to read all rows of a
 * large family.
 */
const MOST_TIMES = 2.5;
/**
 * The tables that a query may go through from end to end: `counter`, which has one row; `above` and
 * `json_each`, which only hold what belongs to the query itself; and the books for an import, since
 * a title there may mean any series.
 */
const MAY_BE_READ = /^(counter|above|json_each) |^books by .* \/import\//;

/** The longest time for which `work` keeps the service from answering other requests. */
async function longestTurn(work: () => Promise<unknown>): Promise<number> {
  let isOver = false;
  const end = nextTurn()
    .then(work)
    .finally(() => (isOver = true));
  let longest = 0;
  while (!isOver) longest = Math.max(longest, await processorTime(nextTurn));
  await end;
  return longest;
}

/** From now on, collects the queries that the service makes. */
function noteQueries(db: Db): Set<string> {
  const queries = new Set<string>();
  for (const way of ['get', 'all', 'run'] as const) {
    const query = db[way] as (sql: string, ...values: Value[]) => unknown;
    const noted: typeof query = (sql, ...values) => (queries.add(sql), query(sql, ...values));
    Object.assign(db, { [way]: noted });
  }
  return queries;
}

/** The tables that a query goes through from end to end. */
const scansOf = (db: Db, sql: string): string[] =>
  db
    .all<{ detail: string }>(`EXPLAIN QUERY PLAN ${sql}`)
    .flatMap(({ detail }) => /^SCAN (\w+)/.exec(detail)?.[1] ?? []);

/** How long a family's request keeps all others waiting once many families have read for years. */
export async function benchService(): Promise<void> {
  const running = await startService({ data: ':memory:', dev: true });
  const { db } = running.service;
  growService(running.service, { families: 20, books: 6000 });
  const requests = await usualRequests(running, await signIn(running, LARGE_PHONE));

  const queries = noteQueries(db);
  const scans = new Set<string>();
  const refused: string[] = [];
  const longest = { route: '', time: 0 };
  for (const { route, send } of requests) {
    queries.clear();
    // The first time isn't measured, since code and dictionaries are loaded then.
    if ((await send()) >= 400 && !NEEDING_MORE.includes(route)) refused.push(route);
    const time = await longestTurn(send);
    if (time > longest.time) Object.assign(longest, { route, time });
    for (const sql of [...queries])
      for (const table of scansOf(db, sql)) scans.add(`${table} by ${route}`);
  }
  const all = 'SELECT * FROM rows WHERE family_id = (SELECT family_id FROM users WHERE phone = ?)';
  const bare: number[] = [];
  for (let round = 0; round < 9; round += 1) {
    bare.push(await longestTurn(async () => db.all(all, LARGE_PHONE)));
  }
  await running.close();

  compareTimes(`All others wait for ${longest.route}`, [longest.time], bare, MOST_TIMES);
  const wrong = [...scans].filter((scan) => !MAY_BE_READ.test(scan));
  figure('Tables of all families read whole', wrong.join('\n') || 'none', wrong.length === 0);
  const which = refused.join('\n') || 'none';
  figure('Requests refused, beside those of NEEDING_MORE', which, refused.length === 0);
}
