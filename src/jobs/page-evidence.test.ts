/*
 * Submits photographed pages in the background against a test service and checks where they end
 * up: as an evaluation, a name draft, a box to regroup, a list of volumes, or pages kept on the
 * phone for a resend. `service.between` sits between phone and service, so a test can fail a
 * request or lose its answer. Two subscriptions keep `reading` and `kept` current, and `told`
 * reads the inbox. The clock is set by hand, so tests move on by passing time until a condition
 * holds.
 */
import { retirePlaceholderInto } from '@/api/scanning';
import { wipeLocalScope } from '@/api/scope';
import { getCapsuleState, notify } from '@/capsule';
import { saveSharedBook } from '@/store/catalogue';
import { getDb } from '@/store/db';
import { getPageEvidenceDraft } from '@/store/page-drafts';
import { addLocalBook } from '@/store/scanned-books';
import { bookIdNow, resumeFormerIds, syncFresh, waitForSyncIdle } from '@/sync';

import { ENTRIES, idOf, isbnOf } from '../../service/catalogue/books';
import { unlistedEntries } from '../../service/catalogue/unlisted-entries';
import { passTimeUntil, setClock } from '../../tests/support/clock';
import { coverPhoto, photoFile, plainPhoto } from '../../tests/support/photos';
import { answerOf, serviceForTest, type TestService } from '../../tests/support/service';
import { signIn } from '../../tests/support/sign-in';
import { type BoxRegroup, subscribeBoxRegroups } from './box-regroups';
import { subscribeAllPageEvidenceDrafts } from './kept-pages';
import {
  resumePageEvidence,
  retryPageEvidenceInBackground,
  submitPageEvidenceInBackground,
  subscribePageEvidence,
} from './page-evidence';
import { listScanDrafts } from './scan-drafts';
import { resolveScannedIsbn } from './scanned-isbn';
import {
  dismissCatalogProposal,
  recallCatalogProposal,
  subscribeCatalogProposal,
} from './volume-proposals';

const thunder = idOf('thunder');
let service: TestService;
let reading: string[] = [];
let kept: ReadonlyMap<string, number> = new Map();
// Subscribed once for the whole module; the tests read the latest values from these variables.
subscribePageEvidence((bookIds) => (reading = bookIds));
subscribeAllPageEvidenceDrafts((pages) => (kept = pages));

beforeEach(async () => {
  setClock('2026-03-02T10:00:00');
  service = await serviceForTest({ now: () => Date.now() });
  await signIn(service);
  await saveSharedBook({ id: thunder, title: '打雷' });
});
afterEach(async () => {
  // Lifts whatever block a test has left, before the wait for the sync and the wipe.
  service.between = null;
  await waitForSyncIdle();
  await wipeLocalScope();
  await service.close();
});

/**
 * Passes time until the phone is reading no pages for any book, whether that ended well or not.
 */
const done = () => passTimeUntil(() => reading.length === 0, service);
/**
 * Lists the notices that lead to a book. One that offers a resend becomes a pair of its title and
 * the book id of the resend; any other is just its title.
 */
const told = () =>
  getCapsuleState()
    .inbox.filter(({ route }) => route?.startsWith('/book/'))
    .map(({ title, retry }) => (retry ? [title, retry.bookId] : title));

test('pages that were not sent stay on the phone, and the resend ends as one evaluation', async () => {
  // Fails the upload alone: the path must end in '/page-evidence', so other requests still get
  // their answers.
  service.between = ({ path }, answer) =>
    path.endsWith('/page-evidence') ? Promise.reject(new Error('offline')) : answer();
  const uris = [await photoFile(coverPhoto('thunder'))];
  submitPageEvidenceInBackground({ bookId: thunder, title: '打雷', uris });
  // The same pages are submitted twice on purpose. One notice and one kept page are expected, not
  // two.
  submitPageEvidenceInBackground({ bookId: thunder, title: '打雷', uris });
  await done();
  expect(told()).toEqual([['内页没读成', thunder]]);
  expect([...kept]).toEqual([[thunder, 1]]);

  // If the phone fails to load the kept pages once, they aren't lost.
  const db = await getDb();
  // Renaming a column makes the phone's query for the kept pages fail. The retry then reports
  // false, and the row must still be there once the name is restored.
  await db.exec('ALTER TABLE page_evidence_drafts RENAME title TO unread');
  expect(await retryPageEvidenceInBackground(thunder)).toBe(false);
  await db.exec('ALTER TABLE page_evidence_drafts RENAME unread TO title');

  // The photos are sent again, but the answer is lost. Sent once more, they lead to the same job.
  let losses = 0;
  service.between = async ({ path }, answer) => {
    // The service answers before the error is thrown, so it already has the photos when the phone
    // believes that sending failed. `losses` counts uploads only, and just the first answer is
    // lost.
    const reply = await answer();
    if (path.endsWith('/page-evidence') && losses++ === 0) throw new Error('connection reset');
    return reply;
  };
  expect(await retryPageEvidenceInBackground(thunder)).toBe(true);
  await done();
  expect([...kept]).toEqual([]);
  await passTimeUntil(() => told().length > 1, service);
  expect(told()).toEqual([expect.stringContaining('分析好了'), ['内页没读成', thunder]]);
  // The photos arrived twice but made a single job.
  expect(service.service.db.all('SELECT 1 FROM photo_jobs')).toHaveLength(1);
  // Nothing is kept any more, so there is nothing to send again.
  expect(await retryPageEvidenceInBackground(thunder)).toBe(false);
});

test('photos of a book made offline outlast the dead spot, and reach the book that it became', async () => {
  // Here all requests fail, so the book can't reach the service either and keeps the id that the
  // phone gave it.
  service.between = () => Promise.reject(new Error('offline'));
  const { id } = await addLocalBook({ isbn: null, title: '打雷' });
  // The phone can't open the first photo.
  const uris = ['file:///photo.heic', await photoFile(coverPhoto('thunder'))];
  submitPageEvidenceInBackground({ bookId: id, title: '打雷', uris });
  await done();
  // Two photos were submitted, but only the one that can be opened is kept, hence the count of 1.
  expect([told(), [...kept]]).toEqual([[['内页没读成', id]], [[id, 1]]]);

  service.between = null;
  expect(await retryPageEvidenceInBackground(id)).toBe(true);
  await done();
  await passTimeUntil(() => told().length > 1, service);
  expect(told()[0]).toContain('分析好了');
  expect([...kept]).toEqual([]);
});

test('photos that wait go along when somebody says which book theirs is', async () => {
  const { bookId } = await resolveScannedIsbn('9799900000018');
  service.between = ({ path }, answer) =>
    path.endsWith('/page-evidence') ? Promise.reject(new Error('offline')) : answer();
  const uris = [await photoFile(coverPhoto('thunder'))];
  submitPageEvidenceInBackground({ bookId, title: '?', uris });
  await done();
  // The placeholder behind the barcode gives way to a known book, and its kept page has to move to
  // that book's id.
  await retirePlaceholderInto(bookId, thunder);
  await syncFresh();
  expect([...kept]).toEqual([[thunder, 1]]);

  service.between = null;
  expect(await retryPageEvidenceInBackground(thunder)).toBe(true);
  await done();
  expect([...kept]).toEqual([]);
});

test('a notice keeps its resend when its book gets another id, even if the app ends in between', async () => {
  service.between = () => Promise.reject(new Error('offline'));
  const { id } = await addLocalBook({ isbn: null, title: '打雷' });
  const uris = [await photoFile(coverPhoto('thunder'))];
  submitPageEvidenceInBackground({ bookId: id, title: '打雷', uris });
  await done();
  service.between = null;
  await syncFresh();
  const [[known]] = [[...kept.keys()]];
  // The sync has replaced the id from the phone, and the kept pages are already listed under the
  // new one.
  expect(known).not.toBe(id);
  const hasEnded = () => told().every((entry) => entry[1] === known);
  await passTimeUntil(hasEnded, service);

  // Posts a notice that still uses the former id, like one that the app had no time to update
  // before it ended. `resumeFormerIds` must then correct both its route and its resend.
  notify('x', { route: `/book/${id}`, retry: { kind: 'page-evidence', bookId: id } });
  await passTimeUntil(() => told().length === 2, service);
  await resumeFormerIds();
  await passTimeUntil(hasEnded, service);
  expect(getCapsuleState().inbox.map(({ route }) => route)).toContain(`/book/${known}`);
  expect(bookIdNow(id)).toBe(known);
});

test('photos that the service refuses for good are not kept', async () => {
  service.between = async ({ path }, answer) =>
    path.endsWith('/page-evidence') ? answerOf(413, { code: 'image_too_large' }) : answer();
  const uris = [await photoFile(coverPhoto('thunder'))];
  submitPageEvidenceInBackground({ bookId: thunder, title: '打雷', uris });
  await done();
  // The title stands alone, without a book id: after a final refusal no resend is offered, and no
  // draft is stored.
  expect([told(), await getPageEvidenceDraft(thunder)]).toEqual([['内页没读成'], null]);
});

test('an unidentified book gets its name, a box its list, and a blurred photo a reason', async () => {
  // An entry that the catalogue isn't sure of, so its scan leaves a book that still needs a name.
  const doubtful = unlistedEntries.find(({ sure }) => !sure)!;
  const { bookId } = await resolveScannedIsbn(isbnOf(doubtful));
  const uris = [await photoFile(coverPhoto('thunder'))];
  submitPageEvidenceInBackground({ bookId, title: '?', uris, identify: true });
  const volume = ENTRIES.find(({ set }) => set)!;
  const box = idOf(volume.key);
  submitPageEvidenceInBackground({ bookId: box, title: volume.title, uris, box: true });
  const blurred = [await photoFile(plainPhoto())];
  submitPageEvidenceInBackground({ bookId: thunder, title: '打雷', uris: blurred, catalog: true });
  // All three submissions run side by side, and this waits for the last of them.
  await done();

  const [naming] = await listScanDrafts();
  expect(naming).toMatchObject({ kind: 'name', source: 'pages', bookId, photoUri: uris[0] });
  expect(naming).toMatchObject({ title: doubtful.title, pubInfo: { pages: doubtful.pages } });
  let boxes: readonly BoxRegroup[] = [];
  subscribeBoxRegroups((all) => (boxes = all));
  // Gives the subscription a turn of the event loop to deliver the list.
  await new Promise(setImmediate);
  expect(boxes).toMatchObject([{ bookId: box }]);
  // Sorted because the order in which the jobs end doesn't matter. The naming job adds no notice
  // here; its result is the draft checked above.
  expect(told().sort()).toEqual(['分册清单没用上', '盒子背面读好了']);
});

test('a list of volumes is proposed for a book that turns out to be a set', async () => {
  const setKey = ENTRIES.find(({ set }) => set)!.set![0];
  const { bookId } = await resolveScannedIsbn('9799900000018');
  service.service.db.run(`UPDATE books SET title = '一盒书' WHERE id = ?`, bookId);
  const uris = [await photoFile(coverPhoto(setKey))];
  let proposed: unknown;
  // Follows the proposal as it changes; it becomes undefined when there is none.
  subscribeCatalogProposal(bookId, (proposal) => (proposed = proposal?.proposal));
  submitPageEvidenceInBackground({ bookId, title: '一盒书', uris, catalog: true });
  await done();
  expect(told()).toEqual(['认出了这套书的分册']);
  expect(proposed).toMatchObject({ action: 'split', volumes: expect.any(Array) });

  // After this the phone has forgotten the list, as after a restart of the app.
  dismissCatalogProposal(bookId);
  expect(proposed).toBeUndefined();
  // The proposal has to come back although the phone no longer holds it.
  await recallCatalogProposal(bookId, '一盒书');
  expect(proposed).toMatchObject({ action: 'split', volumes: expect.any(Array) });
});

test('photos and news of one family never reach the next', async () => {
  const uris = [await photoFile(coverPhoto('thunder'))];
  submitPageEvidenceInBackground({ bookId: thunder, title: '打雷', uris });
  // Another family signs in right after the submission, while the photos are still on their way.
  await signIn(service, '13800000002');
  expect(reading).toEqual([]);
  // Lets two minutes go by, so that a late upload or notice would have time to show up.
  await passTimeUntil(() => Date.now() > new Date(2026, 2, 2, 10, 2).getTime(), service);
  expect(service.heard.filter((line) => line.includes('page-evidence'))).toEqual([]);
  expect([told(), [...kept]]).toEqual([[], []]);
});

test('new photos are sent although the service still reads those from before a restart', async () => {
  const uris = [await photoFile(coverPhoto('thunder'))];
  submitPageEvidenceInBackground({ bookId: thunder, title: '打雷', uris });
  // The slash after the name matches requests below the upload's path, not the upload itself, so
  // the service has the photos by now.
  await passTimeUntil(() => service.heard.some((line) => line.includes('page-evidence/')), service);
  await signIn(service);
  // Takes up the earlier job first. The newer photos must not be merged into it, which is why two
  // jobs are expected.
  await resumePageEvidence(thunder, '打雷');
  const newer = [await photoFile(coverPhoto('moss'))];
  submitPageEvidenceInBackground({ bookId: thunder, title: '打雷', uris: newer });
  await done();
  expect(service.service.db.all('SELECT 1 FROM photo_jobs')).toHaveLength(2);
});

test('a job that the service still reads is taken up by its book, silently for others', async () => {
  const uris = [await photoFile(coverPhoto('thunder'))];
  submitPageEvidenceInBackground({ bookId: thunder, title: '打雷', uris });
  await passTimeUntil(() => service.heard.some((line) => line.includes('page-evidence/')), service);
  await signIn(service);
  expect(reading).toEqual([]);
  // Hands the job to another user, so this phone follows it without a notice at the end.
  service.service.db.run(`UPDATE photo_jobs SET user_id = 'mum'`);
  // False means that the job is still being read; once it is done, the same call gives true.
  expect(await resumePageEvidence(thunder, '打雷')).toBe(false);
  expect(reading).toEqual([thunder]);
  await done();
  expect(await resumePageEvidence(thunder, '打雷')).toBe(true);
  expect(told()).toEqual([]);
});
