import { type ScanDraft } from '@/jobs/scan-drafts';
import { strings } from '@/strings';

import { codeToName, draftPubLine, scanAgainRoute, scannedBook } from './draft-rules';

const all = { log: true, inventory: true, plan: true, invite: true };
const parent = { isChild: false, perms: all };
const child = { isChild: true, perms: { ...all, inventory: false } };
/**
 * The given fields come last, so a test can override a default, as `isbn: null` does below.
 */
const draft = (fields: object) => ({ id: 'd', bookId: 'b', isbn: '979', ...fields }) as ScanDraft;

// Without an intent, the wanted mode is `inventory`. A child without that right drops to `read`,
// and so does a child's `checkin`, but the draft's id stays in the route. A `lookup` gets `read`
// even for a parent, and no id.
test.each([
  ['pick', {}, parent, '/scan?mode=inventory&pick=979&pickDraft=d'],
  ['name', { intent: 'checkin' }, parent, '/scan?mode=checkin&retire=b&replaceDraft=d'],
  ['name', { intent: 'checkin' }, child, '/scan?mode=read&retire=b&replaceDraft=d'],
  ['shelf', {}, { isChild: true, perms: all }, '/scan?mode=inventory&replaceDraft=d'],
  ['shelf', {}, child, '/scan?mode=read&replaceDraft=d'],
  ['lookup', {}, parent, '/scan?mode=read'],
])('scans a "%s" draft again: %j', (kind, fields, access, route) => {
  expect(scanAgainRoute(draft({ kind, ...fields }), access)).toBe(route);
});

test('a refused draft knows what was scanned', () => {
  expect(codeToName(draft({ kind: 'lookup', scanIsbn: '978' }))).toBe('978');
  // Without a `scanIsbn`, a matched draft falls back on its own ISBN, 979. In the next line
  // `notThis` rules out even a barcode that is there.
  expect(codeToName(draft({ kind: 'lookup', viaMatch: true }))).toBe('979');
  expect(codeToName(draft({ kind: 'lookup', notThis: {}, scanIsbn: '978' }))).toBeNull();
  expect(scannedBook(draft({ kind: 'name' }))).toBe('b');
  // Book `b` is only a placeholder for a barcode if the draft has one.
  expect(scannedBook(draft({ kind: 'name', isbn: null }))).toBeNull();
  expect(scannedBook(draft({ kind: 'shelf', placeholderId: 'p' }))).toBe('p');
});

test('what the copyright page leaves out is named', () => {
  // Price and producer are null, so they move to the end under their field names.
  const pubInfo = { pages: '32', price: null, pubdate: '2014-5', producer: null, translator: 'Li' };
  expect(draftPubLine(draft({ kind: 'name', source: 'pages', pubInfo }), strings('en'))).toBe(
    '32 pages · 2014-5 · Translator Li · List price, Imprint: not on the page',
  );
});
