/*
 * Tests what becomes of reports, complaints and proposed corrections about a book, from the
 * request to the answer that the sender reads later. Each test gets a new service with the same
 * book on mum's shelf, and a stranger whose view shows whether a change stayed in mum's family.
 * Reviews that wait are brought on by moving the service's clock. Tests that photograph pages
 * either look at the scan once or start a test model, set what it reads, and poll until the
 * service has finished.
 */
import { coverPhoto } from '../../../tests/support/photos';
import { noteAttempt } from '../../core/attempts';
import { languageModel } from '../../core/model';
import { type Person, testService } from '../../test-client';
import { testModel } from '../../test-model';
import { insertBook } from '../catalogue';

/**
 * These four are replaced before each test, so a clock that was moved or a book that was changed
 * doesn't reach the next one.
 */
let service: Awaited<ReturnType<typeof testService>>;
let mum: Person;
let stranger: Person;
/** A real book: nobody has evaluated it, and its title came in Latin letters. */
let book: string;
beforeEach(async () => {
  service = await testService();
  mum = await service.signIn('13800000001');
  stranger = await service.signIn('13800000002');
  const isbn = '9787533255619';
  const { id } = insertBook(service.service, { title: 'Hao e de mao mao chong', isbn });
  book = `/books/${id}`;
  await mum.post(`${book}/shelf`);
});
afterEach(() => service.close());

const seenBy = async (who: Person) => (await who.get(`${book}/preview`)).body.book;

/** What became of mum's reports of this kind, the newest first. */
async function answers(kind: 'reports' | 'proposals' | 'complaints') {
  // Six minutes pass on the service's clock, so that reviews put off until later are due before
  // the reports are read.
  service.clock.now += 6 * 60_000;
  return (await mum.get('/me/reports')).body[kind].map((one: any) => one.outcome ?? one.status);
}

test('what a family says of a real book holds at once, for its own copy', async () => {
  await stranger.post(`${book}/shelf`);
  const before = await seenBy(stranger);
  const insight = JSON.stringify({ summary: 'A caterpillar eats', content_notes: [] });
  // Written straight into the shared book, so that there is an insight to which mum's note can be
  // added, and a list for the stranger that must stay empty.
  service.service.db.run('UPDATE books SET insight = ? WHERE id = ?', insight, before.id);
  // The log names the shared book. It has to follow when the family gets a copy with an id of its
  // own.
  const reading = { id: 'log', book_id: before.id, read_at: '2026-03-01 20:00:00', deleted: 0 };
  await mum.sync({ reading_logs: [reading] });

  const wrong = { reason: 'mismatch', proposed_title: '好饿的毛毛虫', proposed_author: '卡尔' };
  const reports = [wrong, { reason: 'content_note', proposed_tag: 'scary', note: 'It grows' }];
  for (const one of reports) {
    expect((await mum.post(`${book}/report`, one)).body).toEqual({ auto_merged: true });
  }
  // A complaint about the score proposes nothing that could hold at once. It waits, and is
  // dismissed in the end.
  expect((await mum.post(`${book}/report`, { reason: 'score' })).body).toEqual({
    auto_merged: false,
  });
  const values = { pages: 'many', publisher: '明天', producer: '信谊', language_of_text: 'zh' };
  // `pages` is no number and is rejected, while the other three values are adopted; hence
  // `partial`.
  expect((await mum.post(`${book}/proposals`, { values })).body.status).toBe('partial');
  const named = { title: '好饿的毛毛虫', author: '卡尔', publisher: '明天', producer: '信谊' };
  const hers = await seenBy(mum);
  expect(hers).toMatchObject({ ...named, pages: null });
  expect(hers.insight.content_notes).toMatchObject([{ tag: 'scary', source: 'parent_report' }]);
  // `since: 0` asks for all changes, so the rows that moved to the copy are among them.
  const { changes } = await mum.sync({}, { since: 0 });
  expect(changes.reading_logs).toMatchObject([{ book_id: hers.id }]);
  expect(changes.family_books).toMatchObject([{ book_id: hers.id, deleted: 0 }]);
  expect((await seenBy(stranger)).title).toBe(before.title);
  expect((await seenBy(stranger)).insight.content_notes).toEqual([]);
  // One proposal gives four items in the order of its values, so the rejected `pages` comes first.
  // The reports below come newest first, with the score at the head.
  expect(await answers('proposals')).toEqual(['rejected', 'adopted', 'adopted', 'adopted']);
  expect(await answers('reports')).toEqual(['dismissed', 'resolved', 'resolved']);
});

test('the last word holds, also one that was said before, and what arrives twice counts once', async () => {
  const say = (report_id: string, author: string) =>
    mum.post(`${book}/proposals`, { report_id, values: { author } });
  await say('first', 'Ann');
  await say('second', 'Anna');
  // The name `first` is known already, so this counts as a repeat and must not bring Ann back over
  // Anna. Below, the same words under the new name `third` do count.
  await say('first', 'Ann');
  expect((await seenBy(mum)).author).toBe('Anna');
  await say('third', 'Ann');
  expect((await seenBy(mum)).author).toBe('Ann');
  // Four requests leave three corrections, since the repeated one isn't kept again.
  expect(await answers('proposals')).toEqual(Array(3).fill('adopted'));
});

test('what somebody says on a phone is for the family there, not for the one that they have asked to join', async () => {
  await stranger.post(`${book}/shelf`);
  const before = await seenBy(stranger);
  // The tablet signs in with mum's number, but only the tablet asks to join the stranger's family.
  // What mum's phone says afterwards must still go to her first family.
  const tablet = await service.signIn('13800000001');
  const { invite_code } = (await stranger.get('/me')).body.family;
  await tablet.scope('/family/join', { invite_code });
  await mum.post(`${book}/report`, { reason: 'cover_wrong' });
  await mum.post(`${book}/proposals`, { values: { title: '好饿的毛毛虫' } });
  expect(await seenBy(stranger)).toEqual(before);
  const { id: book_id, title } = await seenBy(mum);
  expect(title).toBe('好饿的毛毛虫');
  service.clock.now += 6 * 60_000;
  expect((await mum.sync()).cover_updates).toMatchObject([{ book_id }]);
});

test('a book that nobody has judged is not called one for adults', async () => {
  await mum.post(`${book}/complaints`, { kind: 'book', reason: 'unsuitable' });
  expect(await answers('complaints')).toEqual(['ok']);
  const { id } = await seenBy(mum);
  service.service.db.run(`UPDATE books SET audience = 'adult' WHERE id = ?`, id);
  // Complaints have no name from the phone, so the same reason once more could be taken for a
  // repeat. Another reason makes this a new complaint.
  await mum.post(`${book}/complaints`, { kind: 'book', reason: 'other' });
  expect(await answers('complaints')).toEqual(['violation', 'ok']);
});

test('who reports a wrong cover hears that it stays', async () => {
  await mum.post(`${book}/report`, { reason: 'cover_wrong' });
  expect(await answers('reports')).toEqual(['dismissed']);
  const { title, id: book_id } = await seenBy(mum);
  const kept = { outcome: 'kept', photo: false, title, book_id };
  expect((await mum.sync()).cover_updates).toMatchObject([kept]);
});

test('a real page that looks like an invented cover isn’t called another book, and nobody waits for an answer', async () => {
  const evidence_images_base64 = [await coverPhoto('thunder')];
  const sent = { read_all: true, evidence_images_base64 };
  const { scan_id } = (await mum.post(`${book}/proposals`, sent)).body;
  service.clock.now += 60_000;
  const { body } = await mum.get(`${book}/proposal-scans/${scan_id}`);
  // The page shows the cover of thunder, yet the outcome is not `other_book`, and after a minute
  // the scan is no longer `checking`.
  expect(body).toEqual({ status: 'done', outcome: 'unread' });
});

/** A model that sees. */
async function startModel() {
  // Tests that call this set the service's model to null again before they close the test model,
  // so that the service doesn't go on using a closed one.
  const model = await testModel();
  service.service.model = languageModel(model.setting, service.service.closing);
  service.service.pause = 5;
  await service.service.model.tried;
  return model;
}
const corrections = async () => (await mum.get('/me/reports')).body.proposals;
async function settled() {
  // This waits in real time, not on the service's clock. While any correction stays open the loop
  // goes on, so a reading that never ends shows up as a test that times out.
  while ((await corrections()).some(({ status }: any) => status === 'open')) {
    await new Promise((resolve) => setTimeout(resolve, 20));
  }
}
async function scanPage(path: string, photo: string) {
  const asked = { read_all: true, evidence_images_base64: [await coverPhoto(photo)] };
  const { scan_id } = (await mum.post(`${path}/proposals`, asked)).body;
  // Polls until the status is something other than `checking`, and gives back that whole answer
  // with its outcome and items.
  for (;;) {
    const { body } = await mum.get(`${path}/proposal-scans/${scan_id}`);
    if (body.status !== 'checking') return body;
    await new Promise((resolve) => setTimeout(resolve, 20));
  }
}

test('a photographed copyright page goes over what was typed, and fills in the rest', async () => {
  const model = await startModel();
  // The page has 32 pages where 23 was typed, and no publisher. So 32 replaces 23, and the typed
  // publisher stays.
  const printed = { title: '好饿的毛毛虫', author: '艾瑞·卡尔', pages: 32, publisher: null };
  model.answers.printed = printed;
  const evidence_images_base64 = [await coverPhoto('thunder')];
  const values = { pages: '23', publisher: '明天' };
  const sent = { values, read_fields: ['author'], evidence_images_base64 };
  expect((await mum.post(`${book}/proposals`, sent)).body.status).toBe('checking');
  await settled();
  // The typed values come first and the fields to be read after them. `corrected_from` keeps the
  // number that the page has overruled.
  expect(await corrections()).toMatchObject([
    { value: '32', ai_verdict: { corrected_from: '23' } },
    { value: '明天' },
    { value: '艾瑞·卡尔' },
  ]);

  const scan = (photo: string, said: object) => {
    model.answers.printed = said;
    return scanPage(book, photo);
  };
  // This number differs from the book's own, which is enough for `other_book` although the title
  // and author are the same as before.
  const another = { ...printed, isbn: '9780064430173' };
  expect(await scan('moss', another)).toMatchObject({ outcome: 'other_book' });
  expect(await scan('thunder', { title: null })).toMatchObject({ outcome: 'unreadable' });
  const same = { ...printed, isbn: null };
  // The model fails for this photo. The same photo is read properly below once the fault is gone,
  // so `busy` must not be kept as its answer.
  model.fault = 'away';
  expect(await scan('ducks', same)).toMatchObject({ outcome: 'busy' });
  model.fault = null;
  // Author and pages were adopted from the first page already and the publisher is null, so the
  // title is the only difference left.
  const changed = { outcome: 'changed', items: [{ field: 'title', value: '好饿的毛毛虫' }] };
  expect(await scan('ducks', same)).toMatchObject(changed);
  expect(await seenBy(mum)).toMatchObject({ title: '好饿的毛毛虫', pages: 32, publisher: '明天' });

  // A page of another book says nothing of this one.
  model.answers.printed = { ...printed, publisher: '别家', isbn: '9780064430173' };
  // The typed publisher is kept although the photo sent with it turns out to show another book.
  await mum.post(`${book}/proposals`, { values: { publisher: '信谊' }, evidence_images_base64 });
  await settled();
  expect((await seenBy(mum)).publisher).toBe('信谊');
  service.service.model = null;
  await model.close();
});

test('what a photo doesn’t tell is said at once, and why; a language that was picked stays', async () => {
  const model = await startModel();
  model.answers.printed = { title: '好饿的毛毛虫', producer: '信谊', language: 'zh' };
  const evidence_images_base64 = [await coverPhoto('thunder')];
  const ask = async (read_fields: string[], values = {}) => {
    const sent = { values, read_fields, evidence_images_base64 };
    expect((await mum.post(`${book}/proposals`, sent)).body.status).toBe('checking');
    await settled();
    // Corrections come newest first, with one item for each typed value and each field to be read.
    // For `price` with one typed language, the first two belong to this request and the rest are
    // older.
    const all: any[] = (await corrections()).slice(
      0,
      read_fields.length + Object.keys(values).length,
    );
    // An item has either a value or the reason why none was read.
    return all.map(({ value, ai_verdict }) => value ?? ai_verdict.unread);
  };
  const read = await ask(['producer', 'translator', 'language_of_text']);
  // The page says nothing of a translator, so that field alone is `unreadable`.
  expect(read).toEqual(['信谊', 'unreadable', 'zh']);
  const picked = { language_of_text: 'bilingual' };
  // The page says `zh`, but the language that was picked in this request stays `bilingual`.
  expect(await ask(['price'], picked)).toEqual(['bilingual', 'unreadable']);
  expect(await scanPage(book, 'moss')).toMatchObject({ items: [{ field: 'title' }] });
  const { family_book_facts: facts } = (await mum.sync({}, { since: 0 })).changes;
  expect(facts).toContainEqual(expect.objectContaining({ value: 'bilingual' }));

  model.fault = 'away';
  expect(await ask(['price'])).toEqual(['busy']);
  // The service may ask about other things by itself.
  const asked = () => model.heard.filter(({ name }) => name === 'printed').length;
  // Counted before the last two requests, to show at the end that neither of them reached the
  // model.
  const before = asked();
  const { id: home } = (await mum.get('/me')).body.family;
  // These attempts use up what the family may ask of the model. The typed 32 is still adopted, and
  // the price gets `used_up`, not `busy`, although the fault is still set.
  for (let at = 0; at < 200; at += 1) noteAttempt(service.service, `model:${home}`);
  expect(await ask(['price'], { pages: '32' })).toEqual(['32', 'used_up']);
  service.service.model = null;
  expect(await ask(['price'])).toEqual(['unread']);
  expect(asked()).toBe(before);
  await model.close();
});

test('a photo that is still being read undoes nothing that the family says meanwhile', async () => {
  const model = await startModel();
  const dad = { author: 'Anna', publisher: '信谊', language_of_text: 'fr' };
  // The answer is a function, so it runs while the service waits for the model. Dad's proposal
  // thus arrives after the photo was sent and before it has been read.
  model.answers.printed = async () => {
    await mum.post(`${book}/proposals`, { values: dad });
    return { author: 'Ann', publisher: null, pages: 32 };
  };
  const evidence_images_base64 = [await coverPhoto('thunder')];
  const values = { publisher: '明天', language_of_text: 'zh' };
  const sent = { values, read_fields: ['author'], evidence_images_base64 };
  await mum.post(`${book}/proposals`, sent);
  await settled();
  // What was said meanwhile wins over both the page and the values sent with it. `pages` stays
  // null because only the author was to be read.
  expect(await seenBy(mum)).toMatchObject({ author: 'Anna', publisher: '信谊', pages: null });
  const { family_book_facts: facts } = (await mum.sync({}, { since: 0 })).changes;
  expect(facts).toContainEqual(expect.objectContaining({ value: 'fr' }));
  // This time a report, not a proposal, changes the title during the reading, and it has to count
  // just the same.
  model.answers.printed = async () => {
    const said = { reason: 'mismatch', proposed_title: '好饿的毛毛虫' };
    await mum.post(`${book}/report`, said);
    return { title: 'Mao mao chong', author: 'Ann', pages: 32 };
  };
  const { items } = await scanPage(book, 'moss');
  // The title is left out because it changed during the reading. Anna was said before this scan
  // began, so the page may replace her with Ann.
  expect(items.map(({ field }: { field: string }) => field)).toEqual(['author', 'pages']);
  const now = { title: '好饿的毛毛虫', author: 'Ann', pages: 32 };
  expect(await seenBy(mum)).toMatchObject(now);
  service.service.model = null;
  await model.close();
});

test('a page that was photographed before its book got a name doesn’t undo the typed title', async () => {
  const model = await startModel();
  // The scanned number leads to a book without a name. Its title is typed below while the page is
  // being read.
  const { book_id, book: scanned } = (await mum.post('/books/scan', { isbn: '9799900000018' }))
    .body;
  model.answers.printed = async () => {
    const typed = { title: '猫头鹰', scan_isbn: scanned.isbn, source: 'manual' };
    await mum.post('/books/adopt', typed);
    return { title: 'Owl Babies', pages: 32 };
  };
  // Owl Babies is dropped for the typed title, and only the pages are filled in.
  expect(await scanPage(`/books/${book_id}`, 'moss')).toMatchObject({
    items: [{ field: 'pages' }],
  });
  const { book: now } = (await mum.get(`/books/${book_id}/preview`)).body;
  expect(now).toMatchObject({ title: '猫头鹰', pages: 32 });
  service.service.model = null;
  await model.close();
});

test.each([
  ['typed', '猫头鹰', undefined],
  ['scanned before, and typed', '猫头鹰', '9787533259747'],
])('a book that was %s gets its number off its copyright page', async (_, title, scanned) => {
  const model = await startModel();
  // In the second case the number is known from a scan before the typed book exists, and the typed
  // book must still be able to get it.
  if (scanned) await mum.post('/books/scan', { isbn: scanned });
  const { id } = (await mum.post('/books/adopt', { title, source: 'manual' })).body.book;
  const isbn = '9787533259747';
  // This page has another title, so its number is not taken over. The next page can therefore
  // still report the number as newly filled.
  model.answers.printed = { title: '别的书', isbn };
  const evidence_images_base64 = [await coverPhoto('thunder')];
  await mum.post(`/books/${id}/proposals`, { read_fields: ['price'], evidence_images_base64 });
  await settled();
  model.answers.printed = { title, isbn };
  const read = { status: 'done', outcome: 'no_diff', items: [], filled_isbn: isbn };
  // Filling in the number is told by `filled_isbn` alone. The title agrees, so there are no items
  // and the outcome is `no_diff`.
  expect(await scanPage(`/books/${id}`, 'moss')).toEqual(read);
  const found = (await mum.post('/books/scan', { isbn })).body;
  expect(found).toMatchObject({ status: 'resolved', book: { title, isbn } });
  service.service.model = null;
  await model.close();
});
