/*
 * Opens book pages over a local database that each test fills, starts an action as a tap on the
 * page would, answers what comes up, and checks the rows or the page that result. `beforeEach`
 * empties the data and shelves a set `box` with one volume `moon`, on which the tests build.
 * Sheets are answered by taps on buttons with English labels, questions of the dialog module by
 * the mock, through `mockChoice`. Writes may go on after a tap, so many tests wait until the rows
 * are as expected.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';

import { setCachedChildId } from '@/api/access';
import { yesterday } from '@/lib/day';
import { type Question } from '@/platform/dialog';
import { documents } from '@/platform/files';
import { subscribeReaction } from '@/log/reaction/ask';
import { loadLeaveAsk } from '@/shelf/asks/leave-ask';
import { getAwayState, markAway } from '@/store/away';
import { setBookLocation } from '@/store/book-places';
import { resetLocalData } from '@/store/db';
import { ensureLender } from '@/store/lenders';
import { saveReadingFeedback } from '@/store/reactions';
import { updateReadingLog } from '@/store/reading-logs';
import { setShelfSetId } from '@/store/set-shelving';
import { addFamilyNote } from '@/store/family-notes';
import { requestWish } from '@/store/wishlist';
import { setCurrentUiLang, strings } from '@/strings';

import { openBook } from '../../../tests/support/book-page';
import { insert, insertBooks, rowsOf } from '../../../tests/support/rows';
import { editOwnCover } from '../cover/cover-actions';
import { saveCoverEdit } from '../cover/saved-edit';
import { askForReaction } from '../feelings/reaction-actions';
import { reactionRow } from '../home/reading-rows';
import { askToDecline } from '../home/wish-actions';
import { removeNote } from '../notes/note-actions';
import { movedTo } from '../place/place-actions';
import { photographPages } from '../page-shots/photograph-pages';
import { askForRest } from '../readings/log-actions';
import { askAboutLoan, askOffShelf, changeLender } from '../shelve/away-actions';
import { askWhichBook } from '../splitting/split-asks';
import { type BookPage, type LivePage } from './book-page';
import { loadBook } from './load-book';

// Jest lifts this call above the imports and lets its factory use only outer variables whose names
// begin with `mock`, so `mockChoice` has to keep that prefix. It is read when a question is asked,
// not when the mock is made. With `at`, 0 picks the first button and -1 the last.
jest.mock('@/platform/dialog', () => ({
  ask: async ({ buttons }: Question<string>) => buttons.at(mockChoice)!.answer,
}));
/** Which button the test taps in a question; the first one, 0, cancels. */
let mockChoice = 0;

const t = strings('en');
/**
 * Waits for the button to appear, so a tap may directly follow the step that opens its sheet.
 */
const tap = async (name: string) => fireEvent.press(await screen.findByRole('button', { name }));

beforeEach(async () => {
  setCurrentUiLang('en');
  await resetLocalData();
  await setCachedChildId(null);
  await insertBooks(
    { id: 'box', kind: 'set', shelved: true },
    { id: 'moon', kind: 'volume', parent_id: 'box', shelved: true },
  );
});

test.each([
  ['much', 'sourced', t.pageEvidence.firstBody],
  ['little', 'thin', t.pageEvidence.sheetBody],
] as const)(
  'where %s is published about a book, the page for its photos says so',
  async (_, level, body) => {
    const page = await openBook('moon');
    // Only the level of evidence is filled in, and the cast hides that the rest is absent.
    const insight = { evidence_level: level } as BookPage['insight'];
    act(() => photographPages({ ...page, insight, pageDraftCount: 0 }));
    await screen.findByText(body);
  },
);

// The sheet asks for no time of day here: the row gets 20:30 on the day before, with the 15
// minutes that were tapped.
test('yesterday’s reading is written for yesterday', async () => {
  const { sheets } = await openBook('moon');
  act(() => void sheets.open('log'));
  await tap(t.logsPage.manualYesterday);
  await tap(t.durationPreset(15));
  await tap(t.logsPage.dayLogTo(t.logsPage.manualYesterday));
  await waitFor(async () =>
    expect(await rowsOf('reading_logs')).toMatchObject([
      { duration_min: 15, read_at: `${yesterday()} 20:30:00` },
    ]),
  );
});

test('a notice asks for the minutes that a reading lacks, and about the child who was read to', async () => {
  await insert('children', { id: 'mia', name: 'Mia' }, { id: 'ben', name: 'Ben' });
  const log = { book_id: 'moon', child_id: 'ben', read_at: '2024-05-01 20:00:00' };
  // Only `bare` should lead to a question: `gone` is deleted and `timed` has its minutes already.
  await insert(
    'reading_logs',
    { ...log, id: 'gone', deleted: 1 },
    { ...log, id: 'timed', duration_min: 20 },
    { ...log, id: 'bare' },
  );
  const asked = jest.fn();
  subscribeReaction(asked);
  const ofMia = { initialMinutes: 30, isFree: async () => true };
  const page = Object.assign(await openBook('moon'), ofMia) as LivePage;
  for (const id of ['gone', 'timed', 'bare']) await act(() => askForRest(page, id));
  // Openings are counted from 1, so `n: 1` also proves that the two readings before `bare` opened
  // no sheet. Had one of them done so, this would be 2.
  expect(page.sheets.opened.get()).toMatchObject({ need: 'bare', n: 1 });
  // The other parent adds the minutes while the sheet is open.
  await updateReadingLog('bare', { duration_min: 25 });
  // The page offers 30 minutes and the sheet is confirmed as it stands, but the 25 that were
  // stored in the meantime have to stay.
  await tap(t.common.ok);
  await waitFor(() =>
    expect(asked.mock.lastCall).toMatchObject([
      { logId: 'bare', childId: 'ben', durationMin: null },
    ]),
  );
  expect(await rowsOf('reading_logs', `id = 'bare'`)).toMatchObject([{ duration_min: 25 }]);
});

test('whoever corrects a feeling leaves what the other parent has written of it since', async () => {
  const log = { id: 'log', book_id: 'moon', read_at: '2024-05-01 20:00:00' };
  await insert('reading_logs', { ...log, reaction: 'neutral' });
  const page = await openBook('moon');
  act(() => askForReaction(page));
  // This comes after the sheet has opened, so the sheet can't know of the tag and the words.
  // Saving may therefore write only what was changed in it, or it would wipe them out.
  await saveReadingFeedback('log', { reason_tags: ['funny'], reason_text: 'Again!' });
  await tap(t.reaction.loved);
  await tap(t.reaction.done);
  await waitFor(async () =>
    expect(await rowsOf('reading_logs')).toMatchObject([
      { reaction: 'loved', reason_tags: '["funny"]', reason_text: 'Again!' },
    ]),
  );
});

test('whoever agrees with what an admin has said of a book says so of the own reading', async () => {
  const log = { book_id: 'moon', reaction: null };
  // The newest feeling is that of `mum`, while the reading of `dad` has none.
  await insert(
    'reading_logs',
    { ...log, id: 'own', user_id: 'dad', read_at: '2024-05-01 20:00:00' },
    { ...log, id: 'other', user_id: 'mum', read_at: '2024-05-02 20:00:00', reaction: 'loved' },
  );
  const page = await openBook('moon');
  // The page is opened first and then made that of a member who is no manager, as the action reads
  // both values from the page it is given.
  Object.assign(page, { myUserId: 'dad', access: { ...page.access, isManager: false } });
  act(() => askForReaction(page));
  // No feeling is tapped: the sheet begins with `loved` from the other reading, and confirming it
  // is enough to write that to the own one.
  await tap(t.reaction.done);
  await waitFor(async () =>
    expect(await rowsOf('reading_logs', `id = 'own'`)).toMatchObject([{ reaction: 'loved' }]),
  );
});

test.each([
  ['a feeling and words', 'neutral'],
  ['words alone', null],
])('a member who has given %s goes on with those, not with an admin’s', async (_, reaction) => {
  const own = { id: 'own', user_id: 'dad', reaction, reason_text: 'Too long for her' };
  const other = { id: 'other', user_id: 'mum', reaction: 'loved', reason_text: 'Again!' };
  // The other reading is the newer one in both cases, so a sheet that simply took the latest
  // feedback would begin with the wrong words.
  await insert(
    'reading_logs',
    { ...own, book_id: 'moon', read_at: '2024-05-01 20:00:00' },
    { ...other, book_id: 'moon', read_at: '2024-05-02 20:00:00' },
  );
  const page = await openBook('moon');
  Object.assign(page, { myUserId: 'dad', access: { ...page.access, isManager: false } });
  act(() => askForReaction(page));
  await tap(t.reaction.notInterested);
  await tap(t.reaction.done);
  // The filter finds rows by their new feeling, and the list must match in length too. One row
  // with the id `own` thus shows that the other reading wasn't changed.
  await waitFor(async () =>
    expect(await rowsOf('reading_logs', `reaction = 'not_interested'`)).toMatchObject([
      { id: 'own', reason_text: 'Too long for her' },
    ]),
  );
});

test('a box that has lost its volumes asks for a feeling only where it can show the answer', async () => {
  // The only volume is given away, which leaves the set with no volumes to show.
  await markAway('moon', 'given');
  const reading = { read_at: '2024-05-02 20:00:00' };
  await insert('reading_logs', { ...reading, id: 'volume', book_id: 'moon' });
  // Builds what the row needs from the page: a child is taken for granted, and whether the set has
  // volumes follows from the list that was loaded.
  const rowOf = (page: BookPage) => {
    const access = { ...page.access, hasChild: true };
    return reactionRow({ ...page, access, setHasVolumes: page.volumes.length > 0 });
  };
  // The only reading belongs to the volume that is gone, so an answer would have no place on the
  // page of the box.
  expect(rowOf(await openBook('box'))).toBeNull();
  screen.unmount();

  // A reading of the box itself changes that: its feeling comes back with the box when the book is
  // loaded again.
  await insert('reading_logs', { id: 'box', book_id: 'box', read_at: '2024-05-01 20:00:00' });
  const page = await openBook('box');
  expect(rowOf(page)).not.toBeNull();
  act(() => askForReaction(page));
  await tap(t.reaction.loved);
  await tap(t.reaction.done);
  await waitFor(async () =>
    expect(await loadBook('box')).toMatchObject({ reactionLogs: [{ reaction: 'loved' }] }),
  );
});

test('a child’s note is the family’s once the child says so', async () => {
  await insert('children', { id: 'mia', name: 'Mia' });
  await setCachedChildId('mia');
  // Opens the page anew for each change, so that the sheet begins with the note as it was stored.
  // The first time there is none, and null opens an empty one.
  const save = async (change: () => unknown, kept: object) => {
    const { sheets, notes } = await openBook('moon');
    act(() => void sheets.open('note', notes[0] ?? null));
    await change();
    await tap(t.common.save);
    await waitFor(async () => expect(await rowsOf('family_notes')).toMatchObject([kept]));
    screen.unmount();
  };
  const write = (text: string) => () =>
    fireEvent.changeText(screen.getByLabelText(t.notes.sheetTitle), text);
  // `private` stays null through the first two saves, as nobody has chosen who may see the note;
  // changing the text must not settle it. Only the tap on the family's choice makes it 0.
  await save(write('Scary'), { body: 'Scary', private: null, child_id: null });
  await save(write('Not scary'), { body: 'Not scary', private: null });
  await save(() => tap(t.notes.visFamily), { body: 'Not scary', private: 0 });
});

/** Takes the book off the shelf with the reason that the wrong book was scanned. */
const takeOffForGood = (page: LivePage) =>
  new Promise<void>((done) => {
    // The test has no page to go back to, so this one counts as left already.
    const left = { ...page, isOpen: () => false };
    // Askings go through `run` and `ask` of the page, so both are replaced: `ask` presses the
    // option with the wanted label at once, and `run` settles the promise when the action has
    // ended. Without that, the test would compare the rows too early.
    askOffShelf({
      ...left,
      run: (action, ...args) => void Promise.resolve(action(left, ...args)).then(() => done()),
      ask: ({ groups = [] }) =>
        groups.flatMap(({ options }) => options).find(({ label }) => label === t.awayReasonWrong)!
          .onPress!(),
    });
  });

// The parameter `act` is the action of the case and hides the `act` of the testing library. Each
// action has to return a promise that lasts until its writes are done, since the rows are read
// right after it.
test.each<[string, (page: LivePage) => Promise<void>, string]>([
  ['declines no wish', askToDecline, 'wishlist'],
  ['moves no set', (page) => movedTo(page, 'hall'), 'family_books'],
  ['deletes no note', (page) => removeNote(page, page.notes[0]!), 'family_notes'],
  ['loses no book', takeOffForGood, 'family_books'],
])('whoever cancels the question %s', async (_, act, table) => {
  // Gives each case something to change: a volume with a place of its own, a wish and a note.
  await insert('book_locations', { id: 'hall', name: 'Hall' }, { id: 'room', name: 'Room' });
  await setBookLocation('moon', 'room');
  await requestWish('box', 'mia');
  await addFamilyNote('box', 'Scary', false);
  const page = (await openBook('box')) as LivePage;
  const before = await rowsOf(table);
  mockChoice = 0;
  await act(page);
  expect(await rowsOf(table)).toEqual(before);
  // The last button agrees. The second run shows that the rows stayed the same because of the
  // answer, not because the action does nothing. The value remains -1 for the tests that follow.
  mockChoice = -1;
  await act(page);
  expect(await rowsOf(table)).not.toEqual(before);
});

test('a volume of a borrowed set goes back to who lent the set', async () => {
  // Only the set has a lender, so the name that is expected for the volume has to come from its
  // set. A loan is stored as a location, with the lender's id in the place of a room's.
  await setBookLocation('box', (await ensureLender('Library')).id);
  const page = await openBook('moon');
  act(() => askOffShelf(page));
  await tap(t.awayReasonReturned);
  await waitFor(async () =>
    expect(await getAwayState('moon')).toMatchObject({
      reason: 'returned',
      lender: { name: 'Library' },
    }),
  );
});

// Keeping the book clears its location, which held the lender, and leaves it on the shelf.
// Returning it marks the row as deleted and keeps the reason.
test.each([
  ['has become the family’s own stays', t.borrowOwnNow, { deleted: 0, location_id: null }],
  ['goes back leaves the shelf', t.returnNow, { deleted: 1, away_reason: 'returned' }],
])('a borrowed book that %s', async (_, choice, kept) => {
  await insertBooks({ id: 'star', shelved: true });
  await setBookLocation('star', (await ensureLender('Library')).id);
  const page = await openBook('star');
  act(() => askAboutLoan(page));
  await tap(choice);
  await waitFor(async () =>
    expect(await rowsOf('family_books', `book_id = 'star'`)).toMatchObject([kept]),
  );
});

test('what was borrowed with a set becomes the family’s own with it, or is lent by somebody else', async () => {
  await insertBooks({ id: 'sun', kind: 'volume', parent_id: 'box', shelved: true });
  const [library, friend] = [await ensureLender('Library'), await ensureLender('Friend')];
  await setBookLocation('sun', library.id);
  await setBookLocation('box', library.id);
  const volume = await openBook('moon');
  act(() => askAboutLoan(volume));
  // Waits for the button that must be there before it looks for the one that must not:
  // `queryByRole` doesn't wait, and would find nothing while the sheet is still on its way.
  await screen.findByRole('button', { name: t.returnNow });
  expect(screen.queryByRole('button', { name: t.borrowOwnNow })).toBeNull();
  screen.unmount();

  // Reads the lender as a page would get it, from the loaded book and not from the row.
  const lentBy = async (id: string) => (await loadBook(id))!.location?.name;
  await setBookLocation('box', null);
  await setBookLocation('moon', library.id);
  await changeLender(await openBook('box'), friend);
  // The set had no lender and `moon` had another one, yet the change at the set reaches the set
  // and both volumes.
  expect(await Promise.all(['box', 'moon', 'sun'].map(lentBy))).toEqual(Array(3).fill('Friend'));
  screen.unmount();

  // Gives one volume a loan of its own, which has to end together with that of the set.
  await setBookLocation('sun', friend.id);
  const set = await openBook('box');
  act(() => askAboutLoan(set));
  await tap(t.borrowOwnNow);
  await waitFor(async () =>
    expect(await Promise.all(['box', 'moon', 'sun'].map(lentBy))).toEqual(Array(3).fill(undefined)),
  );
});

test('a set counts the other books at its place, not its own', async () => {
  await insertBooks({ id: 'star', shelved: true });
  await insert('book_locations', { id: 'hall', name: 'Hall' });
  for (const id of ['box', 'star']) await setBookLocation(id, 'hall');
  // `moon` belongs to the box and isn't counted, so `star` alone makes the 1.
  expect((await openBook('box')).othersHere).toBe(1);
});

test('a gift box leaves the shelf only where all of it would, and not with books of other sets', async () => {
  await insertBooks({ id: 'gift', kind: 'set' }, { id: 'star', shelved: true });
  await insert('set_members', { set_id: 'gift', book_id: 'moon', no: 1 });
  await insert('set_members', { set_id: 'gift', book_id: 'star', no: 2 });
  // Now `star` is shelved with the gift box, while `moon` still belongs to `box`. The gift box
  // can't leave, as it would take a book of another set along; once `moon` is moved to it as well,
  // it can.
  await setShelfSetId(['star'], 'gift');
  const leaves = async (id: string) => (await openBook(id)).canLeaveShelf;
  expect([await leaves('gift'), await leaves('box'), await leaves('moon')]).toEqual([
    false,
    true,
    true,
  ]);
  await setShelfSetId(['moon'], 'gift');
  expect(await leaves('gift')).toBe(true);
});

test('a book that the family has refused is not offered for the shelf', async () => {
  await insertBooks({ id: 'wrong' });
  // Shows that the book could be asked about before, so that the null at the end comes from the
  // refusal.
  expect(await loadLeaveAsk('wrong')).toMatchObject({ target: 'wrong' });
  askWhichBook({ ...(await openBook('wrong')), params: { scanned: '9799900000018' } });
  expect(await loadLeaveAsk('wrong')).toBeNull();
});

test('a cover photo that never arrived can be sent again as it is', async () => {
  const shown = '/covers/star.jpg';
  await insertBooks({ id: 'star', cover_url: shown });
  await documents.writeText('photo', 'the whole photo');
  const photo = (await documents.uri('photo'))!;
  // The same photo is kept twice: first for a book whose cover it was to replace without a known
  // address, then with the address that the book shows now. Only the second counts as a new edit
  // of the present cover.
  for (const [coverUrl, isReEdit] of [
    [null, false],
    [shown, true],
  ] as const) {
    await saveCoverEdit('star', photo, { width: 30, height: 40, coverUrl });
    const page = await openBook('star');
    await act(() => editOwnCover(page));
    expect(page.sheets.opened.get()).toMatchObject({ name: 'crop', need: { isReEdit } });
    screen.unmount();
  }
});
