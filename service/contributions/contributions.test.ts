/*
 * Runs the contribution, badge, complaint and contributor routes from outside, as signed-in people
 * would call them, and checks what each of them gets to see. Most tests have mum contribute and
 * then compare her view with that of people in other families. Decisions are expected only after
 * the test has moved the service's clock, so `later` has to stand between a report and the check
 * of its outcome.
 */
import { plainPhoto } from '../../tests/support/photos';
import { insertBook } from '../books/catalogue';
import { contribute } from '../books/ledger';
import { idOf } from '../catalogue/books';
import { type Person, testService } from '../test-client';

let service: Awaited<ReturnType<typeof testService>>;
let mum: Person;
let stranger: Person;
// Each test signs its people in on a service of its own, so counts and lists start from nothing.
beforeEach(async () => {
  service = await testService();
  mum = await service.signIn('13800000001');
  stranger = await service.signIn('13800000002');
});
afterEach(() => service.close());

/**
 * Moves the clock that the service reads, without any real waiting: `later(6)` adds 360,000 ms.
 */
const later = (minutes: number) => void (service.clock.now += minutes * 60_000);
const thunder = `/books/${idOf('thunder')}`;

/**
 * Keeps only kind and status, in the order of the route, which is newest first.
 */
const given = async (who: Person, query = '') => {
  const { items } = (await who.get(`/me/contributions${query}`)).body;
  return items.map((one: any) => [one.kind, one.status]);
};

test('what is reported waits, is looked at, and counts or doesn’t', async () => {
  await mum.post('/feedback', { body: '希望打卡的时候字更大' });
  const note = { reason: 'content_note', proposed_tag: 'values', note: 'Somebody lies' };
  await mum.post(`${thunder}/report`, note);
  await mum.post(`${thunder}/proposals`, { values: { title: 'No such title', pages: '1' } });
  // One feedback, one note, and one proposal for each of the two corrected values make four.
  expect(await given(mum, '?status=pending')).toHaveLength(4);
  // The note would be worth badges, but nothing counts while it is pending.
  expect((await mum.get('/me/family-badges')).body.badges).toEqual([]);

  later(6);
  // The proposals were sent last and so come first. Only the note is accepted, and the two values
  // are decided separately from it.
  expect(await given(mum)).toEqual([
    ['proposal', 'rejected'],
    ['proposal', 'rejected'],
    ['content_note', 'effective'],
    ['app_feedback', 'rejected'],
  ]);
  const [feedback] = (await mum.get('/me/reports')).body.feedback;
  expect(feedback).toMatchObject({ status: 'closed', reply: expect.stringContaining('主意') });
  expect(await given(stranger)).toEqual([]);
});

test('badges are given once, and stay seen', async () => {
  const note = { reason: 'content_note', proposed_tag: 'values', note: 'Somebody lies' };
  await mum.post(`${thunder}/report`, note);
  later(6);
  const badges = async () =>
    (await mum.get('/me/family-badges')).body.badges.map((one: any) => [one.key, one.seen]);
  // One note earns two badges here: the first tier of `c_notes`, and `c_safety` because it is the
  // first such warning for the book. Both have the same date, so their ids decide the order.
  expect(await badges()).toEqual([
    ['c_notes', false],
    ['c_safety', false],
  ]);
  const { body } = await mum.get('/me/family-badges');
  // The ids are mum's, but the update is limited to the caller's family, so this must change
  // nothing.
  await stranger.post('/me/family-badges/seen', { ids: body.badges.map((one: any) => one.id) });
  await mum.post('/me/family-badges/seen', { ids: [body.badges[0].id] });
  // Reading the badges calculates them again. The stored mark has to survive that.
  expect(await badges()).toEqual([
    ['c_notes', true],
    ['c_safety', false],
  ]);
});

test('pages of a long list follow each other without gaps', async () => {
  for (let at = 0; at < 5; at += 1) await mum.post('/feedback', { body: `No. ${at}` });
  const first = (await mum.get('/me/contributions?limit=3')).body;
  // The first page holds places 5, 4 and 3, so `next` is 3. The new item gets place 6, and the
  // second page still consists of 2 and 1. With an offset from the newest item, one would have
  // come twice.
  await mum.post('/feedback', { body: 'Meanwhile' });
  const second = (await mum.get(`/me/contributions?limit=3&before=${first.next}`)).body;
  const ids = [...first.items, ...second.items].map((one: any) => one.id);
  expect([new Set(ids).size, second.next]).toEqual([5, null]);
  // Somebody else's contribution is answered like one that doesn't exist.
  const stolen = await stranger.get(`/me/contributions/${ids[0]}`);
  expect(stolen.status).toBe(404);
});

test('a complaint is decided, and its sender is told', async () => {
  await mum.post(`${thunder}/complaints`, { kind: 'book', reason: 'ads' });
  later(6);
  const [complaint] = (await mum.get('/me/reports')).body.complaints;
  expect(complaint).toMatchObject({ status: 'closed', outcome: 'ok', book_id: idOf('thunder') });
  // `toMatchObject` also compares the length of an array, so exactly one update is expected.
  expect((await mum.sync()).complaint_updates).toMatchObject([{ id: complaint.id }]);
  expect((await stranger.sync()).complaint_updates).toEqual([]);
});

test('a book says who has helped with it, by name only with their consent', async () => {
  // Nobody has asked for an evaluation of this book before.
  const book = `/books/${idOf('ant-seeds')}`;
  // Makes mum the one who gave the first analysis; the note below makes her a helper as well.
  await mum.post(`${book}/enrich`);
  await mum.post('/me/display-name', { name: 'Lin' });
  const note = { reason: 'content_note', proposed_tag: 'values', note: 'Somebody lies' };
  await mum.post(`${book}/report`, note);
  later(6);
  // Without a picture on the account, the check below that no avatar is shown would prove nothing.
  await mum.post('/me/avatar', { image_base64: await plainPhoto() });
  const seenBy = async (who: Person) => {
    const { body } = await who.get(`${book}/contributors`);
    const { first_analysis: first, mine, helpers, helper_faces: faces, people_reportable } = body;
    const own = mine.map((one: any) => `${one.who} ${one.kind}`);
    expect([first.avatar, faces]).toEqual([undefined, []]);
    return [first.name, own, helpers, people_reportable];
  };
  // Mum is told that it was herself, which needs no name, and her own family isn't counted among
  // the helpers.
  expect(await seenBy(mum)).toEqual([undefined, ['me content_note'], 0, false]);
  expect(await seenBy(stranger)).toEqual(['', [], 1, false]);
  await mum.post('/me/name-public', { public: true });
  // Only consent has changed since the last look. The name appears, and with it the possibility to
  // report its owner.
  expect(await seenBy(stranger)).toEqual(['Lin', [], 1, true]);
  // Hides the names of earlier helpers from the whole family of the sender. That is why the
  // partner, who joins only afterwards and has complained about nobody, must not see the name
  // either.
  await stranger.post(`${book}/complaints`, { kind: 'user', reason: 'abuse' });
  const partner = await service.signIn('13800000004');
  const { invite_code } = (await stranger.get('/me')).body.family;
  await partner.scope('/family/join', { invite_code });
  await stranger.post(`/family/members/${partner.userId}/approve`);
  for (const who of [stranger, partner]) expect(await seenBy(who)).toEqual(['', [], 1, false]);

  const neighbour = await service.signIn('13800000003');
  // The complaint was another family's, so this one still sees the name.
  expect(await seenBy(neighbour)).toEqual(['Lin', [], 1, true]);
  const child = await service.signIn('13800000005');
  // Set directly in the database, to turn an ordinary account into a child's device.
  service.service.db.run(`UPDATE users SET child_id = 'kid' WHERE id = ?`, child.userId);
  expect(await seenBy(child)).toEqual(['', [], 1, false]);
  // The consent is still stored, but a closed account can't withdraw it, so the name has to go.
  await mum.post('/me/deactivate');
  expect(await seenBy(neighbour)).toEqual(['', [], 1, false]);
});

test('who was reported stays without a name, also where a family corrects the book', async () => {
  const { id } = insertBook(service.service, { title: 'Owls', meta_source: 'openlibrary' });
  await mum.post('/me/display-name', { name: 'Lin' });
  await mum.post('/me/name-public', { public: true });
  const { id: familyId } = (await mum.get('/me')).body.family;
  const giver = { userId: mum.userId, familyId, childId: null };
  // Written straight to the ledger, so that the test needs no evaluation by the model.
  contribute(service.service, giver, 'first_analysis', { bookId: id });
  const correct = (who: Person) =>
    who.post(`/books/${id}/proposals`, { values: { title: 'Our owls' } });
  const complain = (who: Person) =>
    who.post(`/books/${id}/complaints`, { kind: 'user', reason: 'abuse' });
  const neighbour = await service.signIn('13800000003');

  // These two families are the `reach` of 2 below. It must stay 2 when both have corrected the
  // book.
  for (const who of [stranger, neighbour]) await who.post(`/books/${id}/shelf`);
  // Sent before the family corrects the book, so the page has to find the complaint for a book
  // that has changed for this family since.
  await complain(stranger);
  later(1);
  for (const who of [stranger, neighbour]) await correct(who);
  const first = async (who: Person) =>
    (await who.get(`/books/${id}/contributors`)).body.first_analysis;
  expect(await first(stranger)).toMatchObject({ who: 'other', name: '', reach: 2 });
  expect(await first(neighbour)).toMatchObject({ who: 'other', name: 'Lin', reach: 2 });

  await complain(neighbour);
  // Now a second family has complained. The neighbour no longer sees the name, and the outcome is
  // a violation.
  later(6);
  expect(await first(neighbour)).toMatchObject({ who: 'other', name: '' });
  expect((await neighbour.sync()).complaint_updates).toMatchObject([{ outcome: 'violation' }]);
});

test('a corrected book is still the one that a family has helped with, and that others have warned of', async () => {
  const { id } = insertBook(service.service, {
    title: 'Owls',
    meta_source: 'openlibrary',
    insight: JSON.stringify({ about: 'Owls', content_notes: [] }),
    ai_status: 'done',
  });
  const warn = { reason: 'content_note', proposed_tag: 'scary', note: 'Wolves' };
  const badges = async (who: Person) =>
    (await who.get('/me/family-badges')).body.badges.map(({ key }: { key: string }) => key);
  await stranger.post(`/books/${id}/not-a-set`);
  await stranger.post(`/books/${id}/proposals`, { values: { publisher: 'Ours' } });
  await mum.post(`/books/${id}/report`, warn);
  // The same warning as mum's, sent by a family with its own correction. It counts, but it isn't
  // the first for the book, so there is no `c_safety`.
  await stranger.post(`/books/${id}/report`, warn);
  await stranger.post(`/books/${id}/not-a-set`);
  expect(await badges(mum)).toContain('c_safety');
  expect(await badges(stranger)).not.toContain('c_safety');
  // The vote was sent before and after the correction but is listed once, in last place, as the
  // oldest.
  expect(await given(stranger)).toEqual([
    ['content_note', 'effective'],
    ['proposal', 'effective'],
    ['set_hint_vote', 'effective'],
  ]);
});
