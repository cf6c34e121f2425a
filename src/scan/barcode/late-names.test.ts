/*
 * Runs a scanning visit against the test service and checks what becomes of books whose names come
 * late, by a typed title or not at all. A search runs on the service, so a test ends it there and
 * then calls syncFresh, which brings the result to the phone and lets the visit react. Since that
 * reaction comes on its own time, the expectations after a sync mostly sit in waitFor. The cases
 * differ in when the title is typed: after a search has failed, before the scan is answered,
 * offline, or just before the scanner closes.
 */
import { waitFor } from '@testing-library/react-native';
import { AppState } from 'react-native';

import { getCapsuleState } from '@/capsule';
import { tellIdentifyOutcomes } from '@/jobs/identify-outcomes';
import { findBookByIsbn } from '@/store/scanned-books';
import { currentStrings } from '@/strings';
import { syncFresh } from '@/sync';

import { updateBook } from '../../../service/books/catalogue';
import { scanningFamily, takeModelAway } from '../../../tests/support/scan-visit';
import { submitTitle } from '../correct/typed-title';
import { closeScan } from '../visit/leave';
import { countNameless } from '../visit/queue';
import { handleBarcode } from './handle-barcode';
import { typeTitleInHand } from './unknown-scan';

jest.mock('expo-router', () => jest.requireActual('../../../tests/support/router'));

const [first, second] = ['9799900000018', '9799900000025'] as const;
const title = '小熊的一天';
const family = scanningFamily();

/** Ends all searches of the service, which find nothing. */
const endSearches = () => family.service.service.db.run('UPDATE later SET due = 0');
/**
 * Reads the service's own tables, so a match proves that the title has got there and not just to
 * the phone.
 */
const shelf = () =>
  family.service.service.db.all(
    `SELECT b.isbn, b.title FROM rows r JOIN books b ON b.id = r.book_id
     WHERE r.tab = 'family_books' AND r.deleted = 0`,
  );

beforeEach(() => takeModelAway(family.service));

// The counts to follow: two scans make scanned 2, and it stays 2 when the second book gets its
// title, since that book was counted while it was nameless. The nameless count goes from 1 to 0
// once the first book is named too, and back to 1 with the third scan.
test('a search that ends in vain asks for the title of the book in hand, and for no other search', async () => {
  AppState.currentState = 'active';
  const { visit, scan } = await family.open({ mode: 'inventory' });
  const nameless = () => countNameless(visit.get().shots);
  await scan(first);
  endSearches();
  await scan(second);
  // Only the first book's search has ended by now. The second one is in hand and still looked for,
  // so it is the last book but no shot yet.
  await waitFor(() => expect(visit.get().shots).toMatchObject([{ isbn: first }]));
  // The parent has put the first book down, so no banner asks for its title.
  expect(visit.get()).toMatchObject({ banner: null, last: { bookId: expect.any(String) } });

  endSearches();
  await syncFresh();
  await waitFor(() => expect(visit.get().shots).toHaveLength(2));
  const { banner, last, shots } = visit.get();
  // No notice pops up, not even about an earlier visit's book: while the parent types the title, it
  // would cover the button that saves it.
  const bookId = shots[1]!.bookId!;
  // One miss is about a book that this visit doesn't know, the other about the book in hand.
  const missed = ['earlier', bookId].map(
    (id) => ({ kind: 'miss', bookId: id, title: '' }) as const,
  );
  tellIdentifyOutcomes(missed, false);
  const { notice, inbox } = getCapsuleState();
  expect([notice, inbox[0]]).toMatchObject([null, { route: `/book/${bookId}` }]);
  expect([banner!.text, last]).toEqual([currentStrings().byHand.unknown, null]);
  banner!.action!.onPress();
  await submitTitle(visit, title);
  expect(visit.get()).toMatchObject({ scanned: 2, last: { title } });
  expect(nameless()).toBe(1);

  const { id } = (await findBookByIsbn(first))!;
  // The name is given at the service, as if it had been found late. The sync then has to finish
  // the waiting shot without any action by the user.
  updateBook(family.service.service.db, id, { title: '月亮' });
  await syncFresh();
  await waitFor(() => expect(visit.get().shots[0]).toMatchObject({ doneLabel: '月亮' }));
  expect(nameless()).toBe(0);
  await scan('9799900000032');
  endSearches();
  await syncFresh();
  await waitFor(() => expect(nameless()).toBe(1));
  await closeScan(visit);
  await family.service.idle();
  // The visit closes with a nameless book left. Its search has already failed, so leaving must not
  // ask for a second one. The idle call comes first, so that a late request would be heard as
  // well.
  expect(family.service.heard.join()).not.toContain('lookup-later');
});

// The two flags are isFiled and isOffline. handleBarcode returns before the scan is filed, so
// without isFiled the title sheet opens while the chain is still at work.
test.each([
  ['before its scan is answered', false, false],
  ['while it is looked for', true, false],
  ['without a connection', true, true],
])('a title that is typed for the book in hand is its own, %s', async (_, isFiled, isOffline) => {
  const { visit } = await family.open({ mode: 'inventory' });
  if (isOffline) family.service.between = () => Promise.reject(new Error('offline'));
  await handleBarcode(visit, first);
  if (isFiled) await visit.chain;
  typeTitleInHand(visit);
  // Only here can a failed search reach the phone while the title sheet is open. Its banner must
  // be there first, or the later check that saving removes it would prove nothing.
  if (isFiled && !isOffline) {
    endSearches();
    await syncFresh();
    await waitFor(() => expect(visit.get().banner).not.toBeNull());
  }
  await submitTitle(visit, title);
  expect(visit.get()).toMatchObject({ scanned: 1, last: { title }, banner: null });
  family.service.between = null;
  await syncFresh();
  // Exactly one row is expected: a title that went astray would show up as a second book without
  // the ISBN.
  await waitFor(() => expect(shelf()).toEqual([{ isbn: first, title }]));
});

test('so is one that is typed before the scan is answered, with the scanner closed at once', async () => {
  const { visit, leave } = await family.open({ mode: 'inventory' });
  await handleBarcode(visit, first);
  typeTitleInHand(visit);
  const typed = submitTitle(visit, title);
  // Leaves while the title is still being saved, so the saving has to finish without the page.
  leave();
  await typed;
  await syncFresh();
  await waitFor(() => expect(shelf()).toEqual([{ isbn: first, title }]));
});
