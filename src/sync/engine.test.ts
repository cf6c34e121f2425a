/*
 * Drives whole sync passes from a signed-in phone against a test service, each test with a new
 * pair of them. Tests put their own answers in front of the service through `service.between`,
 * which can refuse, delay or replace what `/sync` says while other requests go through. They then
 * check the sync state, the phone's database and the requests that the service heard.
 */
import { waitFor } from '@testing-library/react-native';

import { type SyncResponse } from '@/api/wire/sync';

import { openPhone, type Phone } from '../../tests/support/phone';
import { answerOf, serviceForTest, type TestService } from '../../tests/support/service';

import { type SyncState } from './index';

const mockAsk = jest.fn(async (_question: { title: string }) => null);
// Jest moves this call above the imports, and allows the factory to name outside variables only if
// they begin with `mock`. The inner arrow function reads `mockAsk` only when a dialog is asked
// for, after it has been set.
jest.mock('@/platform/dialog', () => ({
  ask: (question: { title: string }) => mockAsk(question),
}));

let service: TestService;
let phone: Phone;
beforeEach(async () => {
  service = await serviceForTest();
  phone = await openPhone(service);
  await phone.signIn('13800000001');
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});
afterEach(async () => {
  service.between = null;
  phone.close();
  await service.close();
});

/** Answers syncs with what `next` returns. Other requests go to the service. */
function answerSyncs(next: (body: any) => Partial<SyncResponse> | Promise<Partial<SyncResponse>>) {
  // The default answer has an empty `id_map`, which counts as an answer to the push. `next` can
  // override each field, or take its time to hold the pass in the middle of a request.
  service.between = async ({ path, body }, answer) => {
    if (path !== '/sync') return answer();
    const said = { cursor: 1, id_map: {}, ...(await next(body)) };
    return { status: 200, text: async () => JSON.stringify(said), headers: new Map() } as never;
  };
}

/**
 * `detail` is what ends up as the error in the sync state; `code` tells the app the kind of
 * refusal.
 */
const refuseSyncs = (status: number, code: string) => {
  service.between = async ({ path }, answer) => {
    if (path !== '/sync') return answer();
    const body = JSON.stringify({ detail: 'no', code });
    return { status, text: async () => body, headers: new Map() } as never;
  };
};

test('a quiet pass is one request, and writes nothing but its markers', async () => {
  await phone.children.upsertChild({ name: 'Mia', birthday: null });
  // These passes come first so that the measured one has nothing left to exchange.
  await phone.syncs();
  await phone.syncs();
  await service.idle();
  const db = await phone.db.getDb();
  // The triggers note the keys of new rows and of values that really change. Writing the same
  // value again through an update leaves no trace.
  await db.exec(`CREATE TABLE written (key TEXT);
    CREATE TRIGGER a AFTER INSERT ON kv BEGIN INSERT INTO written VALUES (new.key); END;
    CREATE TRIGGER b AFTER UPDATE ON kv WHEN old.value <> new.value
      BEGIN INSERT INTO written VALUES (new.key); END;`);
  const requests = service.heard.length;
  const states: SyncState[] = [];
  phone.sync.subscribeSync((state) => states.push(state));

  await phone.syncs();
  await service.idle();
  expect(service.heard.slice(requests)).toEqual(['POST /sync']);
  expect(await db.getAll(`SELECT DISTINCT key FROM written`)).toEqual([{ key: 'last_synced_at' }]);
  // The first entry is the state at the time of subscribing; the others are the start and the end
  // of the pass.
  expect(states.map(({ running, error }) => [running, error])).toEqual([
    [false, null],
    [true, null],
    [false, null],
  ]);
  expect(states[2]!.lastSyncedAt).not.toBe(states[0]!.lastSyncedAt);
});

test('a pass ends after 20 pages, and when the service goes in circles', async () => {
  let pages = 0;
  // The cursor moves on each time and more is always promised, so only the engine's limit of 20
  // pages ends the pass. It still counts as a completed sync.
  answerSyncs(() => ({ cursor: ++pages, more: true }));
  await phone.syncs();
  expect(pages).toBe(20);
  expect(await phone.kv.kvGet('last_synced_at')).not.toBeNull();

  // Here the cursor stays where it was. One request, the 21st in all, is enough to see that asking
  // again would bring nothing new.
  answerSyncs(({ since }) => ({ cursor: since, more: !!++pages }));
  await phone.syncs();
  expect(pages).toBe(21);
});

test('pushes without an answer are named until one comes', async () => {
  await phone.children.upsertChild({ name: 'Mia', birthday: null });
  const sent: { push_id: string; unacked: string[] }[] = [];
  answerSyncs((body) => {
    sent.push(body);
    // `JSON.stringify` leaves out undefined fields, so this answer has no `id_map` and the push
    // stays unanswered.
    return { id_map: undefined };
  });
  for (let at = 0; at < 9; at++) await phone.sync.sync();
  // The ninth request names the pushes of the second to the eighth. The first is no longer among
  // them, so the list stays at seven.
  expect(sent[8]!.unacked).toEqual(sent.slice(1, 8).map((body) => body.push_id));
  expect(await phone.sync.pendingCount()).toBe(1);
  answerSyncs(() => ({}));
  await phone.syncs();
  expect(await phone.kv.kvGet('sync_unacked')).toBeNull();
});

// `backOnline` resolves when a pass succeeds after one that failed, not when the failure is noted.
test('what didn’t come from a service that was away comes once that answers again', async () => {
  let isBack = false;
  void phone.network.backOnline().then(() => (isBack = true));
  refuseSyncs(502, '');
  await phone.sync.sync();
  expect(isBack).toBe(false);
  service.between = null;
  await phone.syncs();
  expect(isBack).toBe(true);
});

test('an update that pulls everything again tells what is new, a first download that broke off doesn’t', async () => {
  await phone.syncs();
  const wishComes = async (title: string) => {
    const wish = { id: title, book_id: title, child_id: 'mia', review_status: 'pending', rev: 9 };
    const changes = { books: [{ id: title, title }], wishlist: [wish] };
    answerSyncs(() => ({ changes }) as Partial<SyncResponse>);
    await phone.syncs();
  };
  // Without this marker the engine takes the pass for a first download, so Bear isn't news. That
  // pass sets the marker again.
  await phone.kv.kvDel('last_synced_at');
  await wishComes('Bear');
  // Only the cursor is gone now. Everything is pulled from the start, but the marker says that a
  // download was once completed, so Duck is news.
  await phone.kv.kvDel('sync_cursor');
  await wishComes('Duck');
  // Waiting for Duck first gives the notices time to arrive; only then does the absence of Bear
  // mean something.
  await waitFor(() => expect(phone.told().join()).toContain('Duck'));
  expect(phone.told().join()).not.toContain('Bear');
});

test('an answer for a family that the phone has left changes nothing', async () => {
  let asked = 0;
  answerSyncs(async () => {
    asked += 1;
    const children = [{ id: 'theirs', name: 'Not ours', rev: 1 }];
    if (asked > 1) return {};
    // The scope is left while the answer is on its way. The engine drops that answer and begins a
    // second pass, which explains the two requests and the missing error.
    await phone.scope.wipeLocalScope();
    return { changes: { children } };
  });
  expect((await phone.sync.sync()).error).toBeNull();
  expect(asked).toBe(2);
  expect(await phone.children.countChildren()).toBe(0);
});

test('what was written in one family is never sent to the next', async () => {
  await phone.children.upsertChild({ name: 'Mia', birthday: null });
  let moves: Promise<unknown> | null = null;
  // The slot is asked while a pass is under way, so the family changes after the child was written
  // but before it is sent. `??=` keeps it to one move, even if the slot is asked again.
  phone.sync.homeDecorSlots.decorVer.fill(async () => {
    moves ??= phone.session.createFamily('Another');
    await moves;
    return null;
  });
  await phone.syncs();
  expect(moves).not.toBeNull();
  expect(await phone.children.countChildren()).toBe(0);
});

test('the service moves a phone to another family: everything begins anew', async () => {
  await phone.children.upsertChild({ name: 'Mia', birthday: null });
  await phone.syncs();
  const asked: number[] = [];
  answerSyncs(({ since }) => {
    asked.push(since);
    return { family_id: 'another' };
  });
  await phone.syncs();
  // The first request goes on from the old family's cursor. The answer names another family, so
  // the local data is wiped and the next request starts from 0.
  expect(asked).toEqual([expect.any(Number), 0]);
  expect(asked[0]).toBeGreaterThan(0);
  expect(await phone.children.countChildren()).toBe(0);
  expect(await phone.kv.kvGet('active_family_id')).toBe('another');
  expect(await phone.kv.kvGet('user_id')).not.toBeNull();
});

test('a session that has ended signs out, and says why once; a lost permission is asked about', async () => {
  refuseSyncs(403, 'not_allowed');
  expect((await phone.sync.sync()).error).toBe('no');
  // A 403 makes the engine ask for the user's rights without waiting for the reply. Waiting here
  // shows that it did.
  await service.answered('GET /me');
  refuseSyncs(401, 'device_revoked');
  expect((await phone.sync.sync()).error).toBe('登录已过期，请重新登录');
  expect(await phone.token.getToken()).toBeNull();
  // Nobody is signed in now, so the app itself refuses, with an error that has no code. That is
  // why no second dialog opens.
  await phone.sync.sync();
  const why = '这台设备的登录已被撤销，请重新登录';
  expect(mockAsk.mock.calls).toEqual([[expect.objectContaining({ title: why })]]);
});

test('why a sync failed is no matter of the next family', async () => {
  const errors: (string | null)[] = [];
  phone.sync.subscribeSync(({ error }) => errors.push(error));
  refuseSyncs(403, 'not_allowed');
  await phone.sync.sync();
  expect(errors.at(-1)).toBe('no');
  // Leaving the family has to reset the error and tell the listeners, without another sync.
  await phone.scope.wipeLocalScope();
  expect(errors.at(-1)).toBeNull();
});

test('a refused sync of somebody who was just let in starts no other one', async () => {
  await phone.access.setCachedMembership('pending');
  let refused = 0;
  // Only the first four syncs are refused, so that a loop of refusals would come to an end and
  // show in the count.
  service.between = async ({ path }, answer) =>
    path === '/sync' && ++refused < 5 ? answerOf(403) : answer();
  await phone.session.fetchMe();
  await phone.sync.waitForSyncIdle();
  // The second `GET /me` follows the refusal. It is made with `maySync: false`; otherwise it could
  // start the next sync, and so on.
  await service.answered('GET /me', 2);
  await phone.sync.waitForSyncIdle();
  expect(refused).toBe(1);
});

test('who needs fresh data waits for a pass of their own, but not for ever', async () => {
  let release!: () => void;
  const held = new Promise<void>((resolve) => (release = resolve));
  answerSyncs(() => held.then(() => ({})));
  const first = phone.sync.sync();
  expect((await phone.sync.sync()).running).toBe(true);
  expect(await phone.sync.waitForSyncIdle(0)).toBe(false);
  // The 20 ms run out while the first pass is still held, so this call never starts a pass of its
  // own.
  expect(await phone.sync.syncFresh(20)).toMatchObject({ running: true });
  const fresh = phone.sync.syncFresh(5000);
  release();
  await first;
  expect(await fresh).toMatchObject({ running: false, error: null });
  // One request is the held pass, the other is the pass that `fresh` began after it.
  expect(service.heard.filter((one) => one === 'POST /sync')).toHaveLength(2);
});

test('a database that fails for a moment doesn’t end syncing for good', async () => {
  const db = await phone.db.getDb();
  // The pass fails at its first read from `kv`. If `running` stayed true after that, every later
  // `sync` would return at once without doing anything.
  await db.exec(`ALTER TABLE kv RENAME TO away`);
  expect(await phone.sync.sync()).toMatchObject({ running: false, error: expect.any(String) });
  await db.exec(`ALTER TABLE away RENAME TO kv`);
  await phone.syncs();
});
