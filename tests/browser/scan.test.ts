/*
 * Puts barcodes and covers before a steered camera and checks what the scanner says, what the
 * service's database holds afterwards and what survives a closed page or a lost connection. Each
 * test starts its own app and phone, and steers the camera before the first page is loaded. Within
 * a test the order matters, since the running count of scanned books and the shelf carry over from
 * step to step. Some steps replace the browser's camera function or leave a request without an
 * answer, and such a change lasts until the page is loaded again or the route is removed.
 */
import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import { test } from 'node:test';

import { strings } from '@/strings';

import { ENTRIES, isbnOf } from '../../service/catalogue/books';
import { button, getIn, goBack, scanToRead, tab } from './enter';
import { eventually } from './eventually';
import { openPhone } from './open';
import { startApp } from './start-app';
import { steerCamera } from './steered-camera';

const t = strings('en');
const UNKNOWN = '9799900000012';

/**
 * The key has to exist in the catalogue: with a misspelt one, `isbn` fails as soon as it reads the
 * missing entry.
 */
const entry = (key: string) => ENTRIES.find((one) => one.key === key)!;
const isbn = (key: string) => isbnOf(entry(key));
const coverOf = (key: string) =>
  `data:image/webp;base64,${readFileSync(`service/catalogue/covers/${key}.webp`, 'base64')}`;

test('books are stocked and logged with the camera, also without a connection', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  const camera = await steerCamera(page);
  // As in Safari, each new page begins without an answer to whether it may use the camera.
  await page.addInitScript(() => {
    const asks = { state: 'prompt', addEventListener() {} } as unknown as PermissionStatus;
    navigator.permissions.query = async () => asks;
  });
  // Takes the last match, because the same words may stand on the page more than once.
  const says = (text: string) => page.getByText(text).last().waitFor();
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');

    await scanToRead(page).tap();
    await button(page, t.scan.grantCamera).tap();
    await button(page, t.lookup.photoEntry).tap();
    await camera.showCover(coverOf('well-library'));
    await button(page, t.scan.shutter).tap();
    await page.getByRole('button', { name: new RegExp(`^${t.lookup.matchPick}`) }).tap();
    await page.waitForURL('**/book/**');
    // Waits, since a page that isn't loaded yet doesn't ask if the book belongs on the shelf.
    await says(t.bookHome.offShelfTitle);
    // Nothing may lie before the camera while the pages change, or the next scanner would see the
    // old cover.
    await camera.show(null);
    await goBack(page);
    await button(page, t.shelfAsk.notNow).tap();

    await button(page, t.capsule.actionInventory).tap();
    await button(page, t.shelfSpots.skipScan).tap();
    // The number at the end counts scans, not new books: a book that is on the shelf already still
    // raises it from 2 to 3, and the scan after the lost camera goes on with 4.
    await camera.show(isbn('baleine'));
    await says(`${entry('baleine').title} · ${t.scan.shelved} · 1 scanned`);
    await camera.show(isbn('folded-sea'));
    await says(`${entry('folded-sea').title} · ${t.scan.shelvedWish} · 2 scanned`);
    await camera.show(isbn('moss'));
    await says(`${entry('moss').title} · ${t.scan.already} · 3 scanned`);
    await camera.lose();
    await camera.show(UNKNOWN);
    await says(`${t.badgePending} · ${t.scan.shelved} · 4 scanned`);

    // Without a connection the phone must know by itself that this book was shelved three scans
    // ago, and it counts on to 5.
    await context.setOffline(true);
    await camera.show(isbn('baleine'));
    await says(`${entry('baleine').title} · ${t.scan.already} · 5 scanned`);
    await button(page, t.lookup.segCheckin).tap();
    await camera.show(isbn('thunder'));
    await button(page, t.scan.submitCheckin).tap();
    await says(t.scan.logged(entry('thunder').title));
    await context.setOffline(false);
    await goBack(page);
    await tab(page, 'shelf').waitFor();
    // The title may be there twice, since it also stands in the cover's place until that is loaded.
    await page.getByText(entry('baleine').title, { exact: true }).first().waitFor();

    // A picked photo isn't lost if its page is closed before the service has answered.
    await page.route('**/cover-match', () => undefined);
    await camera.show(null);
    await scanToRead(page).tap();
    await button(page, t.lookup.photoEntry).tap();
    const picking = page.waitForEvent('filechooser');
    await button(page, t.scan.fromLibrary).tap();
    await (await picking).setFiles('service/catalogue/covers/moss.webp');
    await says(t.scan.statusMatching);
    await goBack(page);
    await goBack(page);
    await tab(page, 'shelf').waitFor();
    await page.unroute('**/cover-match');
    // Set up before the reload, since the app may send the kept photo while the page is still
    // loading.
    const sent = page.waitForRequest('**/cover-match');
    await page.reload();
    await sent;

    // A camera that is given only after its page has closed is turned off again.
    const late = await page.evaluateHandle(() => {
      const { mediaDevices } = navigator;
      const { getUserMedia } = mediaDevices;
      const camera = { give: null as (() => void) | null, stream: null as MediaStream | null };
      mediaDevices.getUserMedia = async (wanted) => {
        await new Promise<void>((resolve) => (camera.give = resolve));
        return (camera.stream = await getUserMedia(wanted));
      };
      return camera;
    });
    await scanToRead(page).tap();
    await button(page, t.common.cancel).waitFor();
    await goBack(page);
    await tab(page, 'shelf').waitFor();
    await late.evaluate((camera) => camera.give!());
    // A stream is no longer active once all its tracks have ended, so this waits until the app has
    // stopped the camera it was given too late.
    await page.waitForFunction((camera) => camera.stream?.active === false, late);

    // Whoever refuses the camera later is asked again, instead of hearing for ever that it is broken.
    await page.evaluate(() => (navigator.mediaDevices.getUserMedia = () => Promise.reject()));
    // The first visit reports the failure. The second must show the button that asks for the
    // camera, though the function still refuses. Loading the app again below brings back the
    // function that was replaced.
    await scanToRead(page).tap();
    await says(t.scan.cameraFailed);
    await goBack(page);
    await scanToRead(page).tap();
    await button(page, t.scan.grantCamera).waitFor();
    await page.goto(app.url);

    // Puts the unknown book back to a state without analysis and drops the waiting work, so that
    // the scanner offers to read it anyway.
    app.service.db.run('DELETE FROM later');
    app.service.db.run(`UPDATE books SET ai_status = 'none' WHERE isbn = ?`, UNKNOWN);
    await scanToRead(page).tap();
    await button(page, t.scan.grantCamera).tap();
    await camera.show(UNKNOWN);
    await page.getByRole('button', { name: new RegExp(`^${t.lookup.readAnyway}`) }).tap();
    await page.waitForURL('**/coread/**');
    // The page with the camera closes below this one, which has to stay open.
    await page.waitForTimeout(1500);
    await button(page, t.coread.start).tap();
  } finally {
    await context.close();
    await app.close();
  }
});

test('a borrowed batch is at home with its lender, though its tab was closed before all had their turn', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  const camera = await steerCamera(page);
  const lender = '小满家';
  // In ascending order, as the query at the end sorts what it finds.
  const batch = [UNKNOWN, '9799900000029', '9799900000036'];
  // While a child's wish is open, the capsule asks about it and doesn't show the running look-ups.
  app.service.db.run(`DELETE FROM rows WHERE tab = 'wishlist'`);
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await button(page, t.capsule.actionInventory).tap();
    await button(page, t.shelfSpots.borrowed).tap();
    await page.getByText(lender, { exact: true }).last().tap();
    await button(page, t.common.ok).tap();
    await camera.show(UNKNOWN);
    await page.getByText(t.scan.scannedCount(1)).last().waitFor();
    // The second barcode gets no answer, and the third one waits for that.
    await page.route('**/books/scan', () => undefined);
    // Shows the second and third barcode in turn. The number of open look-ups goes to 1 and then
    // to 2, as neither gets an answer.
    for (const waiting of [1, 2]) {
      await camera.show(batch[waiting]!);
      await page.getByText(t.scan.stillQuerying(waiting)).last().waitFor();
    }
    await goBack(page);
    await button(page, t.capsule.identifyTask(3)).waitFor();
    await page.close();

    // The new page shares the storage of the closed one, but not its route, so the look-ups that
    // were left open can now reach the service.
    const next = await context.newPage();
    await next.goto(app.url);
    await eventually(async () => {
      // Joins each book's row with the place it refers to, and keeps those at the lender's. A book
      // that was stocked without its place would be absent here.
      const borrowed = app.service.db.all<{ isbn: string }>(
        `SELECT b.isbn FROM rows r JOIN books b ON b.id = r.book_id
         JOIN rows l ON l.id = r.data ->> 'location_id' AND l.data ->> 'name' = ?
         WHERE r.tab = 'family_books' AND r.deleted = 0 AND b.isbn LIKE '97999000%' ORDER BY 1`,
        lender,
      );
      assert.deepEqual(
        borrowed.map((book) => book.isbn),
        batch,
      );
    });
  } finally {
    await context.close();
    await app.close();
  }
});

test('a scanner that was put down lets the phone lock, and a touch brings its picture back', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  const camera = await steerCamera(page);
  const picture = page.locator('video');
  try {
    // The clock has to be in place before the app loads, so that the app's own timers follow it
    // and five minutes pass at once.
    await page.clock.install();
    await page.goto(app.url);
    await getIn(page, 'parent');
    await button(page, t.capsule.actionInventory).tap();
    await button(page, t.shelfSpots.skipScan).tap();
    await camera.show(isbn('baleine'));
    await page.getByText(t.scan.scannedCount(1)).last().waitFor();
    // Measured while the scanner still runs. The touch below goes to this same point after the
    // picture has gone.
    const cross = (await button(page, t.common.cancel).boundingBox())!;

    await page.clock.fastForward('05:00');
    await button(page, t.setIsbn.keepScanning).waitFor();
    assert.equal(await picture.count(), 0);
    // The browser may ask once more whether the app may use the camera, which then takes its time.
    await page.evaluate(() => {
      const { mediaDevices } = navigator;
      const { getUserMedia } = mediaDevices;
      // The answer comes after three seconds, and its stream has no picture for another three. The
      // scanner has to bear with both, instead of taking the empty stream for a broken camera.
      mediaDevices.getUserMedia = async (wanted) => {
        await new Promise((resolve) => setTimeout(resolve, 3000));
        const stream = await getUserMedia(wanted);
        const [track] = stream.getVideoTracks();
        stream.removeTrack(track!);
        setTimeout(() => stream.addTrack(track!), 3000);
        return stream;
      };
    });
    // The touch doesn't reach the button that closes the scanner.
    await page.touchscreen.tap(cross.x + 10, cross.y + 10);
    // The time stays 0 until the video really plays, so the mere presence of the element isn't
    // enough.
    await page.waitForFunction(() => document.querySelector('video')?.currentTime);
    // Time enough to read the barcode that still lies there. It must not count again.
    await page.waitForTimeout(1500);
    await camera.show(isbn('folded-sea'));
    await page.getByText(entry('folded-sea').title).last().waitFor();
    // Two and not three: the first book, which lay there when the camera came back, was not
    // counted again.
    await page.getByText(t.scan.scannedCount(2)).last().waitFor();

    await page.clock.fastForward('05:00');
    await button(page, t.setIsbn.keepScanning).waitFor();
    await page.keyboard.press('Enter');
    await picture.waitFor();
  } finally {
    await context.close();
    await app.close();
  }
});

test('on a small phone, the offer of a whole set cuts off no button', async () => {
  const height = 667;
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone({ width: 375, height });
  const camera = await steerCamera(page);
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await button(page, t.capsule.actionInventory).tap();
    await button(page, t.shelfSpots.skipScan).tap();
    for (const key of ['receipts', 'soup-sea']) {
      await camera.show(isbn(key));
      await page.getByText(entry(key).title).last().waitFor();
    }
    await page.getByText(t.shelfAsk.inOneSet).waitFor();
    // The layout may still be moving, so the check is repeated. The button's lower edge must lie
    // above 667: one that begins at 620 and is 48 high would end at 668 and fail.
    await eventually(async () => {
      const lowest = await button(page, t.scan.coverEntryFallback).boundingBox();
      assert(lowest && lowest.y + lowest.height < height);
    });
  } finally {
    await context.close();
    await app.close();
  }
});
