/*
 * Checks the planning of books through the service's own HTTP routes, with the sample family as
 * its data. A test changes goals, picks, lists or readings by syncing rows, asks for a plan, and
 * compares the books and the `why` of each with what the rules of the planner lead to. `service`
 * and `mum` are shared by the helpers and replaced before each test, so changes last to the end of
 * a test but not beyond. Within a test they add up, which makes the order of the steps matter.
 */
import { PENDING_TITLE } from '@/lib/book-title';
import { type PlanContent } from '@/store/plans';

import { idOf } from '../catalogue/books';
import { childId, SAMPLE_PHONE } from '../sample/cast';
import { type Person, testService } from '../test-client';

type Service = Awaited<ReturnType<typeof testService>>;
let service: Service;
let mum: Person;
const guoguo = childId('guoguo');

beforeEach(async () => {
  service = await testService({ sample: true });
  mum = await service.signIn(SAMPLE_PHONE);
});
afterEach(() => service.close());

type Row = { child_id: string; book_id: string };

/**
 * The default filter fits only tables whose rows bear a `child_id`. Others, such as `family_books`
 * below, need a `match` of their own.
 */
const rowsOf = async (
  tab: string,
  match = (row: Row) => row.child_id === guoguo,
): Promise<Row[]> => {
  const { body } = await mum.post('/sync', { since: 0, changes: {} });
  return body.changes[tab].filter(match);
};
/**
 * Lays the change over the stored row, so what an earlier call set stays in force until it is
 * named again. That is why a language limit has to be taken back with `lang_mix: null`.
 */
const setGoals = async (change: object) => {
  const [goals] = await rowsOf('goals');
  await mum.sync({ goals: [{ ...goals, ...change }] });
};
/**
 * Flattens the week in the order of its days and keeps repeats, so the length is the number of
 * sessions, not of titles. If the service refused and sent no plan, the destructuring throws and
 * the test fails here.
 */
const planned = ({ days = [] }: PlanContent) => days.flatMap(({ books = [] }) => books);
const planFor = async (child = guoguo) => (await mum.post('/plan', { child_id: child })).body;

/** What the catalogue says of the planned books. */
const insights = async (ids: string[]) =>
  Promise.all(ids.map(async (id) => (await mum.get(`/books/${id}/preview`)).body.book.insight));

test('a week has as many sessions as the child reads, its picks first and its lists in order', async () => {
  await setGoals({ times_per_week: 9, list_per_week: 2 });
  const { plan } = await planFor();
  const books = planned(plan);
  expect(plan.days).toHaveLength(7);
  expect(books).toHaveLength(9);
  // `spread` deals the nine sessions out by `READING_DAYS`: the first seven fill one day each, and
  // the last two go to days 0 and 2. So no day may stay empty.
  expect(plan.days.every(({ books: of }: { books: object[] }) => of.length > 0)).toBe(true);
  expect(books.filter(({ why }) => why?.code === 'must')).toMatchObject([
    { book_id: idOf('tooth') },
  ]);
  // The turn goes to the list with the fewest books in the week, so the second of the two books
  // comes from another list than the first.
  const ofList = books.filter(({ why }) => why?.code === 'list');
  expect(ofList).toHaveLength(2);
  expect(ofList[0]!.why).toMatchObject({ list_id: idOf('list:calm-nights') });
  for (const { why } of books) {
    if (why?.code === 'goal') expect(['睡前安抚', '情绪管理']).toContain(why.goal);
  }

  // Only the list is deleted; the child's follow of it remains. `followedLists` has to drop it,
  // and both turns then fall to the list that is left.
  const gone = { id: ofList[1]!.why!.list_id, title: '', deleted: 1 };
  await mum.sync({ book_lists: [gone] });
  const next = planned((await planFor()).plan).flatMap(({ why }) => why?.list_id ?? []);
  expect(next).toEqual(Array(2).fill(idOf('list:calm-nights')));
});

test('a phone’s clock is in no zone that the world doesn’t have', async () => {
  expect(await mum.post('/plan', { child_id: guoguo, zone: 1e9 })).toMatchObject({ status: 400 });
});

test('languages and content hold for all that the family did not choose itself', async () => {
  // A `list_per_week` of 0 is kept as it is, since only a missing number brings the default. Books
  // of lists would otherwise come without regard to their language.
  await setGoals({ times_per_week: 7, list_per_week: 0, lang_mix: { only: ['en'] } });
  const english = planned((await planFor()).plan).filter(({ why }) => why?.code !== 'must');
  const langs = await insights(english.map(({ book_id }) => book_id));
  // Without this, an empty week would pass the loop below unnoticed.
  expect(english.length).toBeGreaterThan(0);
  for (const { language_of_text } of langs)
    expect(['en', 'bilingual', 'wordless']).toContain(language_of_text);

  const tags = ['scary', 'violence', 'death_loss', 'hard_reality', 'risky_behavior', 'values'];
  await mum.sync({
    content_prefs: tags.map((tag, at) => ({ id: `p${at}`, child_id: guoguo, tag, level: 'block' })),
  });
  // Twenty-one is the most that a week takes, three books on each of seven days. The choice then
  // reaches far down the shelf, where a blocked book would be more likely to turn up.
  await setGoals({ lang_mix: null, times_per_week: 21 });
  const free = planned((await planFor()).plan).filter(({ why }) => why?.code !== 'must');
  for (const { content_notes } of await insights(free.map(({ book_id }) => book_id)))
    expect(content_notes ?? []).not.toContainEqual(
      expect.objectContaining({ tag: expect.stringMatching(tags.join('|')) }),
    );

  // The goal is still 21 sessions, but `bestOf` gives no book an eighth time. With a single book
  // that fits, the week ends at seven: the first and six repeats. The picks have to go first,
  // because they come in whatever language they are.
  await setGoals({ lang_mix: { only: ['ko'] } });
  const gone = (rows: Row[]) => rows.map((row) => ({ ...row, deleted: 1 }));
  await mum.sync({ plan_picks: gone(await rowsOf('plan_picks')) });
  // The one book without words can be told in any language, once a day.
  const [wordless, ...again] = planned((await planFor()).plan);
  expect(again.map(({ book_id }) => book_id)).toEqual(Array(6).fill(wordless!.book_id));
  const shelved = await rowsOf('family_books', ({ book_id }) => book_id === wordless!.book_id);
  await mum.sync({ family_books: gone(shelved) });
  expect(await planFor()).toMatchObject({ code: 'plan_no_lang_books', params: { langs: ['ko'] } });

  // What the family says of its own copy goes before the catalogue.
  const { book_id } = free.find((book) => book.book_id !== wordless!.book_id)!;
  const korean = { id: 'korean', book_id, field: 'language_of_text', value: 'ko' };
  await mum.sync({ family_book_facts: [korean] });
  expect(planned((await planFor()).plan)).toContainEqual(expect.objectContaining({ book_id }));
});

test('a shelf whose books have no titles yet says so, whatever novels stand beside them', async () => {
  const { db } = service.service;
  const novel = idOf('tooth');
  // Written straight to the database, for all books at once. The next statement gives one of them
  // a title again but makes it a book for adults, which the planner doesn't choose by itself.
  db.run('UPDATE books SET title = ?', PENDING_TITLE);
  db.run("UPDATE books SET title = 'Ulysses', audience = 'adult' WHERE id = ?", novel);
  const gone = (rows: Row[]) => rows.map((row) => ({ ...row, deleted: 1 }));
  const picks = await rowsOf('plan_picks');
  // Picks and followed lists may bring even books that are otherwise left out, so both must be
  // gone for the shelf to count as having nothing to offer.
  await mum.sync({ plan_picks: gone(picks), list_follows: gone(await rowsOf('list_follows')) });
  expect(await planFor()).toMatchObject({ code: 'plan_no_titles' });
});

test('what was read today is not planned again from today on', async () => {
  await setGoals({ list_per_week: 0, times_per_week: 21 });
  const free = async () =>
    planned((await planFor()).plan).filter(({ why }) => why?.code !== 'must');
  const [best] = await free();
  // A loved book counts as rested five times as long, but five times zero days is still zero. It
  // therefore loses the full 150 points, in spite of the reaction.
  const read = { book_id: best!.book_id, child_id: guoguo, reaction: 'loved' };
  await mum.sync({ reading_logs: [{ id: 'now', ...read, read_at: '2026-03-02 09:00:00' }] });
  expect((await free()).map(({ book_id }) => book_id)).not.toContain(best!.book_id);
});

test('whoever asks again with a plan of today on the screen gets other books, and both parents the same', async () => {
  await setGoals({ list_per_week: 0, times_per_week: 7 });
  const ask = async (shown: string | null) => {
    service.clock.now += 1000;
    const { body } = await mum.post('/plan', { child_id: guoguo, shown });
    const free = planned(body.plan).filter(({ why }) => why?.code !== 'must');
    return { id: body.plan_id, books: free.map(({ book_id }) => book_id) };
  };
  const first = await ask(null);
  const second = await ask(first.id);
  // Asking twice with the same plan on the screen must give the same books, so the choice may
  // depend on `shown` but not on how many plans were made since.
  expect((await ask(first.id)).books).toEqual(second.books);
  const third = await ask(second.id);
  const all = [first, second, third].flatMap(({ books }) => books);
  // Holds across all three plans: the third may not fall back on books of the first, and no plan
  // may repeat a book within itself. A seen book whose `day` is 3 loses 40 - 6 = 34 points, which
  // is enough to put others before it.
  expect(new Set(all).size).toBe(all.length);
});

test('the books of followed lists count in a mix of languages', async () => {
  await setGoals({
    times_per_week: 8,
    list_per_week: 3,
    lang_mix: {
      mix: [
        ['zh', 30],
        ['en', 70],
      ],
    },
  });
  // The pick and the books of lists stay in here, unlike in the tests above, since they are what
  // should use up the Chinese share: 30 percent of eight sessions is 2.4, and three such books
  // already exceed it.
  const langs = await insights(planned((await planFor()).plan).map(({ book_id }) => book_id));
  const chinese = langs.filter(({ language_of_text }) => language_of_text === 'zh');
  // The pick and the lists' next books are Chinese; nothing else is.
  expect(chinese).toHaveLength(3);
});

test('another book takes a place that is still to come, from the list where that is asked', async () => {
  const { plan, plan_id } = await planFor();
  const old = planned(plan).find(({ why }) => why?.code === 'list')!;
  // `more` comes last, so a reason given there replaces the null.
  const swap = (book_id: string, more: object) =>
    mum.post(`/plan/${plan_id}/swap`, { book_id, reason: null, ...more });
  const { body } = await swap(old.book_id, { to: 'list' });
  const ids = planned(body.plan).map(({ book_id }) => book_id);
  expect(ids).not.toContain(old.book_id);
  expect(planned(body.plan).find(({ book_id }) => book_id === body.book_id)!.why).toMatchObject({
    code: 'list',
    list_id: old.why!.list_id,
  });
  // The other parent's phone still shows the old book, and swaps it, too.
  expect((await swap(old.book_id, {})).body).toEqual({ plan: body.plan });
  const shelf = (await swap(body.book_id, { to: 'shelf', reason: 'too_hard' })).body;
  expect(planned(shelf.plan).filter(({ book_id }) => book_id === shelf.book_id)).toHaveLength(1);
});

test('next books are unread, no more than two go on with a series, and a shuffle brings others', async () => {
  const next = async (body: object) =>
    (await mum.post('/plan/school', { child_id: guoguo, skip: [], n: 7, ...body })).body.items;
  const items = await next({});
  expect(items).toHaveLength(7);
  const read = (await rowsOf('reading_logs')).map(({ book_id }) => book_id);
  const ids = items.map(({ book_id }: { book_id: string }) => book_id);
  expect(ids.filter((id: string) => read.includes(id))).toEqual([]);
  expect(
    items.filter(({ why }: { why: { code: string } }) => why.code === 'series_next').length,
  ).toBeLessThanOrEqual(2);
  const others = await next({ skip: ids });
  expect(others.filter(({ book_id }: { book_id: string }) => ids.includes(book_id))).toEqual([]);
});

test('a plan that one parent made speaks the language of the other', async () => {
  const made = await planFor();
  // A broken plan must not keep the phone from getting the others.
  const odd = { id: 'odd', child_id: guoguo, client_rev: 0, content: { days: [null] } };
  await mum.sync({ plans: [odd] });
  // The token is still mum's; the language header alone makes this the phone of the other parent.
  const english = { 'Content-Type': 'application/json', 'X-UI-Lang': 'en' };
  const pulled = await fetch(`${service.api}/sync`, {
    method: 'POST',
    headers: { ...english, Authorization: `Bearer ${mum.token}` },
    body: JSON.stringify({ since: 0, changes: {} }),
  });
  const { plans } = (await pulled.json()).changes;
  const { content } = plans.find(({ id }: { id: string }) => id === made.plan_id);
  // The same plan has to end in a Chinese full stop where it was made and read as an English
  // sentence where it is pulled, so its tips must follow the language of the request.
  expect(made.plan.tips).toMatch(/。$/);
  expect(content.tips).toMatch(/^[A-Z].*\.$/);
});
