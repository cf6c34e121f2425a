/*
 * Checks the two decisions that depend on who looks at a list: the single offer of the page, and
 * what a child sees of a half-read set. The first runs on plain objects made by pageOf, without
 * the database. The second writes rows to the store and loads the page through loadListPage, so it
 * also covers the change of state made for a child's own device.
 */
import { type AccessRecord } from '@/api/access';
import { createBookList } from '@/store/book-lists';
import { addBookToList, type ListItem } from '@/store/list-items';

import { insert, insertBooks } from '../../../../tests/support/rows';
import { childOffer } from './item-badges';
import { listOffer, type ListPage, loadListPage } from './list-page';

/**
 * The day moves to the first before the month changes. Otherwise 31 May less three months would be
 * 31 February, which Date rolls over into March.
 */
const monthsAgo = (months: number) => {
  const day = new Date();
  day.setDate(1);
  day.setMonth(day.getMonth() - months);
  return day.toISOString().slice(0, 10);
};
/**
 * The list made by pageOf is for 36 to 60 months, so 40 and 41 months fit and 100 don't.
 */
const SMALL = { id: 'small', name: 'Small', birthday: monthsAgo(40) };
const TALL = { id: 'tall', name: 'Tall', birthday: monthsAgo(100) };
const TWIN = { id: 'twin', name: 'Twin', birthday: monthsAgo(41) };
/**
 * Counts as one book that can still be wished for, hence the count of 1 in the case with books to
 * get.
 */
const MISSING = { state: 'missing', wished: false, wish_status: null } as ListItem;

const PARENT = { perms: { plan: true }, pending: false, isChild: false } as AccessRecord;
/**
 * Without the plan permission mayFollow is false, so no offer to follow comes up.
 */
const GRANDPA = { ...PARENT, perms: { ...PARENT.perms, plan: false } };

interface Case {
  kids?: object[];
  followers?: string[];
  items?: ListItem[];
  starred?: boolean;
  kind?: string;
  access?: AccessRecord;
}

/**
 * The case's own fields come after the defaults and replace them. The cast is needed because just
 * the fields that listOffer reads are filled in.
 */
const pageOf = ({ kids = [SMALL, TALL], followers = [], items = [MISSING], ...list }: Case) =>
  ({
    list: {
      kind: 'official',
      age_min_months: 36,
      age_max_months: 60,
      starred: false,
      ...list,
      followers: followers.map((child_id) => ({ child_id })),
    },
    kids,
    items,
  }) as unknown as ListPage;

// A single child is taken whatever its age, which is why TALL is offered in the first case. With
// more children the ages decide and followers play no part, so SMALL is still offered when TALL
// follows already.
test.each<[string, Case, object]>([
  ['the only child may follow it', { kids: [TALL] }, { kind: 'followOne', child: TALL }],
  ['one of two is of the age', {}, { kind: 'followOne', child: SMALL }],
  ['several would do', { kids: [SMALL, TWIN] }, { kind: 'followWho' }],
  ['the other one follows already', { followers: ['tall'] }, { kind: 'followOne', child: SMALL }],
  ['followed, with books to get', { followers: ['small'] }, { kind: 'fillMissing', count: 1 }],
  ['followed, and all is wished for', { followers: ['small'], items: [] }, { kind: 'back' }],
  ['no children yet', { kids: [] }, { kind: 'star' }],
  ['no children yet, saved already', { kids: [], starred: true }, { kind: 'back' }],
  ['a member without a say in plans', { access: GRANDPA }, { kind: 'star' }],
  ['a list of the family’s own', { kind: 'family', access: GRANDPA }, { kind: 'addBooks' }],
  ['a member who waits', { access: { ...PARENT, pending: true } }, { kind: 'back' }],
  ['a child', { kind: 'family', access: { ...PARENT, isChild: true } }, { kind: 'back' }],
])('what the page offers: %s', (_, { access = PARENT, ...page }, offer) => {
  expect(listOffer(pageOf(page), access)).toEqual(offer);
});

test('a child reads a set on, on its own device, until no volume at home is left', async () => {
  await insertBooks(
    { id: 'box', kind: 'set', shelved: true },
    { id: 'one', kind: 'volume', parent_id: 'box', shelved: true },
    { id: 'two', kind: 'volume', parent_id: 'box', shelved: true },
  );
  // The list holds the set and not its volumes, so one offer is expected each time.
  const list = await createBookList('Summer');
  await addBookToList(list, 'box');
  const read = (book_id: string) =>
    insert('reading_logs', {
      id: book_id,
      book_id,
      child_id: 'kid',
      read_at: '2026-03-01 20:00:00',
    });
  const seenBy = async (ownChildId: string | null) =>
    (await loadListPage(list, ownChildId))!.items.map(childOffer);
  // Volume 'two' is still unread at home, so the set has to be offered for reading on.
  await read('one');
  expect(await seenBy('kid')).toEqual(['continue']);
  await read('two');
  expect(await seenBy('kid')).toEqual([null]);
});
