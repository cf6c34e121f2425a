/*
 * Runs whole merges of two families against a fresh service and checks what a sync, a request or
 * the database shows afterwards. Mum and gran sign in, send rows to their own families, and
 * `merge` then lets gran's family end in mum's by a request and its acceptance. After that, the
 * tests that go on with gran's phone call `/auth/rescope` before they sync. A second sign-in with
 * mum's number gives a client that has synced nothing yet, so it shows the merged family as a new
 * phone would. One test merges with a stranger's family instead, and the last one calls
 * `mergeFamilies` directly.
 */
import { randomUUID } from 'node:crypto';

import { type PulledRow } from '@/api/wire/sync';

import { plainPhoto } from '../../tests/support/photos';
import { insertBook } from '../books/catalogue';
import { idOf, isbnOf } from '../catalogue/books';
import { unlistedEntries } from '../catalogue/unlisted-entries';
import { liveRows } from '../core/rows';
import { Person, testService } from '../test-client';
import { mergeFamilies } from './merge-families';

/**
 * `beforeEach` replaces these for every test, so no rows or clock changes carry over.
 * `service.service` is the inner service with its `db`, while `service.clock.now` can be moved
 * forward to make days pass.
 */
let service: Awaited<ReturnType<typeof testService>>;
let mum: Person;
let gran: Person;
beforeEach(async () => {
  service = await testService();
  mum = await service.signIn('13800000001');
  gran = await service.signIn('13800000002');
});
afterEach(() => service.close());

/**
 * Asks the service anew at each call, so that it shows members and merge requests that have come
 * since.
 */
const familyOf = async (who: Person) => (await who.get('/me')).body.family;

/** Gran's family becomes part of Mum's. Gran's phone doesn't know of it yet. */
async function merge(justBefore?: () => Promise<unknown>): Promise<void> {
  const { invite_code } = await familyOf(mum);
  // From gran's side, `theirs` is mum's family, so hers is the one that ends. With the other side,
  // the ids that the tests expect to stay would be the wrong ones.
  await gran.post('/family/merge/request', { invite_code, primary_side: 'theirs' });
  // The request is looked up before `justBefore` runs, so that nothing but the acceptance follows
  // what this callback has started.
  const { merge: asked } = await familyOf(mum);
  await justBefore?.();
  // The phone asks twice, since the first answer may have been lost.
  for (let times = 0; times < 2; times++) {
    expect((await mum.post(`/family/merge/${asked.id}/accept`)).status).toBe(200);
  }
}

/**
 * `values` is spread last, so a test can set its own `id`, `deleted` or `client_rev`. The default
 * `client_rev` of 0 is that of a row for which the phone knows no revision yet.
 */
const row = (values: object) => ({ id: randomUUID(), deleted: 0, client_rev: 0, ...values });
const child = (name: string, more = {}) => row({ name, ...more });
const ofChild = (child_id: string, more = {}) => row({ child_id, ...more });
/**
 * Both families use this same book and minute. Their readings then differ only in row id and
 * child, and have to stay separate readings all the same.
 */
const reading = { book_id: randomUUID(), read_at: '2026-03-01T19:00:00', duration_min: 10 };

test('two families become one, with one profile for a child that both know', async () => {
  // Gran's name for the child ends in a space and has a birthday, which mum's lacks. The two still
  // have to count as one child, and the birthday has to come along.
  const [ours, theirs, other] = [
    child('果果'),
    child('果果 ', { birthday: '2021-05-01' }),
    child('团子'),
  ];
  await mum.sync({
    children: [ours],
    goals: [ofChild(ours.id, { times_per_week: 3 })],
    reading_logs: [ofChild(ours.id, reading)],
  });
  // Kept in a variable because gran's phone sends the row with this id once more after the merge,
  // when its child has become `ours`.
  const unsent = ofChild(theirs.id, { times_per_week: 5 });
  await gran.sync({
    children: [theirs, other],
    goals: [unsent, ofChild(other.id, { times_per_week: 5 })],
    reading_logs: [ofChild(theirs.id, reading), ofChild(other.id, reading)],
  });
  // The aunt waits for approval in both families, so her two memberships meet in `moveMembers`. As
  // neither is active, the joined one stays pending. The cousin is approved at gran's alone and
  // has to stay active.
  const aunt = await service.signIn('13800000003');
  for (const home of [mum, gran]) {
    await aunt.scope('/family/join', { invite_code: (await familyOf(home)).invite_code });
  }
  const cousin = await service.signIn('13800000004');
  await cousin.scope('/family/join', { invite_code: (await familyOf(gran)).invite_code });
  await gran.post(`/family/members/${cousin.userId}/approve`);
  await merge();
  const { members } = await familyOf(mum);
  // Gran owned the family that ended. `moveMembers` turns `owner` into `admin`, so that the merged
  // family has a single owner.
  expect(members).toMatchObject([
    { role: 'owner' },
    { role: 'admin' },
    // Nobody has let her in yet.
    { id: aunt.userId, membership_status: 'pending' },
    { id: cousin.userId, membership_status: 'active', role: 'member' },
  ]);

  expect((await gran.scope('/auth/rescope')).gone.reason).toBe('merged');
  // Gran's phone still had these changes to send.
  await gran.sync({
    children: [{ ...theirs, name: '小果', gender: 'girl' }],
    goals: [{ ...unsent, times_per_week: 7 }],
    reading_logs: [ofChild(theirs.id, { ...reading, duration_min: 20 })],
  });
  await gran.scope('/auth/rescope');
  const { changes } = await gran.sync();
  // The late change from gran's phone fills in the gender, which the profile didn't have, but
  // doesn't rename the child to 小果.
  expect(changes.children).toEqual(
    expect.arrayContaining([
      expect.objectContaining({
        id: ours.id,
        name: '果果',
        birthday: '2021-05-01',
        gender: 'girl',
      }),
      expect.objectContaining({ id: other.id }),
    ]),
  );
  const children = (rows: { child_id: string }[]) => rows.map((one) => one.child_id).sort();
  expect(changes.children).toHaveLength(2);
  expect(children(changes.goals)).toEqual([ours.id, other.id].sort());
  // Mum's 3 times a week stays, although gran's row said 5 before the merge and 7 after it: the
  // joined child has one row of goals, that of the kept family.
  expect(changes.goals).toContainEqual(
    expect.objectContaining({ child_id: ours.id, times_per_week: 3 }),
  );
  // Three readings for `ours`: mum's, the one gran sent before the merge, and the one she sent
  // after it, which has a new id from `ofChild`.
  expect(children(changes.reading_logs)).toEqual([ours.id, ours.id, ours.id, other.id].sort());

  // Another phone of Gran's family still has its own profile of a child that was deleted since.
  await mum.sync({ children: [{ ...ours, deleted: 1, client_rev: 1e15 }] });
  // `theirs.id` now leads to the profile that mum has just deleted. The change must neither revive
  // that profile nor create a second one under the old id.
  await gran.sync({ children: [{ ...theirs, gender: 'boy' }] });
  const { id } = await familyOf(mum);
  expect(liveRows(service.service.db, id, 'children')).toMatchObject([{ id: other.id }]);
});

test('what one of two families has blocked stays blocked once they are one', async () => {
  const [ours, theirs] = [child('果果'), child('果果')];
  const prefer = async (who: Person, of: typeof ours, levels: Record<string, string>) => {
    // Each tag is sent twice, once for the whole family with `child_id` null and once for the
    // child. Gran's two tags thus make four rows.
    const said = Object.entries(levels).flatMap(([tag, level]) =>
      [null, of.id].map((child_id) => row({ tag, level, child_id })),
    );
    await who.sync({ children: [of], content_prefs: said });
  };
  // Mum's phone is brought up to date first, so that its sync after the merge holds only what the
  // merge has added.
  await mum.sync();
  await prefer(mum, ours, { violence: 'block' });
  await prefer(gran, theirs, { violence: 'notify', scary: 'block' });
  await merge();
  // Exactly two rows may arrive. Gran's `notify` for violence is dropped, for the family as well
  // as for the child, because mum's `block` is stricter. Her `block` for scary comes along for
  // both.
  expect((await mum.sync()).changes.content_prefs).toMatchObject(
    [null, ours.id].map((child_id) => ({ child_id, tag: 'scary', level: 'block', deleted: 0 })),
  );
});

test('a family with more books than one answer holds brings them all', async () => {
  const keys = ['slow-train', 'ducks', 'thunder', 'moss'];
  // The books go onto the shelf one request at a time, so they don't all come from one change.
  for (const key of keys) await gran.post(`/books/${idOf(key)}/shelf`);
  await mum.sync();
  await merge();
  // A page of 3 for 4 books: one answer can't hold them all. If the merge gave all four the same
  // revision, a sync couldn't stop between them and go on later.
  service.service.pageSize = keys.length - 1;
  const books = new Set<string>();
  // Two syncs are enough for 4 books at 3 a page. The fixed number of rounds ends the test even if
  // some book never arrives, and the set ignores a book that comes twice.
  for (let page = 0; page < 9; page += 1) {
    const { changes } = await mum.sync();
    for (const { id } of changes.books ?? []) books.add(id);
  }
  expect([...books].sort()).toEqual(keys.map(idOf).sort());
});

test('an invitation from before the merge brings nobody back who was removed', async () => {
  const { invite_code } = await familyOf(mum);
  const phone = '13800000002';
  service.clock.now += 61_000;
  const { dev_code: code } = (await service.call('/auth/sms/code', { phone })).body;
  // Gran has a family already, so signing in with mum's code leaves her an invitation and doesn't
  // move her.
  await service.call('/auth/sms/login', { phone, code, invite_code });
  const invites = async () => (await gran.get('/me')).body.invites;
  // Makes sure that the invitation exists before the merge. Without this, the empty list at the
  // end would prove nothing.
  expect(await invites()).toHaveLength(1);
  await merge();
  await mum.post(`/family/members/${gran.userId}/remove`);
  await gran.scope('/auth/rescope');
  expect(await invites()).toEqual([]);
});

test('who knows another family’s child can’t take it over by a merge of their own', async () => {
  const ours = child('果果');
  await mum.sync({ children: [ours] });
  const stranger = await service.signIn('13800000003');
  await stranger.sync({ children: [child('果果')] });
  // Gran sends mum's child, with the same id, into her own family. Her merge with the stranger
  // then joins this id with the stranger's child of the same name.
  await gran.sync({ children: [ours] });
  const { invite_code } = await familyOf(stranger);
  await gran.post('/family/merge/request', { invite_code, primary_side: 'theirs' });
  const { merge: asked } = await familyOf(stranger);
  await stranger.post(`/family/merge/${asked.id}/accept`);

  // What that merge has joined holds for those two families only. Mum's new name and her new goal
  // must stay with `ours.id`, not go over to the stranger's child.
  await mum.sync({ children: [{ ...ours, name: '小果' }], goals: [ofChild(ours.id)] });
  const newPhone = await service.signIn('13800000001');
  const { children, goals } = (await newPhone.sync()).changes;
  expect(children).toMatchObject([{ id: ours.id, name: '小果' }]);
  expect(goals).toMatchObject([{ child_id: ours.id }]);
});

test('cousins of one name stay apart; the one with the same birthday is the same child', async () => {
  // Three children named Leo, of whom the first and the last share a birthday. Only these two may
  // be joined; the one born in 2022 keeps a profile of its own.
  const [ours, cousin, same] = ['2020-01-01', '2022-02-02', '2020-01-01'].map((birthday) =>
    child('Leo', { birthday }),
  );
  await mum.sync({ children: [ours] });
  await gran.sync({ children: [cousin, same] });
  // After the merge, the child's devices may only do what both families have allowed.
  for (const [who, id, perm, allowed] of [
    [mum, ours!.id, 'manual_log', true],
    [mum, ours!.id, 'plan', false],
    [gran, same!.id, 'inventory', false],
  ] as const) {
    await who.post(`/family/children/${id}/perms`, { perm, allowed });
  }
  await merge();
  const { children } = (await (await service.signIn('13800000001')).sync()).changes;
  expect(children).toMatchObject([{ id: ours!.id }, { id: cousin!.id }]);
  const { perms } = (await mum.get(`/family/children/${ours!.id}/devices`)).body;
  // A permission holds only if it held on both sides. Mum allowed `manual_log`, but gran never
  // did, so it ends as false. Nobody touched `badges`, which stays at its default of true.
  expect(perms).toEqual({ inventory: false, plan: false, manual_log: false, badges: true });
});

test('a child with a tablet in both homes has read and written all by itself on each', async () => {
  const ours = child('果果');
  const tablets: Person[] = [];
  const readings: Record<string, unknown>[] = [];
  for (const who of [mum, gran]) {
    // Gran's profile has the same name but an id of its own, so the merge has two profiles and two
    // tablet accounts to join.
    const { id } = who === mum ? ours : child('果果');
    await who.sync({ children: [row({ id, name: '果果' })] });
    await who.post(`/family/children/${id}/consent`, { version: '2026-11-05' });
    const { code } = (await who.post(`/family/children/${id}/pair`)).body;
    const { token, user_id } = (await service.call('/auth/child-pair', { code })).body;
    const tablet = new Person(service.call, token, user_id);
    const note = { book_id: idOf('thunder'), body: 'secret', private: 1, created_at: '2026-03-01' };
    // The reading names the tablet's own account. It is kept so that gran's phone can send it
    // again later with an account that no longer exists by then.
    readings.push(ofChild(id, { ...reading, user_id }));
    // `slice(-1)` sends just the reading added in this round, not the one from the other home.
    await tablet.sync({ family_notes: [ofChild(id, note)], reading_logs: readings.slice(-1) });
    tablets.push(tablet);
  }
  // Gran's phone gets to know the tablet's reading here, before the merge.
  await gran.sync();
  await merge();
  // Gran's phone corrects a reading that it knows from before the merge. The reading still names
  // the old account of the tablet at Gran's, and must not bring that account back.
  await gran.scope('/auth/rescope');
  await gran.sync({ reading_logs: [{ ...readings[1], duration_min: 15 }] });
  await tablets[1]!.scope('/auth/rescope');
  for (const tablet of tablets) {
    // `since: 0` asks for everything from the beginning, so that rows a tablet has already seen
    // are checked, too.
    const { changes } = await tablet.sync({}, { since: 0 });
    const written = [...changes.family_notes, ...changes.reading_logs];
    const by = { child_id: ours.id, user_id: tablets[0]!.userId };
    // Two notes and two readings, whichever tablet asks. All four name mum's child and the account
    // of the first tablet, and the private notes reach both tablets because they now have one
    // author.
    expect(written).toEqual(Array(4).fill(expect.objectContaining(by)));
  }
  expect((await familyOf(mum)).child_accounts).toHaveLength(1);
});

test('a tablet that was off while two families merged ends with the child’s profile, for good', async () => {
  const theirs = child('果果');
  await gran.sync({ children: [theirs] });
  await gran.post(`/family/children/${theirs.id}/consent`, { version: '2026-11-05' });
  const { code } = (await gran.post(`/family/children/${theirs.id}/pair`)).body;
  const { token } = (await service.call('/auth/child-pair', { code })).body;
  await merge();
  const { devices } = (await mum.get(`/family/children/${theirs.id}/devices`)).body;
  // The tablet hasn't called since the merge, yet mum's family already lists it: the child came
  // along with its id, and its device with it.
  expect(devices).toHaveLength(1);
  // The order matters. Deleting the profile locks the tablet out; restoring it afterwards must not
  // let the tablet in again, so the second round expects another error and not a success.
  for (const [deleted, error] of [
    [1, 'child_profile_deleted'],
    [0, 'device_revoked'],
  ]) {
    await mum.sync({ children: [{ ...theirs, deleted, client_rev: 1e15 }] });
    const refused = await service.call('/auth/rescope', {}, token);
    expect(refused).toMatchObject({ status: 401, body: { code: error } });
  }
});

// Mum's plan covers 7 days from the start. After 6 days its last day is still running, so it stays
// the plan on show; after 7 it is over, and gran's newer one takes its place.
test.each([
  ['goes on while its days last', 6, 'ours'],
  ['gives way once its days are over', 7, 'theirs'],
])('the plan of a child that both know %s', async (_, days, shown) => {
  const of = { ours: child('果果'), theirs: child('果果') };
  // The row's id is simply `ours` or `theirs`, so that the last check can tell by it whose plan is
  // shown.
  const plan = (whose: keyof typeof of) =>
    row({ id: whose, child_id: of[whose].id, content: { days: Array(7).fill({ books: [] }) } });
  await mum.sync({ children: [of.ours], plans: [plan('ours')] });
  // The clock moves after mum's sync and before gran's, so mum's plan is `days` days old when
  // gran's begins.
  service.clock.now += days * 86_400_000;
  await gran.sync({ children: [of.theirs], plans: [plan('theirs')] });
  await merge();
  const { plans } = (await (await service.signIn('13800000001')).sync()).changes;
  expect(plans).toHaveLength(2);
  const live = plans.filter(({ deleted }: { deleted: number }) => !deleted);
  // The plan on show is the last live one. Both rows still arrive, but no live plan may name the
  // child id that has ended.
  expect(live.at(-1).id).toBe(shown);
  expect(live.map((one: { child_id: string }) => one.child_id)).not.toContain(of.theirs.id);
});

test('a book that both have keeps its place and what either has written', async () => {
  const place = row({ name: 'Study' });
  const away = { deleted: 1, away_reason: 'given', location_id: place.id };
  const at = { location_id: place.id };
  // Each book has mum's row, gran's row and the result. A live row wins over one that has gone:
  // `thunder` and `adun-no` stay on the shelf, without the place or the reason of the row that was
  // away. Between two live rows, gran's place and note fill the gaps in mum's. If both are away,
  // mum's reason and place stay.
  const stories = {
    'slow-train': [{}, { ...at, note: 'theirs' }, { deleted: 0, ...at, note: 'theirs' }],
    thunder: [{ note: 'ours' }, away, { deleted: 0, location_id: null, note: 'ours' }],
    'adun-no': [away, {}, { deleted: 0, location_id: null, away_reason: null }],
    'adun-letter': [away, { deleted: 1 }, away],
  };
  const shelf = (who: 0 | 1) =>
    Object.entries(stories).map(([key, told]) => row({ book_id: idOf(key), ...told[who] }));
  await mum.sync({ family_books: shelf(0) });
  await gran.sync({ book_locations: [place], family_books: shelf(1) });
  await merge();
  const { family_books } = (await (await service.signIn('13800000001')).sync()).changes;
  // Eight rows went in for four books, so each pair has to end as a single row.
  expect(family_books).toHaveLength(4);
  for (const [key, [, , expected]] of Object.entries(stories)) {
    expect(family_books).toContainEqual(
      expect.objectContaining({ book_id: idOf(key), ...expected }),
    );
  }
});

test.each([
  ['is one book', undefined, undefined, 1],
  ['is the one that has a name', undefined, 'A tale', 1],
  ['is two, if both have a name', 'A tale', 'Another', 2],
])('a barcode that no catalogue knows, scanned by both, %s', async (_, ours, theirs, books) => {
  // Nothing but the number ties the two scans together, so only the names can tell whether they
  // mean one book.
  const isbn = '9799900000011';
  for (const [who, title] of [
    [mum, ours],
    [gran, theirs],
  ] as const) {
    // `new` is an id that the phone made up for a book it can't look up. `id_map` in the answer
    // tells which id the service gave it.
    const { id_map } = await who.sync(
      {
        family_books: [row({ book_id: 'new', note: who === gran ? 'hers' : null })],
        reading_logs: [row({ ...reading, book_id: 'new' })],
      },
      { pending_books: [{ id: 'new', isbn }] },
    );
    if (title) await who.post(`/books/${id_map.books.new}/name-scanned`, { title });
  }
  await merge();
  const { changes } = await (await service.signIn('13800000001')).sync();
  const live = changes.family_books.filter(({ deleted }: { deleted: number }) => !deleted);
  expect(live).toHaveLength(books);
  // Mum's row has no note, so gran's has to survive even where the two rows become one.
  expect(live.map(({ note }: { note: string }) => note)).toContain('hers');
  const read = new Set(changes.reading_logs.map(({ book_id }: { book_id: string }) => book_id));
  // No reading is lost: there are always two, and they name as many different books as the shelf
  // holds.
  expect([changes.reading_logs.length, read.size]).toEqual([2, books]);
  expect(changes.books.map(({ title }: { title: string }) => title)).toContain(theirs ?? '待识别');
});

const BOXED = ['Moss', 'Mud', 'Rain'];
test.each([
  ['the kept family', BOXED, null],
  ['the other family', null, BOXED],
  ['both, each in its own way', ['Mud', 'Moss'], BOXED],
])('a box that both have stands there once, with its volumes, where %s split it', async (...of) => {
  const { service: real } = service;
  const [isbn, title] = ['9799900000011', 'Good Things (3 Books)'];
  const shared = insertBook(real, { isbn, title, meta_source: 'openlibrary' });
  const place = row({ name: 'Study' });
  await gran.sync({ book_locations: [place] });
  for (const [at, who] of [mum, gran].entries()) {
    const { id: family_id } = await familyOf(who);
    // `of` starts with the label of the case, so mum's titles are at 1 and gran's at 2. `null`
    // means that this family never split the box and has the shared book.
    const titles = of[at + 1];
    // A family that has split the box has it as a book of its own, apart from the shared one.
    const box = titles ? insertBook(real, { isbn, title, family_id }).id : shared.id;
    await who.post(`/books/${box}/shelf`);
    const volumes = titles && [...titles].map((one) => ({ title: one }));
    if (volumes) await who.post(`/books/${box}/volumes/confirm`, { volumes });
    // Only gran says where the box stands. The place has to be found on the one row that remains.
    await who.sync({
      reading_logs: [row({ ...reading, book_id: box })],
      family_books: who === gran ? [row({ book_id: box, location_id: place.id })] : [],
    });
  }
  await merge();
  await mum.sync();
  const { changes } = await (await service.signIn('13800000001')).sync();
  const live = changes.family_books.filter(({ deleted }: { deleted: number }) => !deleted);
  const bookOf = ({ book_id }: { book_id: string }) =>
    changes.books.find(({ id }: { id: string }) => id === book_id);
  const books = live.map(bookOf);
  // One box and three volumes, in the third case too: mum's Mud and Moss are matched with gran's
  // by title, and Rain is added.
  expect(books.map((book: { title: string }) => book.title).sort()).toEqual([title, ...BOXED]);
  const box = books.find(({ kind }: { kind: string }) => kind === 'set');
  const volumes = books.filter(({ parent_id }: { parent_id: string }) => parent_id === box.id);
  // In the third case both families numbered their volumes differently, Mud being 1 for mum and 2
  // for gran. After the join, no two volumes may share a number.
  expect(new Set(volumes.map((one: { volume_no: number }) => one.volume_no)).size).toBe(3);
  expect(live).toContainEqual(expect.objectContaining({ book_id: box.id, location_id: place.id }));
  expect(changes.reading_logs.map(bookOf)).toEqual([box, box]);
  expect((await mum.post('/books/scan', { isbn })).body).toMatchObject({ book_id: box.id });
});

const TITLE = 'Good Things';
const said = (volumes: string[]) => ({ volumes, self_no: 1, have: 'all', set_title: 'All Things' });
/**
 * What a family may have told the service about the book before the merge. The functions take the
 * same arguments, so that the test can pair them freely.
 */
const SAYS = {
  nothing: async () => {},
  split: (who: Person, id: string) =>
    who.post(`/books/${id}/volumes/confirm`, { volumes: BOXED.map((title) => ({ title })) }),
  'another title': (who: Person, id: string) =>
    who.post(`/books/${id}/proposals`, { values: { title: 'Ours' } }),
  'the set’s number': (who: Person, id: string) =>
    who.post(`/books/${id}/set-isbn/confirm`, said([TITLE, ...BOXED])),
  'a volume’s number': (who: Person, id: string) =>
    who.post(`/books/${id}/isbn-to-volume/confirm`, said(BOXED)),
};
// The number is how many rows the shelf should hold. A split gives the set and its 3 volumes, 4 in
// all. With the set's number, the book itself is a volume as well, which makes 5. A mere
// correction of the title adds none, so the larger answer decides.
test.each([
  ['another title', 'another title', 1],
  ['split', 'another title', 4],
  ['another title', 'a volume’s number', 4],
  ['the set’s number', 'nothing', 5],
  ['nothing', 'the set’s number', 5],
  ['a volume’s number', 'split', 4],
  ['split', 'the set’s number', 5],
] as const)('of a book that both have, one said: %s, the other: %s', async (one, other, count) => {
  const isbn = '9780140000016';
  const shared = insertBook(service.service, { isbn, title: TITLE, meta_source: 'openlibrary' });
  for (const [who, says] of [
    [mum, one],
    [gran, other],
  ] as const) {
    await who.post(`/books/${shared.id}/shelf`);
    await SAYS[says](who, shared.id);
  }
  await merge();
  await mum.sync();
  const { changes } = await (await service.signIn('13800000001')).sync();
  const live = changes.family_books.filter(({ deleted }: { deleted: number }) => !deleted);
  // A volume counts as its set, and the set as itself. If a second set were left over from the
  // other family, there would be two different ids here.
  const parents = live.map(({ book_id }: { book_id: string }) => {
    const { id, parent_id } = changes.books.find((book: { id: string }) => book.id === book_id);
    return parent_id ?? id;
  });
  expect([live.length, new Set(parents).size]).toEqual([count, 1]);
  expect((await mum.post('/books/scan', { isbn })).body.status).toBe('resolved');
});

test('what each of two families has corrected in a book that both have holds', async () => {
  const isbn = '9780140000016';
  const told = { isbn, title: TITLE, publisher: 'Guessed', pages: 30, pubdate: '2001' };
  const { id } = insertBook(service.service, { ...told, meta_source: 'openlibrary' });
  for (const [who, values] of [
    [mum, { publisher: 'Ours', pages: '32' }],
    [gran, { title: 'Better Things', pages: '34', pubdate: '2002' }],
  ] as const) {
    await who.post(`/books/${id}/shelf`);
    await who.post(`/books/${id}/proposals`, { values });
  }
  await merge();
  const { book } = (await mum.post('/books/scan', { isbn })).body;
  expect(book).toMatchObject({ title: 'Better Things', publisher: 'Ours', pubdate: '2002' });
  // Both families corrected the pages, so either value is accepted. What only one of them
  // corrected has to survive, whichever side it came from.
  expect([32, 34]).toContain(book.pages);
});

const bring = async (who: Person, title: string, isbn?: string) => {
  const told = { title, isbn, source: isbn ? 'openlibrary-search' : 'manual' };
  const { book } = (await who.post('/books/adopt', told)).body;
  await who.post(`/books/${book.id}/shelf`);
};
/**
 * Starts from revision 0, since a row on the shelf may name a book that mum's phone got in an
 * earlier sync. A book missing from the answer would show as undefined in the list.
 */
const titlesAtHome = async () => {
  const { books, family_books } = (await mum.sync({}, { since: 0 })).changes;
  return family_books
    .filter(({ deleted }: PulledRow) => !deleted)
    .map(({ book_id }: PulledRow) => books.find(({ id }: PulledRow) => id === book_id)?.title)
    .sort();
};

test('a book that one family has scanned and the other found by its title is one; two that both have typed aren’t', async () => {
  const owls = { title: 'Owls', isbn: '9780140000047', meta_source: 'openlibrary' };
  insertBook(service.service, owls);
  await gran.post('/books/scan', { isbn: owls.isbn });
  // Mum's search found Owls under another number than the one gran scanned. A number found by
  // title doesn't say which edition is at home, so the scanned one may stand for both.
  await bring(mum, 'Owls', '9780140000085');
  // Neither number nor search backs a typed title, so two entries called Winter may be different
  // books and stay apart.
  for (const who of [mum, gran]) await bring(who, 'Winter');
  await merge();
  await mum.sync();
  expect(await titlesAtHome()).toEqual(['Owls', 'Winter', 'Winter']);
});

test('two editions that one family has scanned stay two, where the other had found one of them', async () => {
  const [found, other] = ['9780140000085', '9780140000047'];
  insertBook(service.service, { title: 'Owls', isbn: other, meta_source: 'openlibrary' });
  for (const who of [mum, gran]) await bring(who, 'Owls', found);
  // Gran has had both numbers in front of the camera, so she owns two editions. Mum's find must
  // join the equal one without pulling the other in.
  for (const isbn of [found, other]) await gran.post('/books/scan', { isbn });
  await merge();
  await mum.sync();
  expect(await titlesAtHome()).toEqual(['Owls', 'Owls']);
});

test('a reading that is sent again after the merge undoes nothing that was corrected since', async () => {
  const [ours, theirs] = [child('果果'), child('果果')];
  const read = ofChild(theirs.id, reading);
  await mum.sync({ children: [ours] });
  await gran.sync({ children: [theirs], reading_logs: [read] });
  await merge();
  const { changes, family_id } = await mum.sync();
  const [known] = changes.reading_logs;
  // With `known.rev`, mum's phone says that it corrects the row as the merge left it.
  await mum.sync({ reading_logs: [{ ...known, client_rev: known.rev, duration_min: 25 }] });
  await gran.scope('/auth/rescope');
  // The same row as before the merge, with the old child id and `client_rev` 0. The service has to
  // recognise it as something it has already taken in, or the 10 minutes would replace mum's 25.
  await gran.sync({ reading_logs: [read] });
  const logs = liveRows(service.service.db, family_id, 'reading_logs');
  expect(logs).toMatchObject([{ child_id: ours.id, duration_min: 25 }]);
});

test('what the service is about to find for one family, the other one gets', async () => {
  const [found] = unlistedEntries;
  // A table with a heading and one book. The title is in quotes, so that a comma in it wouldn't
  // start a new column.
  const table = `ISBN,书名\n${isbnOf(found!)},"${found!.title}"`;
  const data_b64 = Buffer.from(table).toString('base64');
  const { id } = (await gran.post('/import/parse', { data_b64 })).body;
  await gran.post(`/import/${id}/commit`);
  await merge();
  // The search for the book is still outstanding when the families merge. Moving the clock lets it
  // come due afterwards, when its family id must already be that of mum's family.
  service.clock.now += 60_000;
  expect((await mum.get(`/import/${id}`)).body).toMatchObject({ status: 'done' });
  const { family_id } = await mum.sync();
  expect(liveRows(service.service.db, family_id, 'family_books')).toHaveLength(1);
});

test('photos that are on their way while the families merge are there afterwards', async () => {
  const places = Array.from({ length: 8 }, (_, n) => row({ name: `Room ${n}` }));
  await gran.sync({ book_locations: places });
  const image_base64 = await plainPhoto();
  const send = () => places.map(({ id }) => gran.post(`/locations/${id}/photo`, { image_base64 }));
  // `race` returns with the first of eight answers, so up to seven photos may still be on their
  // way when mum accepts.
  await merge(() => Promise.race(send()));
  const { changes } = await (await service.signIn('13800000001')).sync();
  const photos = changes.book_locations.map((place: { photo_url?: string }) => place.photo_url);
  expect(photos).toEqual(places.map(() => expect.any(String)));
});

test('of the pictures of a child that both know, the kept family’s stays', async () => {
  const paths: string[] = [];
  for (const who of [mum, gran]) {
    const mia = child('Mia');
    await who.sync({ children: [mia] });
    const image = { image_base64: await plainPhoto() };
    paths.push((await who.post(`/children/${mia.id}/avatar`, image)).body.avatar_url);
  }
  await merge();
  // The other family's picture isn't deleted at once but after some days, so the clock moves on by
  // eight.
  service.clock.now += 8 * 86_400_000;
  const { status } = await mum.get(paths[0]);
  const left = service.service.db.all<{ path: string }>('SELECT path FROM photos');
  // `paths[0]` is mum's, as she is first in the loop. It has to be served still, and to be the
  // only one left in the table.
  expect([status, left]).toMatchObject([200, [{ path: paths[0] }]]);
});

test('a book that is put back on the shelf while the families merge is there', async () => {
  const book = row({ book_id: idOf('slow-train') });
  await gran.sync({ family_books: [book] });
  const { push_revs } = await gran.sync({ family_books: [{ ...book, deleted: 1 }] });
  await merge();
  await gran.scope('/auth/rescope');
  // The revision that gran's old family gave to the deletion. It shows that her phone knew of the
  // deletion and puts the book back on purpose.
  const client_rev = push_revs[`family_books:${book.id}`];
  await gran.sync({ family_books: [{ ...book, client_rev, note: 'found again' }] });
  const { family_books } = (await (await service.signIn('13800000001')).sync()).changes;
  expect(family_books).toMatchObject([{ id: book.id, deleted: 0 }]);
});

test('a scan whose answer was lost before the merge brings no book back that has gone since', async () => {
  // Three rows with ids of their own for one book: mum's, gran's first scan and gran's second
  // scan.
  const [ours, theirs, again] = [1, 2, 3].map(() => row({ book_id: idOf('slow-train') }));
  const gone = { deleted: 1, away_reason: 'returned' };
  await mum.sync({ family_books: [{ ...ours, ...gone }] });
  const { push_revs } = await gran.sync({ family_books: [theirs] });
  // Names this one sync, so that the phone can say later, with `unacked`, that it never got the
  // answer.
  const push_id = randomUUID();
  await gran.sync({ family_books: [again] }, { push_id });
  const client_rev = push_revs[`family_books:${theirs!.id}`];
  await gran.sync({ family_books: [{ ...theirs, ...gone, client_rev }] });
  await merge();
  await gran.scope('/auth/rescope');
  // The second scan is sent again as if it were new. It was taken in before gran returned the
  // book, so the row that remains, mum's, has to stay deleted.
  await gran.sync({ family_books: [again] }, { unacked: [push_id] });
  const { family_books } = (await (await service.signIn('13800000001')).sync()).changes;
  expect(family_books).toMatchObject([{ id: ours!.id, deleted: 1 }]);
});

/**
 * These tables stay with the family that ends. Sessions and their tokens let a phone learn of the
 * merge. Codes and invitations were for that family only, a consent tells in which family it was
 * given, and exports only count towards that family's limit.
 */
const STAYING = ['consents', 'earlier_tokens', 'exports', 'invites', 'pair_codes', 'sessions'];

test('a merge takes along every table that belongs to a family, but for those that stay', async () => {
  const { db } = service.service;
  const [from, into] = [(await familyOf(gran)).id, (await familyOf(mum)).id];
  // Reads the tables from the schema itself. A new table with a `family_id` therefore fails this
  // test until a merge moves its rows or it is added to `STAYING`.
  const tables = db.all<{ name: string }>(
    `SELECT t.name FROM sqlite_schema t JOIN pragma_table_info(t.name) c
     WHERE t.type = 'table' AND c.name = 'family_id' ORDER BY t.name`,
  );
  // A table's name can't be a bound parameter, so it is put into the text of the statement.
  const count = (table: string, family: string) =>
    db.get<{ n: number }>(`SELECT COUNT(*) AS n FROM ${table} WHERE family_id = ?`, family)!.n;
  for (const { name } of tables) {
    // Tables that the sign-in has already filled need no invented row.
    if (count(name, from)) continue;
    // Only the columns that an insert can't do without, and `family_id`, which may be nullable and
    // would otherwise be left out.
    const columns = db
      .all<{ name: string }>(
        `SELECT name FROM pragma_table_info(?) WHERE "notnull" OR pk OR name = 'family_id'`,
        name,
      )
      .map((column) => column.name);
    // All the remaining columns accept an empty object.
    const known: Record<string, string> = { family_id: from, user_id: gran.userId };
    const values = columns.map((column) => known[column] ?? '{}');
    db.run(`INSERT INTO ${name} (${columns}) VALUES (${values.map(() => '?')})`, ...values);
  }
  // Counted after the invented rows are in and before the merge, so that any growth comes from the
  // merge.
  const before = tables.map(({ name }) => count(name, into));
  mergeFamilies(service.service, from, into);
  // A table stays if the kept family gained no row in it, or if the ended family still has one. A
  // table that is only copied, or only emptied, would therefore show up here as well.
  const staying = tables.filter(
    ({ name }, at) => count(name, into) === before[at] || count(name, from),
  );
  // The tables come sorted by name, so `STAYING` has to be in alphabetical order.
  expect(staying.map(({ name }) => name)).toEqual(STAYING);
});
