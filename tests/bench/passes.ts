/*
 * Measures sync passes between simulated phones and a service that keeps its data in memory. Two
 * phones sign in, and a large library is written straight into the service for one of them. That
 * phone downloads it, makes a pass with nothing new, and then sends single readings, timed against
 * the other phone, whose family has no such library. The steps build on each other, so their order
 * matters.
 */
import { type SqlRow } from '@/platform/sqlite-types';

import { insertBook, makeKnown } from '../../service/books/catalogue';
import { writeRow } from '../../service/core/rows';
import { type RunningService, startService } from '../../service/start';
import { TABLES } from '../../service/sync/tables';
import { Clock } from '../simulation/clock';
import { Phone } from '../simulation/phone';
import { ask } from '../support/ask';
import { Chance } from '../support/chance';
import { largeFamily } from '../support/large-family';
import { compare, figure } from './figure';

/** Puts the library of a family that has read for years into the service. */
function fillFamily({ service }: RunningService, familyId: string): number {
  const { db } = service;
  const family = largeFamily();
  const tables = ['children', 'family_books', 'reading_logs'];
  db.transaction(() => {
    for (const { id, title, author, publisher, kind, parent_id, volume_no } of family.books!) {
      const book = { id, title, author, publisher, kind, parent_id, volume_no };
      insertBook(service, book as Parameters<typeof insertBook>[1]);
    }
    for (const table of tables) {
      for (const { id, rev: _, deleted, ...values } of family[table]!) {
        if (values.book_id) makeKnown(db, familyId, values.book_id as string);
        writeRow(service, familyId, table, id, values, { deleted: deleted === 1 });
      }
    }
  });
  // Books are left out of this sum, because the phone's count is taken over the same three tables.
  return tables.reduce((sum, table) => sum + family[table]!.length, 0);
}

/** All rows that the phone holds, and apart from them its marks, such as how far it has synced. */
function contentOf(phone: Phone): { rows: string; markers: SqlRow[] } {
  // The rows become one string, so a single `===` shows any change. The marks stay apart because a
  // quiet pass may move one of them.
  const tables = ['books', ...Object.keys(TABLES)];
  return {
    rows: JSON.stringify(tables.map((table) => phone.read(`SELECT * FROM ${table}`))),
    markers: phone.read('SELECT * FROM kv ORDER BY key'),
  };
}

/** What a sync pass costs, for a large family and a new one. */
export async function benchPasses(): Promise<void> {
  const running = await startService({ data: ':memory:', dev: true });
  let requests = 0;
  const world = {
    clock: new Clock(Date.now()),
    chance: new Chance(1),
    // Both phones send through here and share the counter, so it has to be set to zero right
    // before the pass that it should count.
    carry: (_: Phone, url: string, init: RequestInit) => {
      if (url.endsWith('/sync')) requests += 1;
      return ask(running, url, init);
    },
    hold: () => null,
    note: () => {},
    watch: () => {},
  };
  const signIn = async (number: string) => {
    const phone = new Phone(number, number, world);
    const app = phone.start();
    const { dev_code: code } = await app.sendSmsCode(number);
    await app.session.loginWithSms({ phone: number, code: code! });
    return phone;
  };
  const large = await signIn('13800000001');
  const small = await signIn('13800000002');
  try {
    const sent = fillFamily(running, large.familyId()!);
    await large.app.sync();
    const [{ held }] = large.read<{ held: number }>(
      `SELECT (SELECT COUNT(*) FROM children) + (SELECT COUNT(*) FROM family_books)
         + (SELECT COUNT(*) FROM reading_logs) AS held`,
    ) as [{ held: number }];
    figure('A first download in one pass', `${held} of ${sent} rows`, held === sent);

    // This pass isn't counted. What the download may have left to do can be done here, before the
    // first snapshot.
    await large.app.sync();
    const before = contentOf(large);
    requests = 0;
    await large.app.sync();
    const after = contentOf(large);
    // Marks are matched by position, which works because both snapshots are sorted by key. A new
    // key would have no partner or a wrong one, and so show up as written.
    const written = after.markers
      .filter(({ value }, at) => value !== before.markers[at]?.value)
      .map(({ key }) => key);
    // `every` also holds for an empty list, so the pass may leave `last_synced_at` as it was.
    figure(
      'A quiet pass',
      `${requests} request, writes ${written.join() || 'nothing'}`,
      requests === 1 &&
        after.rows === before.rows &&
        written.every((key) => key === 'last_synced_at'),
    );

    // Gets the small phone's first download out of the way, so that it isn't timed below.
    await small.app.sync();
    // Adds a reading before each sync, so that every round has something to send.
    const passOf = (phone: Phone) => async () => {
      await phone.app.logs.addReadingLog('a-book');
      await phone.app.sync();
    };
    // If the small family's typical pass takes 20 ms, the large one's may take up to 30.
    await compare('A reading is sent, 30,000 are there', passOf(large), passOf(small), 1.5);
  } finally {
    large.throwAway();
    small.throwAway();
    await running.close();
  }
}
