/*
 * Checks where links and files from outside lead: `redirectSystemPath` for paths in general,
 * `siteRoute` for addresses that share the shelf's path, and `isOwnFile` for telling the app's own
 * data from other files. One group also follows an invitation through the phone's entry point
 * until its code is kept.
 */
import { waitFor } from '@testing-library/react-native';

import { isOwnFile } from '@/lib/own-file';

import { redirectSystemPath, siteRoute } from './incoming-link';
import { redirectSystemPath as followOnPhone } from './native-intent';
import { keepInvite, startInvite } from './use-start-link';

// Jest lifts this above the imports, so the folder name is in place before they load. The
// addresses of own files below contain the same name.
jest.mock('@/platform/app-folder', () => ({ appFolder: 'app.wrenfold' }));

const SITE = 'https://wrenfold.example';
/**
 * Has a space but no percent sign, so encoding it once gives the expected route.
 */
const SHEET = 'content://mail.provider/1/shelf list.xlsx';
const DATABASE = 'file:///data/user/0/app.wrenfold/files/SQLite/quarlo.db-wal';

// A percent sign needs an extra round: "%2F" first becomes "%252F", then "%25252F" in the query,
// and decoding twice gives back "%2F". The app's own data leads to the bare import page, even
// inside a link's query.
test.each([
  ['a file', SHEET, `/import?file=${encodeURIComponent(SHEET)}`],
  ['a file, loudly', 'FILE:///sdcard/a.xls', '/import?file=FILE%3A%2F%2F%2Fsdcard%2Fa.xls'],
  [
    'a file whose name is encoded',
    'content://drive/a%2Fb.xls',
    '/import?file=content%3A%2F%2Fdrive%2Fa%25252Fb.xls',
  ],
  ["the app's own data", DATABASE, '/import'],
  [
    "a link to the app's own data",
    `wrenfold://import?file=${encodeURIComponent(DATABASE)}`,
    '/import',
  ],
  ['a volume', `${SITE}/b?b=9787000000014&v=2`, '/open-book?isbn=9787000000014&v=2'],
  ['no whole volume', `${SITE}/b?b=9787000000014&v=1.5`, '/open-book?isbn=9787000000014'],
  ['a book on the app page', '/app?b=9787000000014', '/open-book?isbn=9787000000014'],
  ['the app page', '/app', '/'],
  ['the app page on the site', `${SITE.toUpperCase()}/app/?x=1`, '/'],
  ['a page that only begins so', '/apple', '/apple'],
  ['no ISBN', '/b?b=9777000000014', '/b?b=9777000000014'],
])('opens %s', (_, path, route) => {
  expect(redirectSystemPath({ path })).toBe(route);
});

// Null means that the address needs no other route. "/import" gives null despite its code, because
// only tab routes are looked at.
test.each([
  ['an invitation', '/?code=mmyjt2ak', '/family?code=MMYJT2AK'],
  ["a child's device", '/?setup=child&r=gl', '/child-setup'],
  ["a child's device, with a full stop behind", '/?setup=child%E3%80%82', '/child-setup'],
  ['a book', '/?b=9787000000014&s=abcdefgh', '/open-book?isbn=9787000000014'],
  ['the shelf', '/?x=1', null],
  ['a page of its own', '/import?code=mmyjt2ak', null],
])('an address of the site opens %s', (_, address, route) => {
  expect(siteRoute(address)).toBe(route);
});

test.each([
  ['the site', `${SITE}?code=mmyjt2ak`],
  ["the app's own scheme", 'wrenfold://?code=mmyjt2ak'],
  ['its page', 'wrenfold://family?code=mmyjt2ak'],
])('an invitation by %s waits for the sign-in on a phone', async (_, path) => {
  // Empties what an earlier row kept, so the code awaited below can only come from this row's
  // link.
  keepInvite('');
  expect(startInvite()).toBe('');
  followOnPhone({ path });
  await waitFor(() => expect(startInvite()).toBe('MMYJT2AK'));
});

// The address counts by where it ends up: "%2525252E" takes four rounds of decoding to become a
// dot, and a stray percent sign must not stop the check. Received files in "Documents/Inbox"
// aren't own data, but a path that climbs out of there is.
test.each([
  ['another name for the folder', 'file:///data/data/app.wrenfold/databases/x', true],
  ['a way around', 'file:///sdcard/../data/data/./app%2Ewrenfold/x', true],
  ['encoded again and again', 'file:///data/data/app%2525252Ewrenfold/x', true],
  ['encoded with a slip', 'file:///data/data/app%252Ewrenfold/%/../x', true],
  ["the app's own provider", 'content://0@app.wrenfold.files/x', true],
  ["the app's own provider, encoded", 'content://0%40app%2Ewrenfold.files/x', true],
  ['what was received', 'file:///private/var/app.wrenfold/Documents/Inbox/a.xls', false],
  ['out of what was received', 'file:///var/app.wrenfold/Documents/Inbox/../quarlo.db', true],
  ['another app', 'content://app.wrenfolder/a.xls', false],
])('own file: %s', (_, address, own) => {
  expect(isOwnFile(address)).toBe(own);
});
