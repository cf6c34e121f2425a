/*
 * Plays through the refusal of a scanned book with the test service and the phone's store, and
 * checks what is left on the shelf and what the same barcode gives next. Most steps follow one
 * path: scan, `sayNo`, then type a title or answer the question on the sheet. `syncFresh` carries
 * changes between phone and service, so its place among the steps decides which side knows of a
 * change. Setting `due` to 0 lets the service's postponed work run at the next chance.
 */
import { type ScanMode } from '@/jobs/scan-drafts';
import { addLocalBook, findBookByIsbn } from '@/store/scanned-books';
import { countShelfBooks, isOnShelf, listShelfBookIds } from '@/store/shelf';
import { strings } from '@/strings';
import { syncFresh } from '@/sync';

import { mergeBook } from '../../../service/books/same-book/merge-books';
import { ENTRIES, isbnOf } from '../../../service/catalogue/books';
import { unlistedEntries } from '../../../service/catalogue/unlisted-entries';
import { opened } from '../../../tests/support/router';
import { scanningFamily } from '../../../tests/support/scan-visit';
import { typeTitleInHand } from '../barcode/unknown-scan';
import { setMode } from '../visit/modes';
import { closeSheet } from '../visit/sheets';
import { type Visit } from '../visit/visit';
import { startNotThis } from './not-this';
import { submitTitle } from './typed-title';

// `opened` comes from the same module, so the tests can see which pages were opened.
jest.mock('expo-router', () => jest.requireActual('../../../tests/support/router'));

const family = scanningFamily();

beforeEach(async () => {
  // This service reads no covers.
  family.service.service.dev = false;
  // The phone learns by this sync what the service offers. If it still expected covers to be read,
  // a refusal would turn on the camera instead of asking for a title.
  await syncFresh();
});

/** Says no to the book that was scanned last. */
async function sayNo(visit: Visit, mode: ScanMode = 'inventory'): Promise<void> {
  // Needs a scan right before it: `last` must still hold the book's id and ISBN, and taking the
  // book back can replace it with a mere title and text.
  const { bookId, isbn, wasNew } = visit.get().last!;
  const notThis = { bookId: bookId!, isbn: isbn!, mode, draftId: null };
  await startNotThis(visit, notThis, { taken: { bookId: bookId!, wasNew: wasNew! }, place: null });
}

test('what was taken off as a mistake is no answer any more, once the right one is at home', async () => {
  const code = isbnOf(ENTRIES[0]!)!;
  const { visit, scan } = await family.open({ mode: 'inventory' });
  await scan(code);
  await sayNo(visit);
  await submitTitle(visit, '小熊的一天');
  await syncFresh();
  await scan(code);
  // The typed book is already on the shelf, so it isn't new, and the refused one is no longer
  // offered beside it.
  expect(visit.get()).toMatchObject({
    last: { title: '小熊的一天', wasNew: false },
    sheets: { sameIsbn: null },
  });
  setMode(visit, 'read');
  await scan(code);
  // The arrays must be equally long, so exactly one page has been opened.
  expect(opened).toMatchObject([{ params: { id: visit.get().last!.bookId } }]);
});

test.each(['was typed before', 'stands there under another id'])(
  'a scanned book that gets its name late, and %s, stays at home',
  async (how) => {
    const { db } = family.service.service;
    const { title } = unlistedEntries[0]!;
    const isTyped = how === 'was typed before';
    // In the first case, this book already has the title that the scanned one will get. In the
    // second it has another title, and the two are merged on the service further down.
    await addLocalBook({ isbn: null, title: isTyped ? title : '月亮' });
    await syncFresh();
    const [there] = await listShelfBookIds();
    const { visit, scan } = await family.open({ mode: 'inventory' });
    await scan(isbnOf(unlistedEntries[0]!)!);
    // The scanned book gets its name only with the sync after this.
    db.run('UPDATE later SET due = 0');
    await syncFresh();
    const { id } = (await findBookByIsbn(isbnOf(unlistedEntries[0]!)!))!;
    if (!isTyped) {
      const { family_id } = db.get<{ family_id: string }>(
        'SELECT family_id FROM rows WHERE book_id = ?',
        there!,
      )!;
      mergeBook(family.service.service, family_id, id, there!);
      await syncFresh();
    }
    // Both cases end in one book on the shelf, though one was there before the scan and another
    // was scanned.
    expect(await countShelfBooks()).toBe(1);
    await sayNo(visit);
    // Saying no must not take away what the family had before the scan. The book stands under the
    // scanned book's id in the first case and under the older id in the second.
    expect(await isOnShelf(isTyped ? id : there!)).toBe(true);
  },
);

test.each(['the service', 'the phone'])(
  'a name that %s hears while another title is typed may be turned down',
  async (who) => {
    const [found] = unlistedEntries;
    const isbn = isbnOf(found!)!;
    const { visit, scan } = await family.open({ mode: 'inventory' });
    await scan(isbn);
    typeTitleInHand(visit);
    family.service.service.db.run('UPDATE later SET due = 0');
    // Without this sync, only the service can know the name when the title is sent.
    if (who === 'the phone') await syncFresh();
    await submitTitle(visit, '小熊的一天');
    // The name that was found wins over the typed title, and `last` keeps the ISBN, which `sayNo`
    // needs.
    expect(visit.get().last).toMatchObject({ title: found!.title, isbn });
    await sayNo(visit);
    expect(await countShelfBooks()).toBe(0);
  },
);

describe('a title that the family has typed', () => {
  const code = '9799900000018';
  const { scan: t } = strings('zh');
  // Presses an option of the open sheet. The options are read before the sheet closes, as they are
  // part of its state.
  const answer = async (visit: Visit, label: string) => {
    const { options = [] } = visit.get().sheets.options!;
    await closeSheet(visit, 'options');
    options.find((option) => option.label === label)!.onPress!();
  };

  test.each([
    ['inventory', 'reads covers'],
    ['inventory', 'reads none'],
    ['checkin', 'reads none'],
  ] as const)('can be corrected while %s goes on, where the service %s', async (mode, reads) => {
    family.service.service.dev = reads === 'reads covers';
    await syncFresh();
    const { visit, scan } = await family.open({ mode: 'inventory' });
    await scan(code);
    typeTitleInHand(visit);
    // The second character is the typing mistake: 雄 here, 熊 in the correction.
    await submitTitle(visit, '小雄的一天');
    setMode(visit, mode);
    await scan(code);
    // Matters for mode 'checkin', where the scan has opened the sheet.
    await closeSheet(visit, 'checkin');
    await sayNo(visit, mode);
    await answer(visit, t.notThisMistyped);
    expect(visit.get().sheets.naming?.mistyped?.title).toBe('小雄的一天');
    await submitTitle(visit, '小熊的一天');

    // The correction renames the book and adds no second one.
    expect(await countShelfBooks()).toBe(1);
    const { last, sheets } = visit.get();
    // In mode 'checkin' the corrected book is back on the check-in sheet; otherwise its title is
    // in `last`.
    const title = mode === 'checkin' ? sheets.checkin?.book.title : last?.title;
    expect(title).toBe('小熊的一天');
    await closeSheet(visit, 'checkin');
    await scan(code);
    // After the correction, the barcode leads to this book without a question.
    expect(visit.get().sheets.sameIsbn).toBeNull();
  });
});
