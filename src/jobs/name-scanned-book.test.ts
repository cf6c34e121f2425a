/*
 * Checks what happens when a user gives a name to a scanned barcode that had none. Photos are
 * remembered under a key for a limited time. Naming then updates the book already on the phone,
 * ends the open questions about its barcode and turns the photo into the cover. The second test
 * runs against a test service with a real image file, while the last one checks only how the
 * search address is built.
 */
import { join } from 'node:path';

import sharp from 'sharp';

import { kvGet } from '@/store/kv';
import { addLocalBook } from '@/store/scanned-books';
import { waitForSyncIdle } from '@/sync';

import { setClock } from '../../tests/support/clock';
import { rowsOf } from '../../tests/support/rows';
import { serviceForTest } from '../../tests/support/service';
import { signIn } from '../../tests/support/sign-in';
import { databaseFolder } from '../../tests/support/sqlite';
import { isWatchingIdentify, watchIdentify } from './identify-watch';
import { nameScannedBook, nameSearchRoute } from './name-scanned-book';
import { namingPhoto, rememberNamingPhoto } from './naming-photos';
import { addScanDraft, listScanDrafts } from './scan-drafts';

const scanIsbn = '9799900000018';

test('the photo of a nameless book is kept for a day', async () => {
  setClock('2026-03-02 10:00');
  rememberNamingPhoto('', { uri: 'file:///a.jpg' });
  rememberNamingPhoto('nothing', { uri: null });
  for (let at = 0; at < 25; at++) rememberNamingPhoto(`${at}`, { jobId: `${at}` });
  expect(await namingPhoto('nothing')).toBeNull();
  // The first of the 25 photos can still be read at this moment, although the stored entry below
  // holds 20.
  expect(await namingPhoto('0')).toEqual({ jobId: '0', uri: null });
  // Nothing above waits for a write, so the event loop gets a turn before the stored entry is
  // read.
  await new Promise(setImmediate);
  const stored = JSON.parse((await kvGet('naming_photos'))!);
  expect(Object.keys(stored)).toHaveLength(20);
  expect(stored).toMatchObject({ 24: { jobId: '24', at: Date.now() } });

  // Exactly 24 hours later the photo has already expired.
  setClock('2026-03-03 10:00');
  expect(await namingPhoto('24')).toBeNull();
});

test('a named barcode keeps its book, its photo becomes the cover, and questions end', async () => {
  const service = await serviceForTest();
  await signIn(service);
  const { id } = await addLocalBook({ isbn: scanIsbn, title: '待识别', meta_source: 'pending' });
  await watchIdentify(id, { isbn: scanIsbn });
  const asked = { author: null, publisher: null, coverUrl: null, photoUri: null, isbn: scanIsbn };
  await addScanDraft({ kind: 'name', bookId: id, title: 'No', ...asked });
  // This draft has another book id and shares the barcode, yet it must be gone after the naming,
  // too.
  await addScanDraft({ kind: 'lookup', bookId: 'job', title: 'No', ...asked });
  const path = join(databaseFolder(), 'cover.jpg');
  const size = { width: 600, height: 800, channels: 3, background: '#e0a458' } as const;
  await sharp({ create: size }).toFile(path);

  const photo = { jobId: 'gone', uri: `file://${path}` };
  const naming = { scanIsbn, title: '外公的梯子', author: '沈知鸟', photo };
  // The book keeps the id it got when it was scanned; only its title changes in the result.
  expect(await nameScannedBook(naming)).toEqual({ localId: id, title: '外公的梯子' });
  expect([await listScanDrafts(), await isWatchingIdentify(id)]).toEqual([[], false]);

  const covered = `cover_url LIKE '/covers/%'`;
  // The cover may arrive after `nameScannedBook` has returned, so the rows are read again every 20
  // ms until one has it.
  while ((await rowsOf('family_books', covered)).length === 0) {
    await new Promise((resolve) => setTimeout(resolve, 20));
  }
  // A sync that is still running needs the service, so it has to end before the service closes.
  await waitForSyncIdle();
  await service.close();
});

test('the search opens with what is known', () => {
  expect(nameSearchRoute({ scanIsbn })).toBe(`/book-search?from=scan&scanIsbn=${scanIsbn}`);
  // The values are encoded: a bare & in `a&b` would end `q` after the a.
  expect(nameSearchRoute({ scanIsbn: '1 2', q: 'a&b' })).toBe(
    '/book-search?from=scan&scanIsbn=1%202&q=a%26b',
  );
});
