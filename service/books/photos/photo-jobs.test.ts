/*
 * Drives the service through its client as two people of different families and checks what
 * becomes of photos they send: cover jobs, page evidence and the photos kept as covers. Every test
 * gets a new service from `beforeEach`, and waiting is done by moving that service's clock by
 * hand, so jobs end without real delay. A request usually follows each move of the clock, and
 * after it come checks of the answer or of the tables.
 */
import { createHash } from 'node:crypto';

import { askewPhoto, coverPhoto, plainPhoto } from '../../../tests/support/photos';
import { idOf } from '../../catalogue/books';
import { type Person, testService } from '../../test-client';

let service: Awaited<ReturnType<typeof testService>>;
let mum: Person;
let stranger: Person;
beforeEach(async () => {
  service = await testService();
  mum = await service.signIn('13800000001');
  stranger = await service.signIn('13800000002');
});
afterEach(() => service.close());

/**
 * One day more than the 30 days of `WAITS_MS`, so that a `waiting-photo` ending is due once the
 * clock has moved this far.
 */
const MONTH = 31 * 86_400;
/**
 * The clock counts milliseconds and the tests count seconds: `later(9)` adds 9000. `void` drops
 * the sum, so nothing is returned.
 */
const later = (seconds: number) => void (service.clock.now += seconds * 1000);
const keptPhotos = () => service.service.db.all('SELECT path FROM photos');
/** The cover that this family sees, and nobody else. */
const coverAtHome = (bookId: string) =>
  service.service.db.get<{ url: string | null }>(
    `SELECT data ->> 'cover_url' AS url FROM rows WHERE tab = 'family_books' AND book_id = ?`,
    bookId,
  )?.url;

test('a photo that comes twice is one job, and nobody else sees it', async () => {
  const image = await coverPhoto('thunder');
  const { body: job } = await mum.post('/books/identify-cover', { image_base64: image });
  // The hash is taken over the base64 text as it was sent, not over the decoded picture.
  const image_sha = createHash('sha256').update(image).digest('hex');
  const again = await mum.post('/books/identify-cover', { image_base64: '', image_sha });
  expect(again.body).toEqual(job);
  // `find` looks for the family together with the hash, so knowing the hash of somebody else's
  // photo leads to no job.
  expect((await stranger.post('/books/identify-cover', { image_sha })).status).toBe(404);
  expect((await stranger.get(`/books/cover-jobs/${job.job_id}`)).status).toBe(404);

  later(9);
  const { body } = await mum.get(`/books/cover-jobs/${job.job_id}`);
  expect(body).toMatchObject({ status: 'done', result: { book_id: idOf('thunder') } });
  // Without a catalogue cover, the book has room for the photo that is offered next.
  service.service.db.run('UPDATE books SET cover_url = NULL WHERE id = ?', idOf('thunder'));
  const asCover = await mum.post(`/books/${idOf('thunder')}/cover-job-photo`, job);
  expect(asCover.body.saved).toBe(true);
  expect(keptPhotos()).toHaveLength(1);
  later(MONTH);
  await mum.get('/me');
  // The `waiting-photo` ending spares a photo only if a book or a `family_books` row of its family
  // has that path as its cover. Otherwise the file and the job's note of it go.
  expect(keptPhotos()).toEqual([]);
});

test('a cover that was compared is read by its hash, for the same family alone', async () => {
  const image_base64 = await plainPhoto();
  const image_sha = createHash('sha256').update(image_base64).digest('hex');
  const read = (who: Person) => who.post('/books/identify-cover', { image_sha });
  // Comparing a cover makes its photo known to the family, so the hash alone is enough for the
  // reading that follows.
  await mum.post('/books/cover-match', { image_base64 });
  expect((await read(stranger)).status).toBe(404);
  const { body: job } = await read(mum);
  later(9);
  // Asking by hash alone gives back the failed job itself and doesn't start another.
  expect((await read(mum)).body).toMatchObject({ job_id: job.job_id, status: 'failed' });
  // Whoever tries the same photo once more wants it looked at again.
  await mum.post('/books/cover-match', { image_base64 });
  // A failed job is no obstacle to a new one: `start` deletes it and puts a running job in its
  // place.
  expect((await read(mum)).body).toMatchObject({ status: 'running' });
});

test('a cover that several books may have, or one with another barcode, is a question', async () => {
  // Returns the chosen book first and the candidates after it. So `[cloud, cloud, english]` means
  // that `cloud` was chosen and that both books are offered, while `[thunder]` means that there is
  // nothing to ask.
  const read = async (key: string, for_book_id?: string) => {
    const asked = { image_base64: await coverPhoto(key), for_book_id };
    const { body: job } = await mum.post('/books/identify-cover', asked);
    later(9);
    const { result } = (await mum.get(`/books/cover-jobs/${job.job_id}`)).body;
    return [result.book_id, ...result.library_candidates.map((one: any) => one.book_id)];
  };
  const [cloud, english, thunder] = ['adun-cloud', 'adun-cloud-en', 'thunder'].map(idOf);
  expect(await read('adun-cloud')).toEqual([cloud, cloud, english]);
  expect(await read('thunder')).toEqual([thunder]);
  const { body: scan } = await mum.post('/books/scan', { isbn: '9799900000018' });
  // The book whose barcode was scanned stays the result, and the one that the cover shows becomes
  // the only candidate.
  expect(await read('thunder', scan.book_id)).toEqual([scan.book_id, thunder]);
});

test('pages bring a new evaluation, which answers the sender’s own report', async () => {
  const book = `/books/${idOf('thunder')}`;
  await mum.post(`${book}/report`, { reason: 'score' });
  const images_base64 = [await coverPhoto('thunder')];
  const { body: job } = await mum.post(`${book}/page-evidence`, { images_base64 });
  later(16);
  const { body } = await mum.get(`/books/page-evidence/${job.job_id}`);
  expect(body).toMatchObject({ status: 'done', my_reports: true, mine: true });
  // The job is done after 16 seconds, but the preview is read only after 26 more, when the new
  // evaluation is there.
  later(26);
  const { body: preview } = await mum.get(`${book}/preview`);
  expect(preview.book.insight.evidence_level).toBe('pages');
  expect((await mum.get('/me/reports')).body.reports[0].reevaluated_at).toBeTruthy();
  expect((await stranger.get(`/books/page-evidence/${job.job_id}`)).status).toBe(404);
});

test('a book that nobody knows gets its name and its cover from photos', async () => {
  const { body: scan } = await mum.post('/books/scan', { isbn: '9799900000018' });
  const book = `/books/${scan.book_id}`;
  expect((await mum.get(`${book}/page-evidence`)).body.eligible).toBe(true);
  const { image, quad } = await askewPhoto('thunder');
  // `quads` goes by the position of the photos: the askew photo has its corners at 0, and the
  // plain one has null at 1.
  const photos = { images_base64: [image, await plainPhoto()], quads: [quad, null] };
  const { body: job } = await mum.post(`${book}/page-evidence`, photos);
  later(16);
  const { body: read } = await mum.get(`/books/page-evidence/${job.job_id}`);
  expect(read.naming.title).toBe('打雷的时候我们说悄悄话');
  const path = coverAtHome(scan.book_id);
  expect(path).toMatch(/-ph\.jpg$/);
  // The photo is a cover for this family's row alone; the book itself, which others may see, still
  // has none.
  expect((await mum.get(`${book}/preview`)).body.book.cover_url).toBeNull();
  later(MONTH);
  await mum.get('/me');
  // The same month that removes an unused photo leaves this one, because the family's row names it
  // as its cover.
  expect(keptPhotos()).toEqual([{ path }]);
});

/** A book that only this family has, under the title that it typed. */
async function ownBook(title: string): Promise<string> {
  const rows = { family_books: [{ id: 'row', client_rev: 0, book_id: 'own' }] };
  // The phone's own id `own` is exchanged for the service's id, which `id_map` tells. With no
  // ISBN, only the typed title says which book it is.
  const { id_map } = await mum.sync(rows, { pending_books: [{ id: 'own', isbn: null, title }] });
  return `/books/${id_map.books.own}`;
}

test('pages that look like another book’s cover say nothing of a real one, and the family hears why', async () => {
  // The title shares nothing with that of the photographed book. `entryOf` accepts a cover's key
  // for a named book only if `titlesFit`, unless somebody will be asked.
  const book = await ownBook('A Bear Called Tuesday');
  const images_base64 = [await coverPhoto('thunder')];
  const { body: job } = await mum.post(`${book}/page-evidence`, { images_base64 });
  later(16);
  const { body } = await mum.get(`/books/page-evidence/${job.job_id}`);
  expect(body).toMatchObject({ status: 'failed', error: expect.stringContaining('读不了') });
  later(26);
  expect((await mum.get(`${book}/preview`)).body.book.insight).toBeNull();
});

test('a photographed list completes a set, and is asked about until its volumes are there', async () => {
  const set = await ownBook('Our box');
  const confirm = (titles: string[]) =>
    mum.post(`${set}/volumes/confirm`, { volumes: titles.map((title) => ({ title })) });
  await confirm(['Hello, Drizzle', 'Hello, Snowflake']);
  const asked = { images_base64: [await coverPhoto('weather')], purpose: 'catalog' };
  const { body: job } = await mum.post(`${set}/page-evidence`, asked);
  later(16);
  // Reads the same finished job anew each time, so the proposal has to follow the volumes that the
  // set has by then.
  const proposed = async () =>
    (await mum.get(`/books/page-evidence/${job.job_id}`)).body.set_proposal;
  const lacking = ['Hello, Breeze', 'Hello, Sunshine'];
  const volumes = lacking.map((title) => expect.objectContaining({ title }));
  // The two volumes confirmed before are left out. `toMatchObject` also compares the length of a
  // list, so exactly two are proposed.
  expect(await proposed()).toMatchObject({ action: 'add', volumes });
  await confirm(lacking);
  expect(await proposed()).toBeNull();
});

test('the photo by which a book was known stays with it, and goes to the shelf with it', async () => {
  const { body: job } = await mum.post('/books/identify-cover', {
    image_base64: await coverPhoto('thunder'),
    propose_only: true,
  });
  const adopt = async (title: string, job_id: string) =>
    (await mum.post('/books/adopt', { title, source: 'cover_ai', job_id })).body.book;
  // The second book names a job that doesn't exist; it is adopted all the same, only without a
  // cover.
  const books = [await adopt('Bear', job.job_id), await adopt('Moon', 'a photo never sent')];
  const photo = expect.stringMatching(/-ph\.jpg$/);
  expect(books.map(({ cover_url }) => cover_url)).toEqual([photo, null]);
  const shelved = books.map(({ id }) => ({ id: `row-${id}`, client_rev: 0, book_id: id }));
  const { changes } = await mum.sync({ family_books: shelved });
  // The phone sends its rows without covers. Only the row that the service has filled in comes
  // back as a change, hence one entry for two books.
  expect(changes.family_books).toMatchObject([{ cover_url: books[0].cover_url }]);
  expect(books.map(({ id }) => coverAtHome(id))).toEqual([changes.family_books[0].cover_url, null]);
});
