/*
 * Checks who in a family may write which rows, by syncing as each person and reading back what the
 * database holds. One family serves all tests: an owner, an admin, a plain member, three members
 * who each lack one right, and a child's paired device. In the big table, the owner first puts a
 * row in place, then somebody tries to change it, and the names of those who succeeded are
 * compared with a string. The last two tests cover moving a signed reading and sending a catalogue
 * book as a new one.
 */
import { randomUUID } from 'node:crypto';

import { bookBehind } from '../books/find-book';
import { idOf } from '../catalogue/books';
import { getRow, valuesOf } from '../core/rows';
import { type Person, testService } from '../test-client';

type Json = Record<string, any>;

let service: Awaited<ReturnType<typeof testService>>;
let family: string;
let mum: Person;
/**
 * The keys are the names in the expected strings. Names are collected in the order of insertion
 * here, so the setup has to add people in the order in which the strings list them.
 */
const people: Record<string, Person> = {};
const [guoguo, doubao] = [randomUUID(), randomUUID()];

const RIGHTS = ['log', 'inventory', 'plan'];
/**
 * The rights that a child's device is given one at a time. Their order is also that of the
 * `child+…` names in a result.
 */
const CHILD_RIGHTS = ['inventory', 'plan', 'manual_log'];

beforeAll(async () => {
  service = await testService();
  const { db } = service.service;
  mum = await service.signIn('13800000001');
  const { family: home } = (await mum.get('/me')).body;
  family = home.id;
  people.owner = mum;
  // The index becomes the last digit of the phone number, so each of the five gets an account of
  // their own.
  for (const [at, name] of ['admin', 'member', ...RIGHTS.map((right) => `no ${right}`)].entries()) {
    const who = await service.signIn(`1380000010${at}`);
    await who.scope('/family/join', { invite_code: home.invite_code });
    await mum.post(`/family/members/${who.userId}/approve`);
    people[name] = who;
  }
  // Each of these members loses exactly one right and keeps the others, so a name missing from a
  // result points to the right that was needed.
  for (const right of RIGHTS) {
    await mum.post(`/family/members/${people[`no ${right}`]!.userId}/perms`, { [right]: false });
  }
  db.run(`UPDATE members SET role = 'admin' WHERE user_id = ?`, people.admin!.userId);

  const children = [guoguo, doubao].map((id, at) => ({ id, name: `${at}`, client_rev: 0 }));
  await mum.sync({ children });
  await mum.post(`/family/children/${guoguo}/consent`, { version: '2026-11-05' });
  const { code } = (await mum.post(`/family/children/${guoguo}/pair`)).body;
  const { token, user_id: id } = (await service.call('/auth/child-pair', { code })).body;
  // The sign-in only supplies an object with the helper methods. Its token and user id are
  // replaced by those from the pairing, so that its calls go out as the child's device.
  people.child = Object.assign(await service.signIn('13800000109'), { token, userId: id });
});
afterAll(() => service.close());

const MANAGERS = 'owner, admin';
/**
 * These strings are compared as text, so a new person or right has to be added at the same place
 * here as in `people`.
 */
const ANYONE = `${MANAGERS}, member, no log, no inventory, no plan`;
const LOG = `${MANAGERS}, member, no inventory, no plan`;
const STOCK = `${MANAGERS}, member, no log, no plan`;
/** Members who may not log may not plan, either. */
const PLAN = `${MANAGERS}, member, no inventory`;

const gone = { deleted: 1 };
const child_id = guoguo;
const reading = { child_id, duration_min: 10, read_at: '2026-03-01 10:00:00' };
/**
 * `me`, `mum` and `child` stand for user ids that are known only once the setup has run. `tries`
 * puts the real ones in: `me` is whoever is trying, so the reading is their own.
 */
const own = { ...reading, user_id: 'me' };
const mums = { ...reading, user_id: 'mum' };
const siblingsReading = { ...mums, child_id: doubao };
/**
 * The id is fixed, so everybody meets the same goals. The owner sends 3 times a week again before
 * each attempt, so a stored 5 comes from the person who has just tried.
 */
const goals = { id: 'goals', child_id, times_per_week: 3 };
const siblings = { ...goals, id: 'sibling', child_id: doubao };
const often = { times_per_week: 5 };
const wish = { child_id, review_status: 'pending' };
const declined = { child_id, review_status: 'declined' };
const revived = { review_status: null, deleted: 0 };
/**
 * A book of the catalogue that is filed under a picked set. Reading it has to count as reading the
 * set.
 */
const volume = idOf('slow-train');
const note = { body: 'x', user_id: 'mum' };
const childs = { body: 'x', user_id: 'child', child_id };

/** What somebody does to a row that was there before, or to none, and who may do it. */
test.each<[what: string, tab: string, before: Json | null, change: Json, may: string]>([
  ['adds a child', 'children', null, { name: 'x' }, ANYONE],
  ['adds a child again', 'children', { name: 'x', ...gone }, { deleted: 0 }, ANYONE],
  ['takes a child away', 'children', { name: 'x' }, gone, MANAGERS],
  ['shelves a book', 'family_books', null, { note: 'x' }, `${STOCK}, child+inventory`],
  ['takes a book off the shelf', 'family_books', {}, gone, `${STOCK}, child+inventory`],
  ['adds a place', 'book_locations', null, { name: 'x' }, `${STOCK}, child+inventory`],
  ['makes a set', 'family_sets', null, { title: 'x' }, `${STOCK}, child+inventory`],
  ['describes its copy', 'family_book_facts', null, { field: 'f', value: 'x' }, `${ANYONE}, child`],

  ['logs a reading', 'reading_logs', null, reading, `${LOG}, child`],
  ['corrects its own reading', 'reading_logs', own, { page_no: 2 }, `${LOG}, child`],
  ['corrects others’ readings', 'reading_logs', mums, { page_no: 2 }, MANAGERS],
  ['corrects nobody’s reading', 'reading_logs', reading, { page_no: 2 }, LOG],
  ['deletes others’ readings', 'reading_logs', { ...mums, isShelved: 1 }, gone, MANAGERS],
  ['deletes readings with their book', 'reading_logs', mums, gone, STOCK],
  ['moves readings', 'reading_logs', mums, { book_id: 'b' }, `${STOCK}, child+inventory`],
  ['moves a sibling’s reading', 'reading_logs', siblingsReading, { book_id: 'b' }, STOCK],
  ['adds the first child', 'reading_logs', { user_id: 'mum' }, { child_id: doubao }, ANYONE],
  ['read for less time', 'reading_logs', own, { duration_min: 5 }, `${LOG}, child`],
  ['read for longer', 'reading_logs', own, { duration_min: 20 }, `${LOG}, child+manual_log`],

  ['sets goals', 'goals', goals, often, `${PLAN}, child+plan`],
  ['sets a sibling’s goals', 'goals', siblings, often, PLAN],
  ['sends them as new ones', 'goals', siblings, { id: 'new', ...often }, PLAN],
  ['follows a list', 'list_follows', null, { child_id, list_id: 'l' }, `${PLAN}, child+plan`],
  ['picks a book', 'plan_picks', null, { child_id }, PLAN],
  ['drops a picked book', 'plan_picks', { child_id }, gone, PLAN],
  ['reads a picked book', 'plan_picks', { child_id, isRead: 1 }, gone, `${LOG}, child`],
  ['reads of a picked set', 'plan_picks', { child_id, isRead: 1, volume }, gone, `${LOG}, child`],
  ['ends a plan', 'plans', { child_id, content: {} }, gone, PLAN],
  ['skips a topic', 'content_prefs', null, { child_id, tag: 'war', level: 'block' }, PLAN],

  ['wishes for a book', 'wishlist', null, { child_id, source: 'detail' }, `${ANYONE}, child`],
  ['ends a wish', 'wishlist', wish, gone, `${ANYONE}, child`],
  ['ends a sibling’s wish', 'wishlist', { ...wish, child_id: doubao }, gone, ANYONE],
  ['grants a wish', 'wishlist', wish, { review_status: 'approved' }, MANAGERS],
  ['has a wish answered', 'wishlist', wish, { review_note: 'x' }, MANAGERS],
  ['takes up an ended wish', 'wishlist', { ...declined, ...gone }, revived, ANYONE],
  ['asks again', 'wishlist', declined, { review_status: 'pending' }, `${MANAGERS}, child`],

  ['leaves a note', 'family_notes', null, { body: 'x' }, `${LOG}, child`],
  ['changes a parent’s note', 'family_notes', note, { body: 'y' }, LOG],
  ['changes a child’s note', 'family_notes', childs, { body: 'y' }, 'child'],
  ['moves a child’s note', 'family_notes', childs, { book_id: 'b' }, `${STOCK}, child`],
  ['marks a word', 'family_vocab', null, { word: 'x' }, `${LOG}, child`],

  ['makes a list', 'book_lists', null, { title: 'x' }, ANYONE],
  ['lists a book', 'book_list_items', null, { list_id: 'l' }, ANYONE],
  ['stars a list', 'list_stars', null, { list_id: 'l' }, ANYONE],
])('who %s', async (_, tab, before, change, may) => {
  const allowed: string[] = [];
  // Makes one attempt, and notes the name if the change is in the database afterwards. Unless a
  // case fixes them, row and book get random ids, so attempts don't meet each other's rows.
  const tries = async (name: string, who: Person) => {
    const idOf: Json = { me: who.userId, mum: mum.userId, child: people.child!.userId };
    // These three ask for more rows around the one in question. They aren't columns, so they are
    // taken out before it is sent.
    const { isShelved, isRead, volume, ...known } = before ?? {};
    const row: Json = {
      id: randomUUID(),
      book_id: randomUUID(),
      deleted: 0,
      client_rev: 1e15,
      ...known,
    };
    if (known.user_id) row.user_id = idOf[known.user_id];
    const about = { book_id: row.book_id, deleted: 0, client_rev: 0 };
    // Whether the book is on the shelf decides who may delete its readings. Off the shelf,
    // everybody with the inventory right may delete the owner's reading; on the shelf, only
    // managers may.
    if (isShelved) await mum.sync({ family_books: [{ ...about, id: randomUUID() }] });
    // The volume names the picked book's id as its set, which is how `isReadSet` finds it.
    const filed = { id: volume, book_id: volume, set_id: row.book_id, client_rev: 1e15 };
    if (volume) await mum.sync({ family_books: [filed] });
    // With a volume, the reading is of that volume and not of the picked set itself. Otherwise it
    // is of the picked book.
    const read = { ...about, ...reading, id: randomUUID(), book_id: volume ?? row.book_id };
    if (isRead) await mum.sync({ reading_logs: [read] });
    if (before) await mum.sync({ [tab]: [row] });
    // An `id` in the change is only a sign that the row is to be sent under a fresh random id. The
    // result is still looked up under the old one, so it shows whether new goals for the same
    // child reach the row that was there.
    const { id, ...changed } = change;
    await who.sync({ [tab]: [{ ...row, ...changed, id: id ? randomUUID() : row.id }] });
    const stored = getRow(service.service.db, family, tab, row.id);
    const now: Json = stored ? { ...valuesOf(stored), deleted: stored.deleted } : {};
    // Only the changed columns are compared, and all of them have to match. A row that was left as
    // it was, or written in part, counts as refused.
    const isTaken = Object.keys(changed).every((key) => now[key] === changed[key]);
    if (stored && isTaken) allowed.push(name);
  };
  for (const [name, who] of Object.entries(people)) {
    if (name !== 'child') await tries(name, who);
  }
  const allow = (perm: string, isAllowed: boolean) =>
    mum.post(`/family/children/${guoguo}/perms`, { perm, allowed: isAllowed });
  // The child first tries without any of these rights. If that is enough, the loop below stops at
  // once and the result says just `child`. Otherwise each right is granted alone and withdrawn
  // again, so `child+plan` means that planning by itself was enough.
  for (const perm of CHILD_RIGHTS) await allow(perm, false);
  await tries('child', people.child!);
  for (const perm of CHILD_RIGHTS) {
    if (allowed.includes('child')) break;
    await allow(perm, true);
    await tries(`child+${perm}`, people.child!);
    await allow(perm, false);
  }
  expect(allowed.join(', ')).toBe(may);
});

test('a reading signed “Grandma” stays hers when a child’s device moves it to another book', async () => {
  await mum.post(`/family/children/${guoguo}/perms`, { perm: 'inventory', allowed: true });
  const signed = { ...reading, user_id: null, user_name: 'Grandma' };
  const row = { ...signed, id: randomUUID(), book_id: 'typed', client_rev: 0 };
  const { push_revs: revs } = await mum.sync({ reading_logs: [row] });
  // Naming the revision that the owner's push got makes this a change to a version the device
  // knows, in which only the book differs.
  const moved = { ...row, book_id: 'found', client_rev: revs[`reading_logs:${row.id}`] };
  await people.child!.sync({ reading_logs: [moved] });
  const stored = getRow(service.service.db, family, 'reading_logs', row.id)!;
  // The child may not write a reading without an author, but the inventory right lets its new book
  // through. The signature and the missing author have to survive that.
  expect(valuesOf(stored)).toMatchObject({ ...signed, book_id: 'found' });
});

test('nobody turns a book of the catalogue into another one by naming it as a new one', async () => {
  const book = idOf('slow-train');
  const pending_books = [{ id: book, isbn: '9787999999994' }];
  // `placeBook` finds a book under this very id, and returns before it adds an alias or looks for
  // the other ISBN.
  await people['no inventory']!.sync({}, { pending_books });
  expect(bookBehind(service.service, family, book)).toBe(book);
});
