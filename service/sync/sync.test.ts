/*
 * Runs a real service for each test and lets several people sync against it, to pin down what
 * becomes of rows when answers are lost, phones change hands, two people edit at once, or the
 * service falls back to an older copy. A test has one person push rows with `sync`, then looks at
 * what another person's next `sync` brings. A plain `sync()` goes on from that person's previous
 * answer, while `since: 0` asks for everything again. Where an answer must get lost, the test
 * posts to `/sync` by hand, so that the person's helper learns nothing from it. The order of the
 * calls is therefore part of each case.
 */
import { randomUUID } from 'node:crypto';

import { NOTHING_NEW } from '@/api/wire/sync';

import { coverPhoto } from '../../tests/support/photos';
import { idOf } from '../catalogue/books';
import { addNews } from '../core/news';
import { currentRev, leaveGap, patchRow, type Row, writeRow } from '../core/rows';
import { type Person, testService } from '../test-client';

/**
 * Taken from the helper's own return type, so that `service` keeps its exact shape without a
 * second declaration here.
 */
type Running = Awaited<ReturnType<typeof testService>>;
/**
 * Both variables are assigned anew before each test. Mum is signed in first, and the family that
 * the others join is hers.
 */
let service: Running;
let mum: Person;
beforeEach(async () => {
  service = await testService();
  mum = await service.signIn('13800000001');
});
// The next `beforeEach` overwrites `service`, so this is the last chance to close the one that the
// test has used.
afterEach(() => service.close());

/**
 * Asked of the service at each call, so the caller needs no copy of the code. `who` must belong to
 * a family already.
 */
const inviteCode = async (who: Person) => (await who.get('/me')).body.family.invite_code;

/**
 * Joining takes two steps in this order: the person asks with Mum's invite code, and Mum lets them
 * in. Between the two the person is only a pending member, whose sync is refused with 403, so a
 * test must wait for both before it syncs as a member.
 */
async function join(who: Person): Promise<void> {
  await who.scope('/family/join', { invite_code: await inviteCode(mum) });
  await mum.post(`/family/members/${who.userId}/approve`);
}

/**
 * Signs in with a fixed number, which makes him the same person wherever it is used. In this way a
 * second sign-in with Mum's number 13800000001 stands for Mum on another phone, not for somebody
 * new.
 */
async function dadJoins(): Promise<Person> {
  const dad = await service.signIn('13800000002');
  await join(dad);
  return dad;
}

/**
 * Builds a row as a phone makes it that has heard nothing of it from the service: a fresh id and
 * `client_rev` 0. `more` comes last, so it can replace any default, such as the book in
 * `shelved('', { book_id: 'a' })`. The same shape also serves for readings, notes and wishes.
 */
const shelved = (key: string, more = {}) => ({
  id: randomUUID(),
  book_id: idOf(key),
  location_id: null,
  deleted: 0,
  client_rev: 0,
  ...more,
});

test('who waits to be let in sees the catalogue alone, and who was let go is told so', async () => {
  await mum.sync({
    children: [{ id: randomUUID(), name: '果果', deleted: 0, client_rev: 0 }],
    family_books: [shelved('adun-letter')],
  });
  const dad = await service.signIn('13800000002');
  await dad.scope('/family/join', { invite_code: await inviteCode(mum) });
  // Posted by hand, since the refusal itself is what the test wants to see.
  expect(await dad.post('/sync', { since: 0 })).toMatchObject({
    status: 403,
    body: { code: 'pending_member' },
  });
  const { body } = await dad.get('/me');
  expect(JSON.stringify(body)).not.toContain('果果');
  // The catalogue gives him the series with its six volumes, but the shelf count stays 0 while he
  // waits, though Mum's family has a book on its shelf.
  const series = await dad.get(`/books/${idOf('adun-awake')}/series`);
  expect(series.body).toMatchObject({ total: 6, shelf_count: 0 });

  await mum.post(`/family/members/${dad.userId}/approve`);
  expect((await dad.sync()).changes.children).toHaveLength(1);
  await mum.post(`/family/members/${dad.userId}/remove`);
  // His old sign-in still names the family that he was removed from, so the sync fails instead of
  // answering with empty changes. Only `/auth/rescope` tells him why, and after it he syncs again
  // without seeing Mum's children.
  expect(await dad.post('/sync', { since: 0 })).toMatchObject({
    status: 401,
    reason: 'family-gone',
  });
  expect((await dad.scope('/auth/rescope')).gone.reason).toBe('removed');
  expect((await dad.sync()).changes.children).toBeUndefined();
});

test('a stranger can neither read nor change what is another family’s', async () => {
  const row = shelved('ducks', { note: '我们家的' });
  await mum.sync({ family_books: [row] });
  const stranger = await service.signIn('13800000005');
  // The stranger sends the very id of Mum's row. The answer must not give away her note, and Dad's
  // download afterwards proves that her row has not been overwritten either.
  const theirs = await stranger.sync({ family_books: [{ ...row, note: 'mine now' }] });
  expect(JSON.stringify(theirs)).not.toContain('我们家的');
  const dad = await dadJoins();
  expect((await dad.sync()).changes.family_books).toMatchObject([{ id: row.id, note: '我们家的' }]);
  expect((await stranger.post(`/family/members/${mum.userId}/remove`)).status).toBe(404);
});

test('the service’s own book lists stay as they are, whoever sends them', async () => {
  const id = idOf('list:calm-nights');
  const [list] = (await mum.sync()).changes.book_lists.filter(
    (one: { id: string }) => one.id === id,
  );
  // The change names the list's current revision, so it can't fail merely for being out of date.
  // `settle` makes any list that it stores a `family` one, so `official` in the answer shows that
  // the push never got that far.
  const answer = await mum.sync({ book_lists: [{ ...list, title: 'Mine', client_rev: list.rev }] });
  expect(answer.changes.book_lists).toMatchObject([{ id, title: list.title, kind: 'official' }]);
});

test('a push that arrives twice, or whose answer was lost, counts once', async () => {
  const dad = await dadJoins();
  await dad.sync();
  const row = shelved('ducks', { note: 'first' });
  // The push is kept as a whole, with its `push_id`, so that it can be sent again unchanged.
  // Posting it by hand leaves Mum's helper without the answer.
  const lost = { since: 0, push_id: randomUUID(), unacked: [], changes: { family_books: [row] } };
  await mum.post('/sync', lost);
  const [theirs] = (await dad.sync()).changes.family_books;
  await dad.sync({
    family_books: [{ ...theirs, note: 'dad knows better', client_rev: theirs.rev }],
  });

  await mum.post('/sync', lost);
  // Gran signs in on mum's phone, which sends the same row again.
  const gran = await service.signIn('13800000003');
  // Gran has to be in Mum's family before she sends. `lastSent` finds a row of another session
  // only if both the family and the print are the same.
  await join(gran);
  await gran.sync({ family_books: [row] });
  // Then mum's phone lies in a drawer for long.
  service.clock.now += 40 * 86_400_000;
  await dad.sync({ family_books: [shelved('tooth')] });
  // After 40 days the row comes in a new push, so the old push id is no help. What recognizes it
  // is the entry in `sent_rows`, which has no expiry. Dad's note stands, and the answer brings it
  // to Mum.
  const answer = await mum.sync({ family_books: [row] });
  expect(answer.changes.family_books).toContainEqual(
    expect.objectContaining({ id: row.id, note: 'dad knows better' }),
  );
});

test('Mum removes Dad and signs in on his phone, which repeats his change: her correction of it stays', async () => {
  const dad = await dadJoins();
  const row = shelved('ducks', { note: 'first' });
  await dad.sync({ family_books: [row] });
  const [theirs] = (await mum.sync()).changes.family_books;
  await mum.sync({ family_books: [{ ...theirs, note: 'better', client_rev: theirs.rev }] });
  await mum.post(`/family/members/${dad.userId}/remove`);

  // Mum signs in on dad's phone, which has never heard an answer.
  const onDads = await service.signIn('13800000001');
  // This is a new session, and another person than the one who sent the row first. The family and
  // the print still match Dad's entry, so the row counts as his old change come again and not as
  // Mum's wish to have `first` back.
  const answer = await onDads.sync({ family_books: [row] });
  expect(answer.changes.family_books).toMatchObject([{ id: row.id, note: 'better' }]);
});

test('Gran signs in on a phone that got no answer after taking a book off, and puts it back: it is on the shelf', async () => {
  const row = shelved('ducks');
  const { push_revs: revs } = await mum.sync({ family_books: [row] });
  // `push_revs` is keyed by table and row id, joined by a colon. With this revision the phone
  // shows that it knows the row as it was before the deletion.
  const known = { ...row, client_rev: revs[`family_books:${row.id}`] };
  const lost = randomUUID();
  await mum.sync({ family_books: [{ ...known, deleted: 1 }] }, { push_id: lost });
  const gran = await service.signIn('13800000003');
  await join(gran);
  // By its revision alone this edit knows nothing of the deletion and would lose to it. Naming the
  // unanswered push shows that Gran has the phone that took the book off: `followPhone` moves the
  // entries of Mum's session to hers, and the edit counts as made after the deletion.
  await gran.sync({ family_books: [{ ...known, note: 'back' }] }, { unacked: [lost] });
  const dad = await dadJoins();
  expect((await dad.sync()).changes.family_books).toMatchObject([{ note: 'back', deleted: 0 }]);
});

test('Dad puts a volume into a family set that Mum has dissolved: it is in no family set, and other sets keep their books', async () => {
  const set = { id: randomUUID(), title: 'Ours', deleted: 0, client_rev: 0 };
  const volume = shelved('flap-hat');
  const kept = { ...set, id: randomUUID() };
  const theirs = shelved('ducks', { set_id: kept.id });
  const { push_revs: revs } = await mum.sync({
    family_sets: [set, kept],
    family_books: [volume, theirs],
  });
  const dad = await dadJoins();
  await dad.sync();
  const client_rev = revs[`family_sets:${set.id}`];
  await mum.sync({ family_sets: [{ ...set, deleted: 1, client_rev }] });
  const filed = { ...volume, set_id: set.id, client_rev: revs[`family_books:${volume.id}`] };
  // Dad's phone has not heard that the set is gone. His push is accepted, but the reference to the
  // deleted set is emptied, so no book points to a set that doesn't exist.
  const answer = await dad.sync({ family_books: [filed] });
  expect(answer.changes.family_books).toMatchObject([{ id: volume.id, set_id: null }]);
  // A download from 0 is needed to see `theirs` too. It shows that only the dissolved set lost its
  // books.
  const { changes } = await mum.sync({}, { since: 0 });
  expect(changes.family_books).toContainEqual(
    expect.objectContaining({ id: theirs.id, set_id: kept.id }),
  );
});

test('of two bookcases that two parents put into each other, one holds both', async () => {
  const dad = await dadJoins();
  const bookcase = { role: 'shelf', parent_id: null, deleted: 0, client_rev: 0 };
  const hall = { ...bookcase, id: randomUUID(), name: 'Hall' };
  const attic = { ...bookcase, id: randomUUID(), name: 'Attic' };
  const { push_revs: revs } = await mum.sync({ book_locations: [hall, attic] });
  await dad.sync();
  // Makes the push that puts one bookcase into the other. It also changes name and role, so the
  // test can tell whether a refused move is dropped whole or only loses its parent.
  const into = (one: typeof hall, other: typeof hall) => {
    const photo = { ...one, name: '', role: 'photo', parent_id: other.id };
    return { book_locations: [{ ...photo, client_rev: revs[`book_locations:${one.id}`] }] };
  };
  await mum.sync(into(hall, attic));
  // Mum's move came first, so the hall stands in the attic. Dad's move would close the circle, and
  // nothing of it is kept: the attic still has its name, its role and no parent. The hall is in
  // the answer because Dad had not heard of Mum's move.
  expect((await dad.sync(into(attic, hall))).changes.book_locations).toMatchObject([
    { id: hall.id, parent_id: attic.id },
    { id: attic.id, name: 'Attic', role: 'shelf', parent_id: null },
  ]);
});

// Both cases send the same row with the same old revision after the note went from `before` to
// `after` and back. Only the sender differs, and that alone decides which note stands at the end.
test.each([
  ['a phone where she has signed in since: it is a repetition, and doesn’t count', true, 'before'],
  ['Dad’s phone, which knows nothing of it: it is his own, and counts', false, 'after'],
])('Mum takes a note back, and then it comes again from %s', async (_, isSignedInSince, note) => {
  const dad = await dadJoins();
  const row = shelved('ducks', { note: 'before' });
  // Returns the revision that the push has given the row, so that the next change can say which
  // state it knew.
  const write = async (who: Person, change: object) => {
    const { push_revs: revs } = await who.sync({ family_books: [{ ...row, ...change }] });
    return revs[`family_books:${row.id}`];
  };
  const known = await write(mum, {});
  const after = await write(mum, { note: 'after', client_rev: known });
  await write(mum, { client_rev: after });
  const phone = isSignedInSince ? await service.signIn('13800000001') : dad;
  await write(phone, { note: 'after', client_rev: known });
  expect((await mum.sync({}, { since: 0 })).changes.family_books).toMatchObject([{ note }]);
});

test('a row that is longer than any phone writes can still be changed and deleted', async () => {
  const note = '长'.repeat(30_000);
  const row = shelved('ducks', { note });
  const { family_id: family } = await mum.sync();
  // Written straight into the service, so the long note doesn't have to come in by a push. Only
  // the changes that follow go the way of a phone.
  writeRow(service.service, family, 'family_books', row.id, row);
  const place = { location_id: randomUUID() };
  // A `client_rev` of 1e15 lies above every revision that is given here, so the change can't be
  // taken for one made on an older state.
  await mum.sync({ family_books: [{ ...row, ...place, client_rev: 1e15 }] });
  const dad = await dadJoins();
  expect((await dad.sync()).changes.family_books).toMatchObject([{ note, ...place }]);
  await mum.sync({ family_books: [{ ...row, ...place, deleted: 1, client_rev: 1e15 }] });
  expect((await dad.sync()).changes.family_books).toMatchObject([{ deleted: 1 }]);
});

test('the service shelves a book by itself: phones hear that it has no place, so that none keeps a former one', async () => {
  const { family_id: family } = await mum.sync();
  const book = { book_id: idOf('ducks') };
  writeRow(service.service, family, 'family_books', randomUUID(), book);
  // The row was written without any `location_id`. The answer has to spell out `null`, because a
  // phone would take a missing column as not mentioned and keep the old place.
  expect((await mum.sync()).changes.family_books).toMatchObject([{ ...book, location_id: null }]);
});

test('the service goes back to an older copy: it gets back Mum’s note on a book and Dad’s place for it', async () => {
  const row = shelved('ducks');
  const dad = await dadJoins();
  await mum.sync({ family_books: [row] });
  const { db } = service.service;
  const counts = currentRev(db);
  // `lost` is a revision that the service gave before it went back to the older copy.
  leaveGap(service.service);
  const lost = counts + 500;
  // The phone's cursor is ahead of all that this copy knows. The answer has no changes and sets
  // the cursor back to the revision where the copy stands.
  const answer = await mum.sync({}, { since: lost });
  expect(answer).toMatchObject({ cursor: counts, changes: {} });

  const hers = await mum.sync({ family_books: [{ ...row, client_rev: lost, note: 'mum’s' }] });
  // Her phone may have deleted the book because it had become another one since. So it comes again.
  expect(hers.changes.books).toMatchObject([{ id: row.book_id }]);
  // Dad's `lost - 1` is another revision that this copy has never seen, so his empty note can't be
  // compared with a known state. It must not wipe out Mum's note, while his place, which nobody
  // else has set, has to count.
  const his = { ...row, client_rev: lost - 1, note: null, location_id: randomUUID() };
  const unheard = randomUUID();
  await dad.sync({ family_books: [his] }, { since: lost - 1, push_id: unheard });
  const place = { location_id: randomUUID() };
  // Dad moves the book once more before he hears an answer. The push names the unheard one, so the
  // new place replaces his own former one and Mum's note still stays.
  await dad.sync({ family_books: [{ ...his, ...place }] }, { unacked: [unheard] });
  expect((await mum.sync()).changes.family_books).toMatchObject([{ note: 'mum’s', ...place }]);
});

test('the service goes back to an older copy: Dad’s phone, which has an earlier note on a book, doesn’t undo Mum’s later one', async () => {
  const row = shelved('ducks');
  const dad = await dadJoins();
  await mum.sync({ family_books: [row] });
  const lost = currentRev(service.service.db) + 500;
  leaveGap(service.service);
  const earlier = { ...row, client_rev: lost, note: 'earlier' };
  // Mum's phone brings back what the older copy lacks. Only after that can she write `later` on
  // top, with the revision that this push gives her.
  const { push_revs } = await mum.sync({ family_books: [{ ...earlier, again: true }] });
  const client_rev = push_revs[`family_books:${row.id}`];
  await mum.sync({ family_books: [{ ...earlier, client_rev, note: 'later' }] });
  // His phone has the earlier note, and has only put the book somewhere else.
  const place = { location_id: randomUUID() };
  // Dad's note is the same as the one that Mum's phone has restored, so it is nothing that he has
  // written. Of his row only the place is a change.
  await dad.sync({ family_books: [{ ...earlier, ...place }] }, { since: lost });
  expect((await mum.sync()).changes.family_books).toMatchObject([{ note: 'later', ...place }]);
});

test('phones make up odd ids for new books: the news of what a child has shelved still names the right book', async () => {
  const { family_id: family } = await mum.sync();
  const batch = { child_id: 'mia', book_ids: ['a'], created_at: '2026-03-01 19:00:00' };
  addNews(service.service, { family }, 'child_shelf_batches', batch);
  // The first two ids are traps for anything that swaps ids in the news as if it were plain text:
  // a quotation mark occurs all over JSON, and `book_ids` is the name of the field itself. Only
  // the last id, `a`, is really in the batch.
  for (const id of ['"', 'book_ids', 'a']) {
    // The reading uses the made-up id before its book arrives, so the service meets the id first
    // and learns only in the next sync which book it means.
    await mum.sync({ reading_logs: [{ id, book_id: id, read_at: batch.created_at, deleted: 0 }] });
    const { id_map: ids } = await mum.sync({}, { pending_books: [{ id, title: `Book ${id}` }] });
    // Follows the same mapping in the expected batch. In the first two rounds nothing matches and
    // `a` stays; in the third it becomes the id that the service has given.
    batch.book_ids = batch.book_ids.map((one) => ids.books[one] ?? one);
  }
  expect((await mum.sync()).child_shelf_batches).toMatchObject([batch]);
});

test('the service goes back to an older copy: a reading that comes before its lost book finds it, and a child’s wish still waits for an answer', async () => {
  const dad = await dadJoins();
  const grandma = await service.signIn('13800000003');
  await join(grandma);
  const [child_id, lost, isbn] = [randomUUID(), randomUUID(), '9799900000018'];
  const child = { id: child_id, name: 'Mia', deleted: 0, client_rev: 0 };
  await mum.sync({ children: [child] });
  const rev = currentRev(service.service.db) + 500;
  leaveGap(service.service);

  // The reading names a book that the service doesn't know at this point. Once the book arrives in
  // the following sync, the stored reading has to name the id that the book was given.
  const about = { id: randomUUID(), book_id: lost, deleted: 0 };
  const read_at = '2026-03-01 19:00:00';
  await dad.sync({ reading_logs: [{ ...about, read_at, client_rev: 0 }] });
  const { id_map: ids } = await dad.sync(
    {},
    { pending_books: [{ id: lost, isbn, title: 'Ours' }] },
  );
  const { changes } = await mum.sync({}, { since: 0 });
  expect(changes.reading_logs).toMatchObject([{ book_id: ids.books[lost] }]);

  const asked = { id: randomUUID(), book_id: idOf('ducks'), child_id, deleted: 0 };
  const question = { ...asked, review_status: 'pending', client_rev: rev, again: true };
  // Neither sender is the child. For Grandma `reviewed` finds no stored wish and a `pending`
  // status, so `isBack` lets it in as pending. When Dad sends it the wish is there, `asked` is
  // null and differs from `pending`, so the stored answer is kept. A second phone thus can't turn
  // the restored question into an unasked one.
  for (const who of [grandma, dad]) await who.sync({ wishlist: [question] });
  expect((await mum.sync()).changes.wishlist).toMatchObject([{ review_status: 'pending' }]);
});

test.each([
  ['in a sync', {}],
  ['on the way into another family', { since: NOTHING_NEW }],
])('Mum’s phone sends an old change again %s: Dad’s newer note stays', async (_, more) => {
  const dad = await dadJoins();
  await mum.sync({ family_books: [shelved('ducks')] });
  const [row] = (await dad.sync()).changes.family_books;
  const changes = { family_books: [{ ...row, note: 'first', client_rev: row.rev }] };
  // The first sending goes by hand, so Mum's helper never hears its answer.
  await mum.post('/sync', { since: row.rev, push_id: randomUUID(), changes });
  const [theirs] = (await dad.sync()).changes.family_books;
  await dad.sync({ family_books: [{ ...theirs, note: 'better', client_rev: theirs.rev }] });
  // Seven ids that the service has never seen, and the push that carried the change is not among
  // them. The repetition must be recognized by the row itself, not by the id of its push.
  const unacked = Array.from({ length: 7 }, () => randomUUID());
  await mum.sync(changes, { unacked, ...more });
  const stands = (await dad.sync({}, { since: 0 })).changes.family_books;
  expect(stands).toMatchObject([{ note: 'better' }]);
});

test('Dad moves a book again after many pushes without an answer: Mum’s newer note on it stays', async () => {
  const dad = await dadJoins();
  const row = shelved('ducks');
  const { push_revs: revs } = await mum.sync({ family_books: [row] });
  const [his] = (await dad.sync()).changes.family_books;
  await mum.sync({
    family_books: [{ ...row, note: 'torn', client_rev: revs[`family_books:${row.id}`] }],
  });
  const push_id = randomUUID();
  const moved = { ...his, location_id: 'hall', client_rev: his.rev };
  // Dad's move is merged with Mum's note, so `merged` holds both `torn` and `hall`. He does get
  // this answer.
  const [merged] = (await dad.sync({ family_books: [moved] }, { push_id })).changes.family_books;
  await mum.sync({ family_books: [{ ...merged, note: 'mended', client_rev: merged.rev }] });

  const unacked = Array.from({ length: 7 }, () => randomUUID());
  const again = { ...merged, location_id: 'loft', client_rev: merged.rev };
  // The cursor is older than the row's own revision. That revision shows that Dad knew `torn`, so
  // the note he sends along is no change of his. Only `loft` is new, and Mum's `mended` stays.
  await dad.sync({ family_books: [again] }, { unacked, first_unacked: unacked[0], since: his.rev });
  const stands = (await mum.sync({}, { since: 0 })).changes.family_books;
  expect(stands).toMatchObject([{ note: 'mended', location_id: 'loft' }]);
});

test('Mum’s phone goes back to a backup and moves a book, with many pushes unanswered: Dad’s newer note on it stays', async () => {
  const row = shelved('ducks', { note: 'first' });
  const { cursor, push_revs: revs } = await mum.sync({ family_books: [row] });
  // The row as the backup holds it, with the revision of its first version. Mum's second version
  // came later and is unknown to the phone after it goes back.
  const backup = { ...row, client_rev: revs[`family_books:${row.id}`] };
  await mum.sync({ family_books: [{ ...backup, note: 'second' }] });
  const dad = await dadJoins();
  const [his] = (await dad.sync()).changes.family_books;
  await dad.sync({ family_books: [{ ...his, note: 'third', client_rev: his.rev }] });

  const unacked = Array.from({ length: 7 }, () => randomUUID());
  const moved = { family_books: [{ ...backup, location_id: 'hall' }] };
  // The change has to be compared with the version that the backup knew, not with the last one
  // that Mum sent. Against `first` only the place differs, so Dad's `third` stays. Against
  // `second` the note would look like a change as well.
  await mum.sync(moved, { unacked, first_unacked: unacked[0], since: cursor });
  const stands = (await dad.sync({}, { since: 0 })).changes.family_books;
  expect(stands).toMatchObject([{ note: 'third', location_id: 'hall' }]);
});

test('Mum’s phone goes back to a backup and changes a book that she has taken off since, with many pushes unanswered: it stays off', async () => {
  const row = shelved('ducks');
  const { cursor, push_revs: revs } = await mum.sync({ family_books: [row] });
  const known = { ...row, client_rev: revs[`family_books:${row.id}`] };
  await mum.sync({ family_books: [{ ...known, deleted: 1 }] });
  // This sync sends nothing. Only its cursor shows that the phone has got the earlier answers.
  await mum.sync({}, { push_id: undefined });

  const unacked = Array.from({ length: 7 }, () => randomUUID());
  const changed = { family_books: [{ ...known, note: 'torn' }] };
  // None of the seven ids is the push that took the book off, and the revision is older than the
  // deletion. The edit therefore counts as one that didn't know of it, unlike Gran's above, which
  // named the deleting push.
  const answer = await mum.sync(changed, { unacked, since: cursor });
  expect(answer.changes.family_books).toMatchObject([{ id: row.id, deleted: 1 }]);
});

// In the second case the row has a newer revision than the one that Mum's phone knows, yet giving
// the book away must still win.
test.each([
  ['', null],
  [', although Dad has changed it meanwhile', 'dad’s'],
])(
  'Mum gives a book away for the second time, with many pushes unanswered: it leaves the shelf%s',
  async (_, note) => {
    const row = shelved('ducks');
    const gone = { ...row, deleted: 1, away_reason: 'given', away_at: '2026-03-01 10:00:00' };
    const unheard = randomUUID();
    await mum.post('/sync', { since: 0, push_id: unheard, changes: { family_books: [gone] } });
    await mum.post(`/books/${row.book_id}/shelf`);
    // The same deletion comes again after the book was put back on the shelf. It is known as a
    // repetition, so it doesn't take the book off, and the answer brings the row as it is now.
    const answer = await mum.sync({ family_books: [gone] }, { unacked: [unheard] });
    const [back] = answer.changes.family_books;
    expect(back).toMatchObject({ id: row.id, deleted: 0 });
    await mum.sync();
    if (note) patchRow(service.service, answer.family_id, 'family_books', row.id, { note });
    // This deletion resembles the first one, but it starts from the revision of the returned row
    // and has a later date. It must not be mistaken for another repetition.
    const again = { ...back, deleted: 1, away_at: '2026-03-02 10:00:00', client_rev: back.rev };
    const unacked = Array.from({ length: 7 }, () => randomUUID());
    await mum.sync({ family_books: [again] }, { unacked, since: back.rev });
    // Read from the table itself, so the check depends on no further sync and none of its merging.
    const stands = service.service.db.get('SELECT deleted FROM rows WHERE id = ?', row.id);
    expect(stands).toEqual({ deleted: 1 });
  },
);

test('Mum takes a book off and puts it back while her phone gets no answer: the service doesn’t take it off again', async () => {
  await mum.sync();
  const row = shelved('ducks', { deleted: 1 });
  const lost = randomUUID();
  // The answer to this deletion is lost, and by then the phone's own row has changed again. If the
  // service sent the deleted row back, it would overwrite that newer state. `isHeld` knows that
  // the phone has sent just this row, so it can be left out.
  await mum.post('/sync', { since: 0, push_id: lost, changes: { family_books: [row] } });
  // The book is back on mum's shelf, and that change waits for a later push.
  expect((await mum.sync({}, { unacked: [lost] })).changes.family_books).toBeUndefined();
});

test('a push that its phone gave up on no longer counts when it arrives late', async () => {
  const row = shelved('ducks', { note: 'early' });
  const late = { since: 0, push_id: randomUUID(), unacked: [], changes: { family_books: [row] } };
  // The later state arrives first and names the earlier push as unanswered. From then on that push
  // is void, even though the service has not seen it yet.
  await mum.sync({ family_books: [{ ...row, note: 'final' }] }, { unacked: [late.push_id] });
  await mum.post('/sync', late);
  const dad = await dadJoins();
  expect((await dad.sync()).changes.family_books).toMatchObject([{ note: 'final' }]);
});

test('two parents shelve the same book, and scan the same unknown one, while both are offline: the family has each once', async () => {
  const dad = await dadJoins();
  const place = randomUUID();
  const first = shelved('ducks', { location_id: place });
  const second = shelved('ducks');
  await mum.sync({ family_books: [first] });
  const lost = { since: 0, push_id: randomUUID(), changes: { family_books: [second] } };
  await dad.post('/sync', lost);
  // Dad didn't hear the first time that his row was merged into Mum's, so the mapping of ids has
  // to come again with the repetition. His row has no place, and that doesn't empty the place that
  // Mum gave.
  const merged = await dad.sync({ family_books: [second] }, { unacked: [lost.push_id] });
  expect(merged.id_map.rows).toEqual({ [second.id]: first.id });
  expect(merged.changes.family_books).toMatchObject([{ id: first.id, location_id: place }]);

  const scan = (id: string) => ({
    pending_books: [{ id, isbn: '9799900000018', title: '待识别' }],
  });
  const hers = await mum.sync({ family_books: [shelved('', { book_id: 'a' })] }, scan('a'));
  const his = await dad.sync({ reading_logs: [shelved('', { book_id: 'b' })] }, scan('b'));
  // The two phones used different ids, `a` and `b`, for their scans. The ISBN is the same, so both
  // must end at one book.
  expect(his.id_map.books.b).toBe(hers.id_map.books.a);
  const id = hers.id_map.books.a;
  expect((await mum.sync()).changes.reading_logs).toMatchObject([{ book_id: id }]);

  // After a backup was restored, the service may not know what the family calls the book.
  await mum.sync({}, { pending_books: [{ id, isbn: '9799900000018', title: '我们的书' }] });
  expect((await dad.sync()).changes.books).toMatchObject([{ id, title: '我们的书' }]);
});

const returned = { away_reason: 'returned', location_id: 'library' };
const given = { away_reason: 'given' };
const givenBefore = { ...given, client_rev: 1, again: true };
// After the title come the expected `deleted`, the place of Mum's copy, and how Dad's copy ends.
// Returning from the library removes Mum's row only if hers stands in the library too; with hers
// in the hall, the returned copy was a different one.
test.each([
  ['stays when the scan is taken back', 0, 'hall', {}],
  ['stays when another, borrowed copy goes back', 0, 'hall', returned],
  ['leaves when it goes back to its lender', 1, 'library', returned],
  ['leaves when it is given away', 1, 'hall', given],
  ['stays when the service had lost that it was given away', 0, 'hall', givenBefore],
])('Dad scans a book that Mum has shelved already: it %s', async (_, deleted, place, end) => {
  const dad = await dadJoins();
  const keys = ['ducks', 'tooth'];
  await mum.sync({ family_books: keys.map((key) => shelved(key, { location_id: place })) });
  const scans = keys.map((key) => shelved(key));
  // Only the scan of `tooth` reaches the service before it ends. That of `ducks` arrives for the
  // first time when it is already deleted. Both ways have to lead to the same result, so each case
  // checks two rows.
  const lost = { since: 0, push_id: randomUUID(), changes: { family_books: scans.slice(1) } };
  await dad.post('/sync', lost);
  const ended = scans.map((scan) => ({ ...scan, ...end, deleted: 1 }));
  await dad.sync({ family_books: ended }, { unacked: [lost.push_id] });
  const stands = (await mum.sync({}, { since: 0 })).changes.family_books;
  expect(stands).toMatchObject([{ deleted }, { deleted }]);
});

test('a book that had left, and is only back because of a scan, leaves when the scan is taken back', async () => {
  const dad = await dadJoins();
  await mum.sync({ family_books: [shelved('ducks', { ...given, deleted: 1 })] });
  const scan = shelved('ducks');
  const lost = { since: 0, push_id: randomUUID(), changes: { family_books: [scan] } };
  await dad.post('/sync', lost);
  // Here the scan itself brought back a book that had been given away. Taking the scan back
  // restores that state, whereas a book that was on the shelf before the scan stays there.
  await dad.sync({ family_books: [{ ...scan, deleted: 1 }] }, { unacked: [lost.push_id] });
  const stands = (await mum.sync({}, { since: 0 })).changes.family_books;
  expect(stands).toMatchObject([{ deleted: 1 }]);
});

test('Dad scans a volume of a set that Mum has borrowed, and returns it to the lender: it leaves the shelf', async () => {
  const dad = await dadJoins();
  // Mum's volume has no place of its own; only the set stands in the library. The return must
  // still match, by way of the set.
  const set = shelved('flaps', { location_id: 'library' });
  const volume = shelved('flap-hat');
  await mum.sync({ family_books: [set, volume] });
  await dad.sync({ family_books: [shelved('flap-hat', { ...returned, deleted: 1 })] });
  const stands = (await mum.sync({}, { since: 0 })).changes.family_books;
  expect(stands.find(({ id }: Row) => id === volume.id)).toMatchObject({ deleted: 1, ...returned });
});

test('Dad moves a book that Mum finds to be another one meanwhile: that one stands where he has put it', async () => {
  const dad = await dadJoins();
  const pending = { pending_books: [{ id: 'a', isbn: '9799900000018', title: '待识别' }] };
  const row = shelved('', { book_id: 'a', note: null });
  const { id_map: ids } = await mum.sync({ family_books: [row, shelved('ducks')] }, pending);
  const his = (await dad.sync()).changes.family_books.find(({ id }: Row) => id === row.id);
  await mum.sync({ family_books: [{ ...row, note: 'signed', client_rev: his.rev }] });
  const unheard = randomUUID();
  const first = { ...his, location_id: randomUUID(), client_rev: his.rev };
  await dad.sync({ family_books: [first] }, { push_id: unheard });
  // From here on Dad's phone holds a row for a book that has been merged into another one. His
  // next move still names the old book and has to reach the row that took its place.
  await mum.post(`/books/${ids.books.a}/retire-into`, { into: idOf('ducks') });
  const place = { location_id: randomUUID() };
  await dad.sync({ family_books: [{ ...first, ...place }] }, { unacked: [unheard] });
  const live = ({ deleted }: Row) => !deleted;
  // Rows that were deleted in the merge may come along, so only live ones are compared. One must
  // be left, with Mum's note and Dad's last place.
  expect((await mum.sync()).changes.family_books.filter(live)).toMatchObject([
    { book_id: idOf('ducks'), note: 'signed', ...place },
  ]);
});

test('a deletion wins over an edit that did not know of it, but not over adding the book again', async () => {
  const dad = await dadJoins();
  const row = shelved('ducks');
  await mum.sync({ family_books: [row] });
  const [his] = (await dad.sync()).changes.family_books;
  await mum.sync({ family_books: [{ ...row, deleted: 1, client_rev: his.rev }] });

  // Dad's revision is older than the deletion, so his note is dropped and he gets the deleted row.
  // Putting it back afterwards names the revision of that deletion, which shows that he knew of
  // it.
  const stale = await dad.sync({ family_books: [{ ...his, note: 'x', client_rev: his.rev }] });
  const [gone] = stale.changes.family_books;
  expect(gone).toMatchObject({ id: row.id, deleted: 1 });
  await dad.sync({ family_books: [{ ...gone, deleted: 0, client_rev: gone.rev }] });
  expect((await mum.sync()).changes.family_books).toMatchObject([{ id: row.id, deleted: 0 }]);
});

test('Dad writes the same note as Mum without knowing hers, and then deletes it: the note is gone', async () => {
  const dad = await dadJoins();
  const row = shelved('ducks', { note: null });
  await mum.sync({ family_books: [row] });
  const [his] = (await dad.sync()).changes.family_books;
  await mum.sync({ family_books: [{ ...row, note: 'signed', client_rev: his.rev }] });

  let known = his.rev;
  const place = { location_id: randomUUID() };
  // The first empty note is only what Dad's phone had all along, so Mum's `signed` survives it.
  // Then he writes `signed` himself, and the last empty note takes back something of his own. The
  // same value thus means no change in the first round and a deletion in the third.
  for (const note of [null, 'signed', null]) {
    const changes = { family_books: [{ ...his, ...place, note, client_rev: known }] };
    // A phone keeps the highest revision that it has heard.
    known = Math.max(known, (await dad.sync(changes)).push_revs[`family_books:${row.id}`]);
  }
  expect((await mum.sync()).changes.family_books).toMatchObject([{ ...place, note: null }]);
});

test('Mum deletes a note of Dad’s that has reached her phone, right before it goes over to another family: the note is gone', async () => {
  const dad = await dadJoins();
  await mum.sync({ family_books: [shelved('ducks', { note: null })] });
  const [row] = (await dad.sync()).changes.family_books;
  await dad.sync({ family_books: [{ ...row, note: 'signed', client_rev: row.rev }] });
  const place = { location_id: randomUUID() };
  const moved = await mum.sync({ family_books: [{ ...row, ...place, client_rev: row.rev }] });
  const [known] = moved.changes.family_books;

  const changes = { family_books: [{ ...known, note: null, client_rev: known.rev }] };
  const unacked = Array.from({ length: 7 }, () => randomUUID());
  // `NOTHING_NEW` takes the place of the usual cursor, so `since` can't show what the phone has
  // heard. `heard` says it instead: Mum had received Dad's note, so the empty one is a deletion
  // and not an outdated copy.
  await mum.sync(changes, { unacked, since: NOTHING_NEW, heard: moved.cursor });
  const stands = (await dad.sync({}, { since: 0 })).changes.family_books;
  expect(stands).toMatchObject([{ ...place, note: null }]);
});

test('a book that is taken off by mistake comes back with what others had written meanwhile', async () => {
  const dad = await dadJoins();
  const row = shelved('ducks', { note: null });
  await mum.sync({ family_books: [row] });
  const [his] = (await dad.sync()).changes.family_books;
  await dad.sync({ family_books: [{ ...his, note: 'signed', client_rev: his.rev }] });

  // Mum's row still has the empty note from before Dad wrote his. Only `deleted` is a change, so
  // his note has to survive in the deleted row, even when the push comes twice.
  const off = { family_books: [{ ...row, deleted: 1, client_rev: his.rev }] };
  const lost = randomUUID();
  await mum.post('/sync', { since: his.rev, push_id: lost, changes: off });
  const [gone] = (await mum.sync(off, { unacked: [lost] })).changes.family_books;
  await mum.sync({ family_books: [{ ...gone, deleted: 0, client_rev: gone.rev }] });
  expect((await dad.sync()).changes.family_books).toMatchObject([{ deleted: 0, note: 'signed' }]);
});

test('Dad changes the shelf without the right to: none of it counts, and his phone gets the family’s rows back', async () => {
  const dad = await dadJoins();
  await mum.post(`/family/members/${dad.userId}/perms`, { inventory: false });
  const mine = shelved('ducks');
  await mum.sync({ family_books: [mine] });
  const made = shelved('tooth');
  const answer = await dad.sync({
    family_books: [{ ...mine, deleted: 1, note: 'gone' }, made],
  });
  expect(answer.push_revs).toEqual({});
  // Mum's row comes back as it was. The new one that Dad made comes back as deleted, so that his
  // phone drops a row the service never took in.
  expect(answer.changes.family_books).toMatchObject([
    { id: mine.id, deleted: 0, note: null },
    { id: made.id, deleted: 1 },
  ]);
  expect((await mum.sync()).changes.family_books).toBeUndefined();
  const retire = await dad.post(`/books/${idOf('ducks')}/retire-into`, { into: idOf('tooth') });
  expect(retire.status).toBe(403);
  // Photographing a cover doesn't change the shelf, so dad may do it all the same.
  const photo = { image_base64: await coverPhoto('ducks') };
  expect((await dad.post(`/books/${idOf('ducks')}/cover`, photo)).status).toBe(200);
});

test('a member who is no admin can neither set up a child’s device nor delete the child', async () => {
  const dad = await dadJoins();
  const child = { id: randomUUID(), name: '果果', deleted: 0, client_rev: 0 };
  await mum.sync({ children: [child] });
  await dad.sync();
  const about = `/family/children/${child.id}`;
  const asks = ['consent', 'pair', 'perms'].map((what) => dad.post(`${about}/${what}`));
  for (const { status } of await Promise.all(asks)) expect(status).toBe(403);
  // The very high revision rules out that the deletion fails for being outdated. It fails for want
  // of the right, and the row is sent back so that the child reappears on Dad's phone.
  const { changes } = await dad.sync({ children: [{ ...child, deleted: 1, client_rev: 1e15 }] });
  expect(changes.children).toMatchObject([{ id: child.id, deleted: 0 }]);
});

test('a child’s tablet reads and writes for that child alone', async () => {
  const [guoguo, doubao] = [randomUUID(), randomUUID()];
  const profile = (id: string, name: string) => ({ id, name, deleted: 0, client_rev: 0 });
  const log = (child_id: string, more = {}) => shelved('ducks', { child_id, ...more });
  await mum.sync({
    children: [profile(guoguo, '果果'), profile(doubao, '豆包')],
    reading_logs: [log(guoguo), log(doubao)],
    family_notes: [shelved('ducks', { body: '问问孩子', user_id: mum.userId })],
  });
  await mum.post(`/family/children/${guoguo}/consent`, { version: '2026-11-05' });
  const { code } = (await mum.post(`/family/children/${guoguo}/pair`)).body;
  const paired = (await service.call('/auth/child-pair', { code })).body;
  expect(paired).toMatchObject({ child_id: guoguo, child_name: '果果' });
  // The code worked once, just before, so this shows that it can't pair a second device.
  expect((await service.call('/auth/child-pair', { code })).status).toBe(400);

  const tablet = await service.signIn('13800000008');
  // From here on the helper acts with the child's token, whatever account it was signed in with.
  tablet.token = paired.token;
  const first = await tablet.sync();
  expect(first.changes.children).toMatchObject([{ id: guoguo }]);
  expect(first.changes.reading_logs).toHaveLength(1);
  expect(first.changes.family_notes).toBeUndefined();
  const [hers] = first.changes.reading_logs;
  // Mum moves the reading to the other child. For this tablet it ceases to exist, so it arrives
  // there as deleted.
  await mum.sync({ reading_logs: [{ ...hers, child_id: doubao, client_rev: hers.rev }] });
  const given = { id: hers.id, deleted: 1 };
  expect((await tablet.sync()).changes.reading_logs).toMatchObject([given]);

  // For a child `isHidden` hides a new note unless `private` is 0, so `null` counts as private
  // too. Mum must not see the note until the child sends it with 0 further down.
  const secret = shelved('ducks', { child_id: guoguo, body: '秘密', private: null });
  // The child claims that its wish is approved already. `reviewed` finds no stored answer and sets
  // `pending`, whatever the tablet sent.
  const wish = shelved('tooth', { child_id: guoguo, review_status: 'approved' });
  await tablet.sync({
    reading_logs: [log(doubao, { untimed: 1 })],
    family_notes: [secret],
    wishlist: [wish],
    children: [{ ...profile(doubao, 'hacked'), client_rev: 999 }],
  });
  // Mum looks at her phone a week later.
  service.clock.now += 7 * 86_400_000;
  const seen = await mum.sync();
  // The tablet sent this reading for the other child. It is stored for the child that the tablet
  // belongs to.
  expect(seen.changes.reading_logs).toMatchObject([{ child_id: guoguo }]);
  expect(seen.changes.wishlist).toMatchObject([{ review_status: 'pending' }]);
  expect(seen.changes.family_notes).toBeUndefined();
  expect(seen.changes.children).toBeUndefined();
  expect(seen.child_notices).toMatchObject([{ kind: 'manual_log', n: 1, child_id: guoguo }]);
  expect((await tablet.post('/family/leave')).status).toBe(403);

  const [asked] = seen.changes.wishlist;
  const answered = { ...asked, review_status: 'approved', client_rev: asked.rev };
  await mum.sync({ wishlist: [answered] });
  // Lets the child ask again, with the given revision as what the tablet knew, and returns the
  // status that Mum then sees.
  const review = async (client_rev: number) => {
    const again = { ...asked, review_status: 'pending', client_rev };
    await tablet.sync({ wishlist: [again] });
    return (await mum.sync({}, { since: 0 })).changes.wishlist[0].review_status;
  };
  // With the revision from before Mum's answer, the tablet hasn't heard it, so `approved` stays.
  // With the very high one it counts as knowing the answer, and the child may ask again.
  expect(await review(asked.rev)).toBe('approved');
  expect(await review(1e15)).toBe('pending');
  const open = shelved('ducks', { child_id: guoguo, review_status: null });
  await mum.sync({ wishlist: [open] });
  await tablet.sync({ wishlist: [{ ...open, review_status: 'pending' }] });
  expect((await mum.sync()).changes.wishlist).toMatchObject([{ review_status: 'pending' }]);

  await tablet.sync({ family_notes: [{ ...secret, private: 0 }] });
  const book_ids = Array.from({ length: 600 }, (_, at) => `book-${at}`);
  await tablet.sync({}, { shelf_batches: [{ id: 'a rainy day', book_ids }] });
  const seenLast = await mum.sync();
  expect(seenLast.changes.family_notes).toMatchObject([{ body: '秘密' }]);
  expect(seenLast.child_shelf_batches).toMatchObject([{ book_ids }]);
  // Without the new start `isHeld` could leave out this note, since the tablet sent it itself. A
  // download from 0 calls for all rows, its own included.
  const anew = await tablet.sync({}, { since: 0 });
  expect(anew.changes.family_notes).toMatchObject([{ body: '秘密' }]);

  // Both kinds of device hear what this service can do for real books, and that it offers everything
  // to a family with invented ones. A family with real books alone doesn't hear that.
  const running = service.service;
  // Asks both devices, Mum's phone first, so each expectation below lists two equal answers.
  const offers = async () =>
    (await Promise.all([mum.sync(), tablet.sync()])).map(({ builtin_copy }) => builtin_copy);
  const off = { enabled: false };
  const without = { volume_search: off, evaluation: off, photo_reading: off };
  const all = { ...without, invented_books: { enabled: true } };
  expect(await offers()).toEqual([all, all]);
  const stranger = await service.signIn('13800000009');
  await stranger.post('/books/scan', { isbn: '9780140000047' });
  expect((await stranger.sync()).builtin_copy).toEqual(without);
  running.dev = false;
  const alone = { ...without, outside_search: off };
  expect(await offers()).toEqual([alone, alone]);
  running.openLibrary = { url: '', pause: 0, closing: running.closing };
  expect(await offers()).toEqual([without, without]);
  // A model that can't see images: evaluation becomes available, and volume search too while there
  // is an outside source, but reading photos stays off.
  const model = { name: '', ask: async () => null, sees: false, tried: Promise.resolve('') };
  running.model = model;
  expect(await offers()).toEqual([{ photo_reading: off }, { photo_reading: off }]);
  // The service holds this same object, so the change takes effect without assigning it again.
  model.sees = true;
  expect(await offers()).toEqual([{}, {}]);
  running.openLibrary = null;
  // Without the outside source, volume search goes off again although the model is still there.
  // Evaluation needs only the model and stays on.
  const here = { volume_search: off, outside_search: off };
  expect(await offers()).toEqual([here, here]);
});

test('long notes come in answers that are no larger than others, whole and once', async () => {
  // Each note has 5 × 3,900 = 19,500 characters, so 300 of them make 5,850,000. That is more than
  // the limit checked below, and one answer can't hold them all.
  const body = 'long '.repeat(3900);
  const notes = Array.from({ length: 300 }, () => shelved('ducks', { body }));
  await mum.sync({ family_notes: notes.slice(0, 150) });
  await mum.sync({ family_notes: notes.slice(150) });
  const dad = await dadJoins();
  // The second sync starts only when the first has been answered, so it goes on from the cursor of
  // the first page.
  const pages = [await dad.sync(), await dad.sync()];
  const ids = pages.map(({ changes }) => changes.family_notes.map((row: { id: string }) => row.id));
  expect(pages.map(({ more }) => more)).toEqual([true, false]);
  expect(JSON.stringify(pages[0]).length).toBeLessThan(5_000_000);
  // Comparing the sorted lists finds a note that is missing as well as one that came on both
  // pages.
  expect(ids.flat().sort()).toEqual(notes.map(({ id }) => id).sort());
});

test('a long download comes page by page, whole and once', async () => {
  const logs = Array.from({ length: 4500 }, (_, n) => shelved('ducks', { page_no: n }));
  for (let at = 0; at < logs.length; at += 900) {
    await mum.sync({ reading_logs: logs.slice(at, at + 900) });
  }
  const dad = await dadJoins();
  const ids: string[] = [];
  // Goes on for as long as the service says that there is more. The check on `page` ends the loop
  // with a failure after five pages, should `more` never turn false.
  for (let page = 0, more = true; more; page++) {
    const answer = await dad.sync();
    // A page may hold rows of other tables alone, and then it has no `reading_logs` at all.
    ids.push(...(answer.changes.reading_logs ?? []).map((row: { id: string }) => row.id));
    more = answer.more;
    expect(page).toBeLessThan(5);
  }
  expect(ids.sort()).toEqual(logs.map(({ id }) => id).sort());
  // Once the last page is in, the cursor has passed every row, and nothing may come a second time.
  expect((await dad.sync()).changes).toEqual({});
});
