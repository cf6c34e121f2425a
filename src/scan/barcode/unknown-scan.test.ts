/*
 * Checks which book a title or a cover belongs to when a scanned book has no name yet. The user
 * may mean that book or another one in hand, so the visit asks, and most tests run once for each
 * answer. A right answer shows in two places: the service's shelf, where a title either joins the
 * scanned ISBN or makes a second book, and the visit's count of scanned books.
 */
import { waitFor } from '@testing-library/react-native';

import { addLocalBook, findBookByIsbn } from '@/store/scanned-books';
import { currentStrings } from '@/strings';
import { syncFresh } from '@/sync';

import { updateBook } from '../../../service/books/catalogue';
import { coverPhoto } from '../../../tests/support/photos';
import { scanningFamily, takeModelAway } from '../../../tests/support/scan-visit';
import { namelessIsbn, submitTitle } from '../correct/typed-title';
import { type Visit } from '../visit/visit';
import { handleBarcode } from './handle-barcode';
import { askWhichBook, typeTitle } from './unknown-scan';

jest.mock('expo-router', () => jest.requireActual('../../../tests/support/router'));

const isbn = '9799900000018';
const title = '小熊的一天';
const family = scanningFamily();

/** Answers the question which book is meant. As on the page, its sheet closes first. */
function answer(visit: Visit, which: 'scanned' | 'other') {
  const { options } = visit.get().sheets.options!;
  visit.put({ sheets: { ...visit.get().sheets, options: null } });
  // The options come in a fixed order: the scanned book first, the other one second.
  options![which === 'scanned' ? 0 : 1]!.onPress!();
}

/**
 * The order matters to the expected lists: a book without an ISBN comes before one that has it.
 */
const shelf = () =>
  family.service.service.db.all(
    `SELECT b.isbn, b.title FROM rows r JOIN books b ON b.id = r.book_id
     WHERE r.tab = 'family_books' AND r.deleted = 0 ORDER BY b.isbn`,
  );

// Each case lists the rows expected on the shelf, and their number is also the expected count. For
// "scanned" the title joins the ISBN in one row, so scanned is 1; for "other" there are two rows
// and scanned is 2.
test.each([
  ['scanned', [{ isbn, title }]],
  ['other', [{ title }, { isbn }]],
] as const)('a typed title goes to the book that is meant: %s', async (which, books) => {
  await takeModelAway(family.service);
  const { visit } = await family.open({ mode: 'inventory' });
  await handleBarcode(visit, isbn);
  // handleBarcode doesn't wait for the filing, so the question can come up while the scan is still
  // under way. The chain is awaited only after the title is submitted.
  askWhichBook(visit);
  answer(visit, which);
  await submitTitle(visit, title);
  await visit.chain;
  await syncFresh();
  expect(shelf()).toMatchObject(books);
  expect(visit.get().scanned).toBe(books.length);

  // Once the scanned book has its name, the question isn't asked again.
  if (which === 'scanned') {
    askWhichBook(visit);
    expect(visit.get().sheets).toMatchObject({ options: null, naming: { placeholderId: null } });
  }
});

// The service's name differs from the typed title, which shows whose title wins. If the scanned
// book was meant, it keeps the service's longer name; if another was meant, the typed title makes
// a book of its own.
test.each([
  ['scanned', [{ isbn, title: `${title}（精装）` }]],
  ['other', [{ title }, { isbn }]],
] as const)(
  'a title that is typed while the last book gets its name goes to the one that is meant: %s',
  async (which, books) => {
    await takeModelAway(family.service);
    const { visit } = await family.open({ mode: 'inventory' });
    typeTitle(visit);
    // An ISBN typed into the title field is taken as a scan, and the title sheet stays open for
    // the book's name.
    await submitTitle(visit, isbn);
    await visit.chain;
    const { id } = (await findBookByIsbn(isbn))!;
    updateBook(family.service.service.db, id, { title: `${title}（精装）` });
    await syncFresh();
    // Waits until the open sheet no longer stands for a nameless book. Only then does the next
    // title raise the question which book is meant.
    await waitFor(() => expect(namelessIsbn(visit.get(), visit.get().sheets.naming!)).toBeNull());
    await submitTitle(visit, title);
    answer(visit, which);
    // The pressed option returns nothing to wait for, so the test waits for the visit's work under
    // way.
    await Promise.all(visit.underWay);
    await syncFresh();
    expect(shelf()).toMatchObject(books);
    expect(visit.get().scanned).toBe(books.length);
  },
);

// The first cover is shot for the scanned book and carries its placeholder. The second belongs to
// a new book and has none, hence true and then false at the end.
test('a cover names the scanned book, also one that is still being filed, and then the next', async () => {
  const { visit, shoot } = await family.open({ mode: 'inventory' });
  await handleBarcode(visit, isbn);
  askWhichBook(visit);
  answer(visit, 'scanned');
  await waitFor(() => expect(visit.get().capture).toBe('cover'));
  await shoot(coverPhoto('thunder'));
  // The scanned book is dealt with, so a parent who taps the button again holds another one.
  visit.put({ capture: 'barcode' });
  askWhichBook(visit);
  expect(visit.get()).toMatchObject({ capture: 'cover', placeholder: null });
  await shoot(coverPhoto('moss'));
  const { shots } = visit.get();
  // A placeholderId marks a shot that names a book already scanned.
  expect(shots.map((shot) => shot.placeholderId !== null)).toEqual([true, false]);
});

// The scanned book is asked for its title in both cases. For another book it depends on the
// family's books: if one has a cover to compare with, the camera turns to the cover, else the
// title sheet opens.
test.each([
  ['compared', { capture: 'cover', placeholder: null }],
  ['asked for its title where no cover is at home', { capture: 'barcode', sheets: { naming: {} } }],
])(
  'where nobody reads covers, a scanned book that is logged is asked for its title, another one %s',
  async (how, asks) => {
    await takeModelAway(family.service);
    // The only difference between the two cases: whether the one book at home has a cover.
    const cover_url = how === 'compared' ? '/covers/moon.jpg' : null;
    await addLocalBook({ isbn: null, title: '月亮', cover_url });
    const { visit, scan } = await family.open({ mode: 'checkin' });
    await scan(isbn);
    // Logging a scan opens the check-in sheet. It is put away by hand here, as if the user had
    // closed it.
    visit.put({ sheets: { ...visit.get().sheets, checkin: null } });
    askWhichBook(visit);
    answer(visit, 'scanned');
    expect(visit.get()).toMatchObject({
      capture: 'barcode',
      sheets: { naming: { shotId: expect.any(String) } },
    });
    // Clears the title sheet of the first answer, so that the last check sees only what the second
    // one opens.
    visit.put({ sheets: { ...visit.get().sheets, naming: null } });
    askWhichBook(visit);
    answer(visit, 'other');
    expect(visit.get()).toMatchObject(asks);
  },
);

test('of a real book that nobody knows, a family with invented books is asked for the title', async () => {
  const { visit, scan } = await family.open({ mode: 'inventory' });
  // This test doesn't take the model away, and still the banner has to ask for the title.
  await scan('9780333710937');
  expect(visit.get().banner?.text).toBe(currentStrings().byHand.unknown);
});
