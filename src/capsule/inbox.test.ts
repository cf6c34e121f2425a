/*
 * Tests the stored inbox through the capsule's public functions and a real kv table. Feeds are
 * written or read directly in the table, while the capsule's state shows what was loaded. The
 * tests cover limits, failed reads, changes of user, the older shared feed and deletion. Each
 * starts with an empty table and ada signed in.
 */
import {
  clearInbox,
  deleteInboxesOf,
  dropInboxByRef,
  getCapsuleState,
  inboxHasRef,
  type InboxPin,
  notify,
  reloadInbox,
  resetCapsule,
  setInboxPins,
} from '@/capsule';
import { getDb } from '@/store/db';
import { kvGet, kvSet } from '@/store/kv';

/**
 * Has to match the prefix in the inbox module, which doesn't export it.
 */
const FEED = 'inbox_feed_v2:';
const DAY = 24 * 60 * 60 * 1000;

const signIn = async (user: string) => {
  await kvSet('user_id', user);
  await kvSet('active_family_id', 'home');
};
const entry = (title: string, daysAgo = 0) => ({ title, at: Date.now() - daysAgo * DAY });
const store = (user: string, entries: unknown) =>
  kvSet(`${FEED}${user}:home`, JSON.stringify(entries));
const stored = async (user: string) =>
  (JSON.parse((await kvGet(`${FEED}${user}:home`)) ?? '[]') as { title: string }[]).map(
    ({ title }) => title,
  );
const titles = () => getCapsuleState().inbox.map(({ title }) => title);
/**
 * The answer of inboxHasRef isn't used. Waiting for it gives the inbox time to load and take the
 * entry in, as notify isn't awaited.
 */
const post = async (title: string, ref?: string) => {
  notify(title, { silent: true, unread: true, ref });
  await inboxHasRef('');
};

beforeEach(async () => {
  resetCapsule();
  await (await getDb()).run('DELETE FROM kv');
  await signIn('ada');
});

test('what is kept outlives the app, up to 200 entries and 30 days', async () => {
  // Only 'new' is valid: 31 days is over the limit of 30, the third has no date, and 7 is no
  // record.
  await store('ada', [entry('new'), entry('old', 31), { title: 'no date' }, 7]);
  await post('newer');
  expect(titles()).toEqual(['newer', 'new']);
  expect(getCapsuleState().unseen).toBe(1);
  resetCapsule();
  await reloadInbox();
  expect(titles()).toEqual(['newer', 'new']);

  // With the new one there are 201 entries. The cut to 200 drops '199', so '198' is last.
  await store(
    'ada',
    Array.from({ length: 200 }, (_, at) => entry(`${at}`)),
  );
  await reloadInbox();
  await post('newest');
  expect(titles()).toHaveLength(200);
  expect(titles().at(-1)).toBe('198');

  await kvSet(`${FEED}ada:home`, 'not JSON');
  await reloadInbox();
  expect(titles()).toEqual([]);
});

test('an inbox that cannot be read is not written over', async () => {
  jest.spyOn(console, 'warn').mockImplementation();
  await store('ada', [entry('precious')]);
  const db = await getDb();
  // Without its table every read fails. The entry posted meanwhile stays in memory, since there is
  // no owner to store it under.
  await db.exec('ALTER TABLE kv RENAME TO kv_gone');
  await reloadInbox();
  await post('first');
  expect(titles()).toEqual(['first']);
  await db.exec('ALTER TABLE kv_gone RENAME TO kv');
  // This post loads again, because a failed load isn't kept. 'first' goes on top of the stored
  // feed, then 'second' on top of both.
  await post('second');
  expect(titles()).toEqual(['second', 'first', 'precious']);
  expect(await stored('ada')).toEqual(['second', 'first', 'precious']);
});

test('one user’s notices never reach another’s inbox', async () => {
  await store('ada', [entry('for Ada')]);
  await store('ben', [entry('for Ben')]);
  // Deliberately not awaited: the load for ada is still running when ben's begins, and must then
  // give way.
  const first = reloadInbox();
  await signIn('ben');
  await Promise.all([first, reloadInbox()]);
  expect(titles()).toEqual(['for Ben']);

  notify('late for Ben', { silent: true });
  const pins = setInboxPins([{ title: 'pin for Ben' } as InboxPin]);
  // Resets while the notice and the pins still wait for the inbox. Both see that a reset came
  // between and drop their change.
  resetCapsule();
  await signIn('ada');
  await Promise.all([reloadInbox(), pins]);
  expect(titles()).toEqual(['for Ada']);
  expect(getCapsuleState().pins).toEqual([]);
  expect(await stored('ada')).toEqual(['for Ada']);
});

test('the single feed of earlier versions moves to the first who looks', async () => {
  // The first load moves this feed to ada's key and deletes the old one, so ben finds nothing.
  await kvSet('inbox_feed', JSON.stringify([entry('from before')]));
  await reloadInbox();
  expect(titles()).toEqual(['from before']);
  await signIn('ben');
  await reloadInbox();
  expect(titles()).toEqual([]);
  expect(await stored('ada')).toEqual(['from before']);
});

test('entries go by what they are about, and an account takes all of its inboxes along', async () => {
  await post('a bulletin', 'bc:1');
  await post('a report');
  expect(await inboxHasRef('bc:1')).toBe(true);
  expect(await dropInboxByRef(['bc:1'])).toBe(1);
  expect(titles()).toEqual(['a report']);
  expect(getCapsuleState().unseen).toBe(1);

  await setInboxPins([{ title: 'a pin' } as InboxPin]);
  // The name begins with 'ada' on purpose: the colon after the user id in the key must keep this
  // feed from being deleted.
  await store('adam', [entry('for Adam')]);
  await deleteInboxesOf('ada');
  // Deleting has also removed the owner, so this clears memory only. Otherwise it would write an
  // empty feed back under ada's key.
  clearInbox();
  const db = await getDb();
  const left = await db.getAll<{ key: string }>(`SELECT key FROM kv WHERE key LIKE 'inbox%'`);
  expect(left).toEqual([{ key: `${FEED}adam:home` }]);
});
