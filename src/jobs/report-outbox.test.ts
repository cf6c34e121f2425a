/*
 * Runs the report outbox and the proposal watch against a test service with a clock that the tests
 * move. `service.between` stands between phone and service: it can pass a request on, answer in
 * the service's place, or fail before or after the service has acted. Most checks compare what the
 * user was told with what the service holds. Reading `told` also empties it, so each check sees
 * only what is new since the last one.
 */
import { fetchMyReports } from '@/api/contributions';
import { errorText } from '@/api/errors';
import { setGuestFlag } from '@/api/guest';
import { wipeLocalScope } from '@/api/scope';
import { getCapsuleState, notify } from '@/capsule';
import { failureSlot } from '@/lib/failure';
import { getDb } from '@/store/db';
import { kvGet } from '@/store/kv';
import { addLocalBook } from '@/store/scanned-books';
import { syncFresh, waitForSyncIdle } from '@/sync';

import { insertBook } from '../../service/books/catalogue';
import { ENTRIES, idOf } from '../../service/catalogue/books';
import { setClock } from '../../tests/support/clock';
import { coverPhoto, plainPhoto } from '../../tests/support/photos';
import {
  answerOf,
  serviceForTest,
  strangersAnswer,
  type TestService,
} from '../../tests/support/service';
import { rowsOf } from '../../tests/support/rows';
import { signIn } from '../../tests/support/sign-in';
import { told } from '../../tests/support/told';
import { resumeProposalWatch } from './proposal-watch';
import { type ReportPayload, resumeReportOutbox, submitReport } from './report-outbox';

const thunder = idOf('thunder');
const entry = ENTRIES.find(({ key }) => key === 'thunder')!;
const feedback = (body: string): ReportPayload => ({ kind: 'feedback', body, photos: [] });
const correction = (values: Record<string, string>, ...photos: string[]): ReportPayload => ({
  kind: 'proposal',
  note: '',
  values,
  photos,
});
let service: TestService;
let now: number;

// The clock is set before the service starts, and the service reads the same clock, so passTime
// moves both sides together.
beforeEach(async () => {
  now = new Date(2026, 2, 2, 10).getTime();
  passTime(0);
  service = await serviceForTest({ now: () => Date.now() });
  await signIn(service);
  await syncFresh();
  // Discards whatever signing in and syncing have told, so that each test starts from nothing.
  await told();
});
afterEach(async () => {
  // A test may end with the connection still cut. It is restored first so that a running sync can
  // finish before its data is wiped and the service closes.
  service.between = null;
  await waitForSyncIdle();
  await wipeLocalScope();
  await service.close();
});

function passTime(seconds: number): void {
  now += seconds * 1000;
  setClock(new Date(now).toISOString());
}
const say = (text: string) => submitReport('', '', feedback(text));
/**
 * Lets a test disturb the sending of reports alone, while sync and sign-in get their usual
 * answers.
 */
const isReport = (path: string) => /feedback|report$|proposals/.test(path);
const titles = async () => (await told()).map(([title]) => title);
/**
 * Sorted, so a check of this list says nothing about the order of arrival.
 */
const arrived = async () => (await fetchMyReports()).feedback.map(({ body }) => body).sort();

// submitReport returns before it stores anything for a guest, which is why no task may show up.
test('a guest is told to sign in, not that a report waits', async () => {
  setGuestFlag(true);
  await say('a');
  setGuestFlag(false);
  expect(await titles()).toEqual(['登录后才能用这个功能']);
  expect(getCapsuleState().tasks).toEqual([]);
});

test('what is said offline waits, is sent once and only then thanked for', async () => {
  service.between = () => Promise.reject(new Error('offline'));
  await say('a');
  await say('b');
  expect(await titles()).toEqual(['没连上网', '没连上网']);
  expect(getCapsuleState().tasks).toMatchObject([{ id: 'report-outbox', quiet: true }]);

  // The service gets the first report, but its answer is lost. When it is sent again, the service fails.
  let sent = 0;
  // Counts the attempts across all visits. The first is "a" with its answer lost, the second "a"
  // with a 500, the third "b", and the fourth "a" once more.
  service.between = async ({ path }, answer) => {
    if (!isReport(path)) return answer();
    sent += 1;
    if (sent === 2) return answerOf(500);
    // The service acts before the error is thrown, so it already has the report while the phone
    // believes that it doesn't.
    const reply = await answer();
    if (sent === 1) throw new Error('connection reset');
    return reply;
  };
  await resumeReportOutbox();
  // A lost connection ends the visit, so "b" isn't tried and nobody is thanked yet.
  expect([sent, await titles()]).toEqual([1, []]);
  await resumeReportOutbox();
  // A 500 stops only the report it answers. "b" has no book to wait for and goes through in the
  // same visit.
  expect([sent, await titles()]).toEqual([3, ['已提交']]);
  await syncFresh();
  await resumeReportOutbox();
  expect([sent, await titles()]).toEqual([4, ['已提交']]);
  // "a" has reached the service twice but is listed once.
  expect(await arrived()).toEqual(['a', 'b']);
  expect(await kvGet('report_outbox')).toBe('[]');
});

test.each([
  ['all goes well', () => false],
  ['the first answer is lost', (sent: number) => sent === 1 && 'lost'],
  ['the service fails at first', (sent: number) => sent === 1 && 'failed'],
])(
  'of two corrections without a connection the later holds, and each counts once: %s',
  async (_, fault) => {
    const { id } = insertBook(service.service, { title: '外公的梯子' });
    service.between = () => Promise.reject(new Error('offline'));
    // Both are about the same book, so "Anna" may not leave before "Ann".
    for (const author of ['Ann', 'Anna'])
      await submitReport(id, '外公的梯子', correction({ author }));
    let sent = 0;
    service.between = async ({ path }, answer) => {
      // The count rises only for reports, since `&&` skips the call of `fault` for other paths.
      const happens = isReport(path) && fault((sent += 1));
      if (happens === 'failed') return answerOf(500);
      const reply = await answer();
      if (happens) throw new Error('connection reset');
      return reply;
    };
    // With a lost answer or a failure, the first visit gets no further than "Ann" and the second
    // sends both. The third would reveal a report that is sent again.
    for (let visit = 0; visit < 3; visit += 1) await resumeReportOutbox();
    const { proposals } = await fetchMyReports();
    // The list has the newest first, so "Ann" arrived before "Anna".
    expect(proposals.map(({ value }) => value)).toEqual(['Anna', 'Ann']);
    await syncFresh();
    // The later correction has to be the one that reaches the phone's own copy of the book.
    expect(await rowsOf('books', `title = '外公的梯子'`)).toMatchObject([{ author: 'Anna' }]);
  },
);

test('a correction that a hotspot has refused doesn’t undo the next one', async () => {
  const { id } = insertBook(service.service, { title: '外公的梯子' });
  const correct = (author: string) => submitReport(id, '外公的梯子', correction({ author }));
  service.between = async () => strangersAnswer(403);
  await correct('Ann');
  service.between = null;
  await correct('Anna');
  // An hour is enough for a rest to end. If "Ann" were still waiting, it would be sent now and
  // replace "Anna". submitReport prevents this by ending the rest of earlier reports about the
  // book.
  passTime(3600);
  await resumeReportOutbox();
  expect((await fetchMyReports()).proposals.map(({ value }) => value)).toEqual(['Anna', 'Ann']);
});

// The book has only an id made on the phone when the report is stored, and may get another one
// before the report is sent.
test('what is said about a book made offline arrives once, after the book', async () => {
  service.between = () => Promise.reject(new Error('offline'));
  const { id } = await addLocalBook({ isbn: null, title: '外公的梯子' });
  const report: ReportPayload = { kind: 'report', reason: 'other', note: 'a' };
  await submitReport(id, '外公的梯子', report);
  service.between = null;
  await resumeReportOutbox();
  await resumeReportOutbox();
  // One title says that the report waits, so the two visits together may add just one more.
  expect(await titles()).toHaveLength(2);
  expect((await fetchMyReports()).reports).toMatchObject([{ note: 'a' }]);
  expect(await kvGet('report_outbox')).toBe('[]');
});

// Even a 200 doesn't count as delivery when the answer comes from something other than the
// service.
test.each([
  ['a hotspot answers', 200],
  ['the service is being updated', 503],
  ['the machine behind a tunnel is off', 530],
])('%s: what was said waits for the service', async (_, status) => {
  service.between = async () => strangersAnswer(status);
  await say('a');
  expect(await titles()).toEqual(['没连上网']);
  service.between = null;
  await resumeReportOutbox();
  expect([await titles(), await arrived()]).toEqual([['已提交'], ['a']]);
});

test('a report that is too large for a proxy holds up no other, and rests for an hour', async () => {
  let refused = 0;
  // Only the request that contains the word "large" is refused, as a proxy with a size limit would
  // do.
  service.between = async ({ body }, answer) => {
    if (!JSON.stringify(body).includes('large')) return answer();
    refused += 1;
    return strangersAnswer(413);
  };
  await say('large');
  await say('a');
  await resumeReportOutbox();
  // A single refusal over two later sends shows that the resting report is passed over. Its title
  // is the one for a resting report, not the one for a missing connection.
  expect([refused, await titles(), await arrived()]).toEqual([
    1,
    ['1 条反馈待提交', '已提交'],
    ['a'],
  ]);

  // The limit is gone, but the report goes out only because the hour has passed as well.
  service.between = null;
  passTime(3600);
  await resumeReportOutbox();
  expect(await arrived()).toEqual(['a', 'large']);
});

test('a full phone does not say that it keeps what was said offline', async () => {
  service.between = () => Promise.reject(new Error('offline'));
  failureSlot.fill((error) => notify(errorText(error), { tone: 'error' }));
  const db = await getDb();
  // Makes every insert of the outbox's row fail as on a full disk, while other keys can still be
  // written.
  await db.run(`CREATE TEMP TRIGGER full BEFORE INSERT ON kv WHEN NEW.key = 'report_outbox'
    BEGIN SELECT RAISE(ABORT, 'database or disk is full'); END`);
  await say('a');
  await db.run('DROP TRIGGER full');
  // The single title proves that submitReport kept quiet about waiting, since the outbox wasn't
  // stored.
  expect(await titles()).toEqual(['这台设备的存储空间满了']);
});

test('each report leaves the list as soon as it has arrived', async () => {
  service.between = () => Promise.reject(new Error('offline'));
  await say('a');
  await say('b');
  const stored: number[] = [];
  service.between = async ({ path }, answer) => {
    // Reads the stored list while a report is under way, so it shows what would be left if the app
    // died at that moment.
    if (isReport(path)) stored.push(JSON.parse((await kvGet('report_outbox'))!).length);
    return answer();
  };
  await resumeReportOutbox();
  // "a" is gone from storage before "b" is sent. Clearing the list only at the end would give [2,
  // 2].
  expect(stored).toEqual([2, 1]);
});

test('the user hears what was refused, what is too old and what no longer fits', async () => {
  // A 422 is final, so the report is given up at the first try and the service's own words become
  // the detail.
  service.between = async ({ path }, answer) =>
    isReport(path) ? answerOf(422, { code: 'too_short', detail: 'Too short' }) : answer();
  const note = { kind: 'report', reason: 'other', note: '' } as const;
  await submitReport(thunder, '打雷', note);
  expect(await told()).toEqual([['《打雷》的反馈没交上', 'Too short', `/book/${thunder}`]]);

  service.between = () => Promise.reject(new Error('offline'));
  // The outbox holds ten. When "11" comes in, slice(9) of the ten waiting reports leaves just the
  // oldest, "1", which is told as lost.
  for (let at = 1; at <= 11; at += 1) await say(`${at}`);
  expect(await told()).toContainEqual(['反馈没交上', '1', '/reports']);
  // Eight days is past the limit of seven, so a 500, which would otherwise mean another try, now
  // ends each report.
  passTime(8 * 24 * 3600);
  service.between = async ({ path }, answer) => (isReport(path) ? answerOf(500) : answer());
  await resumeReportOutbox();
  // One visit gets through all ten, because a 500 doesn't stop the others.
  expect(await titles()).toEqual(Array(10).fill('反馈没交上'));
  expect(await kvGet('report_outbox')).toBe('[]');
});

test('what holds for the family’s own copy at once is told as done', async () => {
  // The answer is made up here and the service never sees the report; only the text chosen for
  // `auto_merged` is tested.
  service.between = async ({ path }, answer) =>
    isReport(path) ? answerOf(200, { auto_merged: true }) : answer();
  await submitReport(thunder, '打雷', { kind: 'report', reason: 'mismatch', note: '' });
  expect(await told()).toEqual([['《打雷》已改好', '同步后全家都能看到', `/book/${thunder}`]]);
});

test('a correction is followed until the copyright page has decided', async () => {
  // Gives the book a wrong page count, so that the right one is a real change.
  service.service.db.run('UPDATE books SET pages = 1 WHERE id = ?', thunder);
  const photo = await plainPhoto();
  const values = { pages: String(entry.pages), producer: '没有' };
  await submitReport(thunder, '打雷', correction(values, photo));
  await resumeProposalWatch();
  // No decision yet: the watch stays, and shows as a task under the book's title.
  expect(await told()).toEqual([]);
  expect(getCapsuleState().tasks).toMatchObject([{ id: 'proposal-check', detail: '打雷' }]);

  passTime(21);
  // The list of reports can't be fetched now, so the tick ends early. The watch must outlast that
  // and give its result on the next visit.
  service.between = () => Promise.reject(new Error('offline'));
  await resumeProposalWatch();
  expect(await told()).toEqual([]);
  service.between = null;
  await resumeProposalWatch();
  const detail = `页数 ${entry.pages} · 其余的几分钟后有结果`;
  // One of two corrections is accepted and the other isn't rejected, which leads to the partial
  // title and the tail about the rest.
  expect(await told()).toEqual([['《打雷》1 项已改好，其余等核实', detail, '/contributions']]);
});

test('what nobody can read off a page is told at once, with a way to type it', async () => {
  const { id } = insertBook(service.service, { title: '外公的梯子' });
  const photo = await plainPhoto();
  const ask = async (values: Record<string, string>) => {
    // `values` holds what the user typed, `readFields` what is to be read from the photo.
    const report = { ...correction(values, photo), readFields: ['producer'] } as ReportPayload;
    await submitReport(id, '外公的梯子', report);
    await resumeProposalWatch();
    return told();
  };
  const why = '这个服务读不了照片上的字，请直接填写要改的内容';
  const detail = `页数 32 · 出品方：${why}`;
  const route = expect.stringMatching(/^\/book\/.+\?report=propose$/);
  // The accepted page count gets the plain title, the unread field follows in the detail, and the
  // route leads to where it can be typed.
  expect(await ask({ pages: '32' })).toEqual([['《外公的梯子》1 项已改好', detail, route]]);
  // With nothing accepted, the unread field moves into the title and the reason alone is the
  // detail.
  expect(await ask({})).toEqual([['《外公的梯子》的出品方没读到', why, route]]);
});

test.each([
  ['of the book', () => coverPhoto('thunder'), '和照片上的一样'],
  ['of another one', () => coverPhoto('slow-train'), '书号和照片上的对不上'],
  ['of nothing', plainPhoto, '照片没读清'],
])('a scan %s says what it has led to', async (_, photo, title) => {
  const all = { ...correction({}, await photo()), readAll: true } as ReportPayload;
  await submitReport(thunder, '打雷', all);
  passTime(21);
  await resumeProposalWatch();
  // The second visit must add nothing, since the first has taken the watch out of the store.
  await resumeProposalWatch();
  expect(await titles()).toEqual([expect.stringContaining(title)]);
});

test('nothing that one family says is sent or told for the next', async () => {
  service.between = async ({ path }, answer) => {
    // Another family signs in while the report is on its way, so the answer comes back to a phone
    // that is no longer the sender's.
    if (isReport(path)) await signIn(service, '13800000002');
    return answer();
  };
  await say('a');
  service.between = null;
  await resumeReportOutbox();
  // Asked as the second family: neither the report nor any word about it may have passed over.
  expect([await arrived(), await told()]).toEqual([[], []]);
});
