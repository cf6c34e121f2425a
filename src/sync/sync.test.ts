/*
 * Plays a family of two phones against a service of its own for each test, and checks that both
 * phones end up with the same rows, whatever was written offline, crossed on the way, lost or
 * rolled back. A test has the phones write without syncing, lets them sync in a chosen order, and
 * then compares tables through `expectSame` and `seen`. Trouble is made through `service.between`,
 * which stands between a request and its answer until it is set to null. `service`, `mum` and
 * `dad` are shared by all helpers and set anew before each test, and `goBackAfter` replaces
 * `service` in the middle of one.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import { addVolumes } from '../../service/books/add-volumes';
import { insertBook } from '../../service/books/catalogue';
import { shelve } from '../../service/books/shelf';
import { idOf, isbnOf, ENTRIES } from '../../service/catalogue/books';
import { type SqlRow } from '@/platform/sqlite-types';
import { migrate } from '@/store/migrate';

import { TABLES } from '../../service/sync/tables';
import { Chance } from '../../tests/support/chance';
import { openPhone, type Phone } from '../../tests/support/phone';
import { coverPhoto } from '../../tests/support/photos';
import { answerOf, serviceForTest, type TestService } from '../../tests/support/service';

/**
 * Helpers have to read this variable when they run, not keep its value: after `goBackAfter`, it
 * holds another service, and the former one is closed.
 */
let service: TestService;
let mum: Phone;
let dad: Phone;

beforeEach(async () => {
  service = await serviceForTest();
  // The phones are opened one after the other, since each `await` in the list ends before the next
  // begins.
  [mum, dad] = [await openPhone(service), await openPhone(service)];
  await mum.signIn('13800000001');
  const { family } = await mum.session.fetchMe();
  await dad.signIn('13800000002');
  await dad.session.joinFamilyByCode(family.invite_code);
  // The members are fetched again because the first answer came before Dad had joined. Mum is
  // first in the list, so the second entry is the one that waits for approval.
  const [, waiting] = (await mum.session.fetchMe()).family.members;
  await mum.family.approveMember(waiting!.id);
  // Both phones sync once after the approval, so that a test starts with two phones that already
  // share the family.
  await dad.syncs();
  await mum.syncs();
});
afterEach(async () => {
  mum.close();
  dad.close();
  // Closes whichever service is current. One that `goBackAfter` has replaced was closed there
  // already.
  await service.close();
});

/**
 * The exclamation marks only quiet the type checker. A key that isn't in `ENTRIES` would pass
 * undefined on to `isbnOf`.
 */
const isbnOfBook = (key: string) => isbnOf(ENTRIES.find((entry) => entry.key === key)!)!;

/**
 * The rows that a family member sees, without `rev`, which only the sync needs. If both parents have
 * shelved the same book, each phone keeps the time of its own scan, so that is left out as well.
 */
async function seen(phone: Phone, table: string): Promise<SqlRow[]> {
  // Deleted rows stay in the table with a mark, so they are left out here. A row that is deleted
  // on one phone and was never known on the other then makes no difference.
  const rows = await phone.rows.rowsOf(table, 'deleted = 0');
  const isShelf = table === 'family_books';
  // `dirty` stays in the comparison: a row that one phone has yet to send makes the two lists
  // differ, even if all its other values agree.
  const plain = rows.map(({ rev: _, created_at, ...row }): SqlRow =>
    isShelf ? row : { ...row, created_at },
  );
  // `toEqual` compares lists by position, so both phones' rows need one order that doesn't depend
  // on the database.
  return plain.sort((a, b) => String(a.id).localeCompare(String(b.id)));
}

/**
 * Three passes are needed. Mum's first sends her changes, Dad's fetches them and sends his own,
 * and Mum's second fetches those. Two empty lists count as the same, so tests that expect rows
 * also check what is in them.
 */
async function expectSame(...tables: string[]): Promise<void> {
  await mum.syncs();
  await dad.syncs();
  await mum.syncs();
  for (const table of tables) expect(await seen(mum, table)).toEqual(await seen(dad, table));
}

test('both parents write offline, and both have everything afterwards', async () => {
  const child = await mum.children.upsertChild({ name: 'Mia', birthday: '2022-02-02' });
  await mum.syncs();
  await dad.syncs();

  // From here on nobody syncs until `expectSame`, so each phone makes rows of its own for the same
  // book and the same child.
  await mum.shelf.ensureOnShelf(idOf('ducks'));
  await dad.shelf.ensureOnShelf(idOf('ducks'));
  await mum.logs.addReadingLog(idOf('ducks'), child, 12);
  await dad.logs.addReadingLog(idOf('ducks'), child, 20);
  const goals = { ...mum.goals.DEFAULT_GOALS, minutes_per_session: 30 };
  await mum.goals.saveGoalsForChild(child, goals);
  await dad.goals.saveGoalsForChild(child, { ...goals, minutes_per_session: 10 });

  await expectSame('family_books', 'reading_logs', 'goals', 'children');
  // Readings add up, while a book has one shelf row and a child one row of goals. Which parent's
  // goals hold isn't checked, just that both phones agree on one row.
  expect(await seen(mum, 'reading_logs')).toHaveLength(2);
  expect(await seen(mum, 'family_books')).toHaveLength(1);
  expect(await seen(mum, 'goals')).toHaveLength(1);
});

test('whoever adds a child again whose profile was deleted gets back all that it has read', async () => {
  const mia = { name: 'Mia', birthday: '2022-02-02' };
  const id = await mum.children.upsertChild(mia);
  await mum.logs.addReadingLog(idOf('ducks'), id, 12);
  await expectSame('children');
  await mum.children.deleteChild(id);
  await mum.syncs();
  // Dad's phone hasn't heard of that yet.
  await dad.logs.addReadingLog(idOf('tooth'), id, 20);
  await dad.syncs();
  // The deletion holds against Dad's late reading: after his pass, the child is gone from his
  // phone, too.
  expect(await dad.children.listChildren()).toEqual([]);
  // The name differs in its capitals and no birthday is given. The old profile has to be found all
  // the same.
  await dad.children.upsertChild({ name: 'MIA', birthday: null });
  await expectSame('children', 'reading_logs');
  const [child, ...others] = await mum.children.listChildren();
  // The new spelling of the name counts, while the missing birthday doesn't wipe out the old one.
  // The empty `others` shows that no second profile was made.
  expect([child, others]).toMatchObject([{ ...mia, name: 'MIA' }, []]);
  // One reading is from before the deletion, the other was logged by Dad after it. Both belong to
  // the child that came back.
  expect(await mum.rows.rowsOf('reading_logs', `child_id = '${child!.id}'`)).toHaveLength(2);
});

test('the app stays with its child where nobody has chosen one, although the other parent changes the order', async () => {
  // The order of the calls matters: the child that is made first also stands first until the list
  // is reordered.
  const [mia, leo] = [
    await mum.children.upsertChild({ name: 'Mia', birthday: null }),
    await mum.children.upsertChild({ name: 'Leo', birthday: null }),
  ];
  await mum.syncs();
  await dad.syncs();
  await mum.children.reorderChildren([leo, mia]);
  await mum.syncs();
  await dad.syncs();
  expect((await dad.children.listChildren()).map(({ id }) => id)).toEqual([leo, mia]);
  // A phone that simply took the first child of the list would now have switched to Leo.
  expect(await dad.currentChild.getCurrentChildId()).toBe(mia);
});

test('a pass wakes the screens for what it brings, and when it brings nothing it wakes none', async () => {
  const heard = jest.fn();
  dad.db.subscribeLocalData(heard);
  // Screens are told of a write by a timer, a moment later.
  const untilHeard = () => new Promise((resolve) => setTimeout(resolve, 20));
  // Tells whether Dad's pass alone wakes his screens. What `act` writes on his phone wakes them as
  // well, so its timer has to run out before the mock is cleared. Otherwise his own write would
  // count as news from the pass.
  const wakes = async (act: () => Promise<unknown>) => {
    await act();
    await mum.syncs();
    await untilHeard();
    heard.mockClear();
    await dad.syncs();
    await untilHeard();
    return heard.mock.calls.length > 0;
  };
  expect(await wakes(() => mum.shelf.ensureOnShelf(idOf('ducks')))).toBe(true);
  expect(await wakes(async () => {})).toBe(false);
  // Dad's screens already show what he has written himself. Sending it wakes none of them.
  expect(await wakes(() => dad.children.upsertChild({ name: 'Mia', birthday: null }))).toBe(false);
  // A reading shows the family's name for the person who logged it, so Dad's screens load again.
  expect(await wakes(() => mum.family.setRelation('Mama'))).toBe(true);
  // The changed name is news just once. The next pass brings nothing and has to stay silent.
  expect(await wakes(async () => {})).toBe(false);
});

test('a shelf of 260 books gets through, although the other parent shelved one of them too', async () => {
  // The numbers are padded to three digits, so that the ids sort like the numbers: `book-003`
  // comes before `book-010`.
  const ids = Array.from({ length: 260 }, (_, at) => `book-${String(at).padStart(3, '0')}`);
  // Dad's row for the last book reaches the service first. Mum's row for the same book then meets
  // one that the family already has, while her 260 rows need more than one push.
  await dad.shelf.ensureOnShelf(ids[259]!);
  await dad.syncs();
  await mum.shelf.ensureAllOnShelf(ids);
  await expectSame('family_books');
  expect(await seen(dad, 'family_books')).toHaveLength(260);
  // Shows that no row is left dirty, including the one that had to give way to Dad's.
  expect(await mum.sync.pendingCount()).toBe(0);
});

test('one unknown book scanned on two phones becomes one book with both readings', async () => {
  // Neither phone knows the barcode, so each makes a book with an id of its own. The service has
  // to see that they are the same.
  const scans = [mum, dad].map((phone) =>
    phone.books.addLocalBook({ isbn: '9787000000010', title: '待识别' }),
  );
  const [hers, his] = await Promise.all(scans);
  await mum.logs.addReadingLog(hers!.id, null, 5);
  await dad.logs.addReadingLog(his!.id, null, 6);
  // The set names Dad's own id as its cover. It is written by hand to check that the new id also
  // reaches tables other than the shelf and the readings.
  const set = `INSERT INTO family_sets (id, created_at, cover_book_id, dirty) VALUES (?, ?, ?, 1)`;
  await (await dad.db.getDb()).run(set, ['bedtime', '2026-03-01 20:00:00', his!.id]);
  const remaps: unknown[] = [];
  dad.sync.onLocalBookRemapped((pairs) => remaps.push(...pairs));
  // Stands for a page that looks for the book whenever something has changed. As on a real phone,
  // statements that are sent together may run in any order.
  dad.sqlite.runInAnyOrder(new Chance(1));
  let isThere: Promise<boolean> | undefined;
  // Each notice replaces `isThere`, so the last one counts. `bookIdNow` leads from the old id to
  // the current one. If the screens were told before the shelf row had its new id, the page would
  // find the book missing.
  dad.db.subscribeLocalData(() => (isThere = dad.shelf.isOnShelf(dad.sync.bookIdNow(his!.id))));

  await expectSame('family_books', 'reading_logs', 'family_sets');
  expect(await isThere).toBe(true);
  const [row] = await seen(mum, 'family_books');
  expect(await seen(dad, 'reading_logs')).toMatchObject([
    { book_id: row!.book_id },
    { book_id: row!.book_id },
  ]);
  // The change of id is told once, as one pair, although several tables referred to the old id.
  expect(remaps).toEqual([{ from: his!.id, to: row!.book_id }]);

  // A page that still shows the book under its first id may log another reading.
  await dad.logs.addReadingLog(his!.id, null, 7);
  await expectSame('reading_logs');
  // The late reading was written under the id that is no longer used. It has to be moved to the
  // current one, not stay as a reading of an unknown book.
  expect((await seen(dad, 'reading_logs')).filter((log) => log.book_id === his!.id)).toEqual([]);
});

test('Mum lists the volumes of a box: a single book that is one of them becomes that volume on both phones', async () => {
  const { db } = service.service;
  const { id: familyId } = (await mum.session.fetchMe()).family;
  const who = { familyId, userId: 'mum', childId: null };
  // The single book and the box share author and title. The volume is listed below as `Moss and
  // mud`, so it has to be recognised although the capitals differ.
  const real = { title: 'Moss and Mud', author: 'Ida Marsh', meta_source: 'openlibrary' };
  const single = insertBook(service.service, { ...real, isbn: '9787000000010' });
  const box = insertBook(service.service, { ...real, family_id: familyId, kind: 'set' });
  for (const { id } of [single, box]) await mum.shelf.ensureOnShelf(id);
  await expectSame('family_books');

  const titles = ['Moss and mud', 'Rain'].map((title) => ({ title, no: null }));
  const [volume] = db.transaction(() => addVolumes(service.service, who, box, titles)).books;
  // Dad's phone hasn't heard of the volumes yet. His reading goes out under the single book's id
  // and has to arrive under the volume's.
  await dad.logs.addReadingLog(single.id, null, 12);
  await expectSame('family_books', 'reading_logs');
  expect(await seen(dad, 'reading_logs')).toMatchObject([{ book_id: volume!.id }]);
  // The shelf had two rows before, the single book and the box. The volume takes the single book's
  // row, and the other listed title adds none.
  expect(await seen(dad, 'family_books')).toHaveLength(2);
  // A page that was opened for the single book now shows the volume.
  for (const phone of [mum, dad]) expect(phone.sync.bookIdNow(single.id)).toBe(volume!.id);
  // The barcode was known for the single book. A later scan of it has to lead to the volume.
  expect(await mum.books.findBookByIsbn(single.isbn!)).toMatchObject({ id: volume!.id });
});

test('a book given away comes back when it is scanned again offline, under whatever id', async () => {
  const isbn = isbnOfBook('ducks');
  await mum.shelf.ensureOnShelf(idOf('ducks'));
  await mum.away.markAway(idOf('ducks'), 'given');
  await mum.syncs();
  // These rows fill a whole push. So the shelf row of the scanned book has to wait, while the book
  // itself already gets its place in the catalogue.
  await mum.shelf.ensureAllOnShelf(Array.from({ length: 200 }, (_, at) => `book-${at}`));
  // Takes the barcodes off all books on this phone, so that the scan can't find the known book by
  // its number and the service has to match them.
  await (await mum.db.getDb()).run(`UPDATE books SET isbn = NULL`);
  await mum.books.addLocalBook({ isbn, title: '待识别' });
  await expectSame('family_books');
  // The 200 books that filled the push, and the one that came back.
  expect(await seen(dad, 'family_books')).toHaveLength(201);
});

test('a box that had left comes back whole when a phone scans it offline that has never known it', async () => {
  await mum.shelf.ensureOnShelf(idOf('giggle-box'));
  await mum.syncs();
  await mum.away.markAway(idOf('giggle-box'), 'given');
  await mum.syncs();
  await dad.books.addLocalBook({ isbn: isbnOfBook('giggle-box'), title: '待识别' });
  await expectSame('family_books');
  // The box itself and its five volumes. Dad's phone had no row for any of them, so it couldn't
  // bring the volumes back by itself.
  expect(await seen(mum, 'family_books')).toHaveLength(1 + 5);
});

test('of a set that had left, each parent brings one volume back, and both stay', async () => {
  await mum.shelf.ensureOnShelf(idOf('garden'));
  await mum.syncs();
  await mum.away.markAway(idOf('garden'), 'given');
  await expectSame('family_books');
  // Takes deleted rows, too, since the volumes have just left. The row of the set itself is left
  // out.
  const gone = await mum.rows.rowsOf('family_books', `book_id <> '${idOf('garden')}'`);
  const [one, other] = gone.map((row) => String(row.book_id));
  await mum.setShelving.shelveSetVolumes(idOf('garden'), [one!], false);
  await dad.setShelving.shelveSetVolumes(idOf('garden'), [other!], false);
  await expectSame('family_books');
  const back = (await seen(dad, 'family_books')).map((row) => row.book_id);
  // Just the two volumes are back. Neither scan undoes the other, and the set as a whole stays
  // away. Both lists are sorted because the order of rows doesn't matter.
  expect(back.sort()).toEqual([one, other].sort());
});

test('an edit made while the answer is on its way is sent with the next push', async () => {
  await mum.shelf.ensureOnShelf(idOf('ducks'));
  await dad.shelf.ensureOnShelf(idOf('ducks'));
  await dad.syncs();
  // Writes to all shelf rows, which is enough here, as there is a single book. `dirty = 1` marks
  // the row as one to be sent.
  const note = async (phone: Phone, text: string) =>
    (await phone.db.getDb()).run(`UPDATE family_books SET note = ?, dirty = 1`, [text]);
  // The service has already handled the push when the note is written, but the phone hasn't seen
  // the answer. Dad's row was there first, so the answer also replaces Mum's row. Her changed one
  // has to stay dirty until `applyRemoteRows` joins the note to Dad's. Setting `between` to null
  // makes this happen once.
  service.between = async ({ path }, answer) => {
    const answered = await answer();
    if (path === '/sync') {
      service.between = null;
      await note(mum, 'on the top shelf');
    }
    return answered;
  };
  await mum.syncs();
  await expectSame('family_books');
  // The note is on Dad's phone, and `dirty: 0` shows that it got there by a finished sync.
  expect(await seen(dad, 'family_books')).toMatchObject([{ note: 'on the top shelf', dirty: 0 }]);
});

test('Dad changes a note and scans a book while Mum’s changes to both arrive: hers stay', async () => {
  const id = await mum.notes.addFamilyNote(idOf('ducks'), 'slowly', true);
  await expectSame('family_notes');
  await mum.notes.updateFamilyNote(id, { body: 'slowly, and twice' });
  const hall = await mum.places.createLocation('Hall', '');
  await mum.shelf.ensureOnShelf(idOf('ducks'));
  await mum.bookPlaces.setBookLocation(idOf('ducks'), hall);
  await mum.syncs();
  service.between = async ({ path }, answer) => {
    const answered = await answer();
    if (path === '/sync') {
      service.between = null;
      // Dad changes one column, but rows are sent whole. His row still holds the old text, which
      // must not overwrite the new one that is on its way.
      await dad.notes.updateFamilyNote(id, { show_in_coread: false });
      // This scan makes a new row that names no place. `withUnsent` skips its empty columns, so
      // the hall that Mum has chosen stays.
      await dad.shelf.ensureOnShelf(idOf('ducks'));
    }
    return answered;
  };
  await dad.syncs();
  await expectSame('family_notes', 'family_books');
  const note = { body: 'slowly, and twice', show_in_coread: 0 };
  expect(await seen(mum, 'family_notes')).toMatchObject([note]);
  expect(await seen(mum, 'family_books')).toMatchObject([{ location_id: hall }]);
});

test.each<[string, () => Promise<unknown>]>([
  ['puts the book elsewhere', () => dad.bookPlaces.setBookLocation(idOf('ducks'), 'hall')],
  ['takes the scan back', () => dad.shelf.takeOffShelf(idOf('ducks'))],
])(
  'Dad scans a book that Mum has shelved, and %s while the scan is sent: her note on it stays',
  async (_, act) => {
    // Gives Mum's note to the service at once. It is used twice, before and after Dad's scan, so
    // that the second note has to replace one that both sides already know.
    const writes = async (note: string) => {
      await (await mum.db.getDb()).run(`UPDATE family_books SET note = ?, dirty = 1`, [note]);
      await mum.syncs();
    };
    await mum.shelf.ensureOnShelf(idOf('ducks'));
    await writes('like new');
    await dad.shelf.ensureOnShelf(idOf('ducks'));
    service.between = async ({ path }, answer) => {
      const answered = await answer();
      if (path === '/sync') {
        // The service has joined the scan to Mum's row by now, but Dad's phone still holds a row
        // of its own, which `act` changes. If he takes the scan back, `withUnsent` lets Mum's row
        // stand, because his row is deleted without a reason for being away.
        service.between = null;
        await act();
      }
      return answered;
    };
    await dad.syncs();
    await writes('torn');
    await expectSame('family_books');
    expect(await seen(mum, 'family_books')).toMatchObject([{ note: 'torn' }]);
  },
);

test('Mum changes two notes that Dad has deleted: the one with new words comes back, the other stays deleted', async () => {
  const id = await mum.notes.addFamilyNote(idOf('ducks'), 'slowly', true);
  const moved = await mum.notes.addFamilyNote(idOf('ducks'), 'not at night', true);
  await expectSame('family_notes');
  // Dad's deletions reach the service first, so both of Mum's edits are made to notes that are
  // already gone there.
  for (const gone of [id, moved]) await dad.notes.deleteFamilyNote(gone);
  await dad.syncs();
  await mum.notes.updateFamilyNote(id, { body: 'slowly, and twice' });
  await mum.notes.updateFamilyNote(moved, { show_in_coread: false });
  await mum.syncs();
  await expectSame('family_notes');
  const kept = await seen(dad, 'family_notes');
  // `toMatchObject` also compares the length of a list, so the single entry shows that the other
  // note stayed deleted. New words are worth keeping, a mere switch isn't.
  expect(kept).toMatchObject([{ body: 'slowly, and twice', show_in_coread: 1 }]);
});

test('a note by somebody who may no longer log waits as it is until they may again', async () => {
  const [, his] = (await mum.session.fetchMe()).family.members;
  await mum.family.updateMemberPerms(his!.id, { log: false });
  const id = await dad.notes.addFamilyNote(idOf('ducks'), 'slowly', true);
  // Several passes, since a refused row is sent again each time. None of them may delete the note
  // or mark it as sent. The query takes deleted rows, too, so a deletion would show.
  for (let passes = 0; passes < 3; passes += 1) await dad.syncs();
  expect(await dad.rows.rowsOf('family_notes')).toMatchObject([{ id, deleted: 0, body: 'slowly' }]);

  await mum.family.updateMemberPerms(his!.id, { log: true });
  await expectSame('family_notes');
  expect(await seen(mum, 'family_notes')).toMatchObject([{ id, body: 'slowly' }]);
});

test.each([
  ['before his app is updated', false],
  ['before his app is updated, and again during the next sync', true],
])('Dad changes a note %s: what the update has brought stays', async (_, again) => {
  const id = await mum.notes.addFamilyNote(idOf('ducks'), 'slowly', true);
  // The note hasn't been sent yet, so this value goes out with it and nothing needs to be marked
  // again.
  await (await mum.db.getDb()).run(`UPDATE family_notes SET child_id = 'mia'`);
  await expectSame('family_notes');
  await dad.notes.updateFamilyNote(id, { body: 'slowly, and twice' });
  const db = await dad.db.getDb();
  // Makes the table look as it did before the update. `migrate` then adds the columns again, but
  // without the values that Dad's phone never stored. His unsent row must not send these gaps as
  // if he had chosen them.
  await db.exec(`ALTER TABLE family_notes DROP COLUMN show_in_coread;
    ALTER TABLE family_notes DROP COLUMN child_id;`);
  await migrate(db);

  // In the second case, the note changes once more after the service has answered, so the row is
  // still dirty when the missing values arrive. In the first, answers pass through untouched.
  service.between = async ({ path }, answer) => {
    const answered = await answer();
    if (again && path === '/sync') {
      service.between = null;
      await dad.notes.updateFamilyNote(id, { body: 'slowly, and three times' });
    }
    return answered;
  };
  await dad.syncs();
  await expectSame('family_notes');
  const body = again ? 'slowly, and three times' : 'slowly, and twice';
  expect(await seen(mum, 'family_notes')).toMatchObject([
    { body, child_id: 'mia', show_in_coread: 1 },
  ]);
});

/**
 * Makes one sync fail in the worst place: the service has stored what was sent, but the phone gets
 * an error and can't know that. Call it right before the sync that is meant to fail.
 */
const loseAnswer = () => {
  service.between = async ({ path }, answer) => {
    await answer();
    if (path !== '/sync') return answer();
    service.between = null;
    throw new Error('The network connection was lost');
  };
};

test('a push whose answer was lost counts once', async () => {
  await mum.logs.addReadingLog(idOf('ducks'), null, 12);
  loseAnswer();
  expect((await mum.sync.sync()).error).toBe('网络断了一下，没传完');
  // Without an answer, the phone has to keep the row as unsent, although the service already has
  // it. So the reading is sent twice and must still count once.
  expect(await mum.sync.pendingCount()).toBe(1);
  await expectSame('reading_logs');
  expect(await seen(dad, 'reading_logs')).toHaveLength(1);
});

test('Dad writes hundreds of notes with a bad connection: all arrive, and Mum’s correction of one stays', async () => {
  const ids = Array.from({ length: 260 }, (_, at) => `book-${String(at).padStart(3, '0')}`);
  // `what` is put into the statement as it is, so it may end with a condition of its own, as it
  // does for the corrected note below.
  const write = async (phone: Phone, what: string) =>
    (await phone.db.getDb()).run(`UPDATE family_books SET dirty = 1, ${what}`);
  await dad.shelf.ensureAllOnShelf(ids);
  await expectSame('family_books');
  await write(dad, `note = 'from Gran'`);
  // The service gets the first 200 notes. Dad’s phone never hears of that, and fails so often
  // afterwards that it can’t name this push any more.
  loseAnswer();
  await dad.sync.sync();
  service.between = async () => {
    throw new Error('The network connection was lost');
  };
  for (let tries = 0; tries < 8; tries += 1) await dad.sync.sync();
  service.between = null;

  await mum.syncs();
  const hall = await mum.places.createLocation('Hall', '');
  await write(mum, `location_id = '${hall}'`);
  // The book at index 199 is the 200th, the last one of the push whose answer was lost. The
  // service has Dad's note for it, while his phone still counts it as unsent.
  await write(mum, `note = 'from Grandpa' WHERE book_id = '${ids[199]}'`);
  await mum.syncs();
  // The child is sent before the books, so the corrected note finds no room in the next push.
  await dad.children.upsertChild({ name: 'Mia', birthday: null });
  await expectSame('family_books');
  const rows = await seen(dad, 'family_books');
  const notes = rows.filter((row) => row.location_id === hall).map((row) => row.note);
  // Of 260 notes, 259 are Dad's and one is Mum's correction. As only books in the hall are
  // counted, this also shows that his older rows took no book out of its new place.
  expect(notes.filter((note) => note === 'from Gran').length).toBe(259);
  expect(notes).toContain('from Grandpa');
});

// Each case gives the change that Dad makes to all books, the correction that Mum makes to the
// last one, and the values that must be left on Dad's phone.
test.each([
  ['adds a note to', `note = 'from Gran'`, `note = 'from Grandpa'`, { note: 'from Grandpa' }],
  [
    'gives away',
    `deleted = 1, away_reason = 'given', away_at = created_at`,
    `deleted = 0, away_reason = NULL, away_at = NULL`,
    { deleted: 0 },
  ],
])(
  'Dad %s a book that both have shelved, and Mum corrects that: her correction stays, although his phone got no answer',
  async (_, says, corrects, stands) => {
    const ids = Array.from({ length: 200 }, (_, at) => `book-${String(at).padStart(3, '0')}`);
    const last = `book_id = '${ids.at(-1)}'`;
    // Mum shelves the last book first, so Dad's row for it has to give way to hers, and the lost
    // answer is also the one that would have told him so.
    await mum.shelf.ensureOnShelf(ids.at(-1)!);
    await mum.syncs();
    await dad.shelf.ensureAllOnShelf(ids);
    await (await dad.db.getDb()).run(`UPDATE family_books SET ${says}`);
    loseAnswer();
    await dad.sync.sync();

    await mum.syncs();
    const correct = `UPDATE family_books SET dirty = 1, ${corrects} WHERE ${last}`;
    await (await mum.db.getDb()).run(correct);
    await mum.syncs();
    // The child is sent before the books, so the last book finds no room in the next push.
    await dad.children.upsertChild({ name: 'Mia', birthday: null });
    await expectSame('family_books');
    // Looks at Dad's table itself, not at `seen`. If his old change won, the row would still be
    // found here, with its mark of deletion.
    expect(await dad.rows.rowsOf('family_books', last)).toMatchObject([stands]);
  },
);

test('a typed book that was put away and then scanned is at home, although an answer was lost', async () => {
  const { id } = await mum.books.addLocalBook({ isbn: null, title: 'Hats' });
  await mum.shelf.takeOffShelf(id);
  await mum.books.addLocalBook({ isbn: '9799900000100', title: 'Hats' });
  loseAnswer();
  await mum.sync.sync();
  await expectSame('family_books');
  // The typed book was taken off the shelf, and the scanned one has the same title. They end as
  // one row, and the push that is repeated doesn't bring the removal back.
  expect(await seen(mum, 'family_books')).toHaveLength(1);
});

test('the service’s lists follow the phone’s language, although an answer was lost', async () => {
  const lists = () => mum.rows.rowsOf('book_lists', `id = '${idOf('list:calm-nights')}'`);
  expect(await lists()).toMatchObject([{ title: '睡前十分钟' }]);
  await mum.languages.setUiLang('en');
  // Loses the answer to the first request of any kind. The phone must not take the new language as
  // settled before it has the lists in it.
  service.between = async (_, answer) => {
    await answer();
    service.between = null;
    throw new Error('The network connection was lost');
  };
  await mum.sync.sync();
  await mum.syncs();
  expect(await lists()).toMatchObject([{ title: 'Ten minutes before sleep' }]);

  await mum.session.logout();
  // The language changes while nobody is signed in, so the next sync has to notice it without
  // having seen the change itself.
  await mum.languages.setUiLang('zh');
  // A phone number can only get one sign-in code a minute.
  service.service.now = () => Date.now() + 61_000;
  await mum.signIn('13800000001');
  await mum.syncs();
  expect(await lists()).toMatchObject([{ title: '睡前十分钟' }]);
});

test('a book leaves the catalogue: Mum’s phone drops what it has synced about it, but keeps a reading that is still to be sent', async () => {
  const id = idOf('ducks');
  await mum.shelf.ensureOnShelf(id);
  await mum.syncs();
  service.service.db.run('INSERT INTO book_tombstones VALUES (99999, ?)', id);
  // This reading is written before the pass and goes out with its push. The phone no longer needs
  // it afterwards, unlike the one that is written below.
  await mum.logs.addReadingLog(id, null, 12);
  // Waits for the request that carries a push, and writes before the service answers it.
  service.between = async ({ path, body }, answer) => {
    // This reading is written after the push was made. So it is yet to be sent, like one that found
    // no room in the push.
    if (path === '/sync' && body.push_id) {
      service.between = null;
      await mum.logs.addReadingLog(id, null, 30);
    }
    return answer();
  };
  await mum.syncs();
  expect(await mum.rows.rowsOf('family_books')).toEqual([]);
  // The reading of 12 minutes was sent and is dropped with the book. The one of 30 minutes is
  // nowhere but on this phone, so dropping it would lose it.
  expect(await mum.rows.rowsOf('reading_logs')).toMatchObject([{ duration_min: 30 }]);
});

test('a place keeps its picture until it is gone for good, on every phone', async () => {
  const id = await dad.places.createLocation('Hall', 'QUJD');
  const picture = () => dad.photoFiles.localPhotoUri(id);
  // The error makes the database take the deletion back. A picture that was removed along with it
  // couldn't be restored that way, so it has to wait until the deletion is final.
  const changing = (await dad.db.getDb()).withTransaction(async (tx) => {
    await dad.places.deleteLocation(id, tx);
    throw new Error('changed my mind');
  });
  await expect(changing).rejects.toThrow('changed');
  expect(await picture()).not.toBeNull();

  // Mum's phone has to know the place before she can delete it, and Dad's phone must clear the
  // picture for a deletion that it only hears of.
  await dad.syncs();
  await mum.syncs();
  await mum.places.deleteLocation(id);
  await expectSame('book_locations');
  expect(await picture()).toBeNull();
  expect(await dad.rows.rowsOf('location_photos')).toEqual([]);
});

// The phones are given as functions because this table is built when the tests are declared,
// before `beforeEach` has opened any phone.
test.each([
  ['Mum, who has put it there,', () => [mum, dad]],
  ['Dad, who has deleted its spot,', () => [dad, mum]],
])('a book keeps what is left of its place if %s syncs first', async (_, phones) => {
  const box = { x: 0, y: 0, w: 0.5, h: 0.5 };
  const { places, bookPlaces, shelfUndo, away } = mum;
  // Places are nested: the hall has two photos with a spot on one of them, and the loft has two
  // spots of its own. When a place goes, a book falls back to the nearest one around it that is
  // left.
  const hall = await places.createLocation('Hall', '');
  const photo = await places.addShelfPhoto(hall, '');
  const blurred = await places.addShelfPhoto(hall, '');
  const spot = await places.createSpot(photo, box);
  const loft = await places.createLocation('Loft', '');
  const [inLoft, corner] = [await places.createSpot(loft, box), await places.createSpot(loft, box)];
  // The order counts: the list of expected places at the end follows it.
  const books = ['filed', 'moved', 'taken', 'off', 'returned', 'drawn', 'lofty', 'saved'];
  await mum.shelf.ensureAllOnShelf(books);
  for (const book of ['moved', 'taken', 'off', 'returned']) {
    await bookPlaces.setBookLocation(book, spot);
  }
  await bookPlaces.setBookLocation('saved', corner);
  const left = await away.markAwayUndoable('returned', 'given');
  await mum.syncs();
  await dad.syncs();

  await dad.bookPlaces.setBookLocation('off', null);
  await dad.bookPlaces.setBookLocation('saved', hall);
  // Each deletion leaves something different behind: the spot leaves its photo, the blurred photo
  // leaves the hall, and the loft leaves nothing.
  for (const place of [spot, blurred, loft]) await dad.places.deleteLocation(place);
  await away.undoAway(left);
  await bookPlaces.setBookLocation('filed', spot);
  await bookPlaces.setBookLocation('moved', hall);
  await bookPlaces.setBookLocation('taken', null);
  // Keeps the row while the book still stands in the spot. It is put back after the spot is gone
  // everywhere, so even an undo must not bring a deleted place back.
  const filed = (await shelfUndo.shelfRowsOf(['filed'])).get('filed')!;
  await bookPlaces.setBookLocation('drawn', await places.createSpot(blurred, box));
  // Mum's phone doesn't know yet that Dad has deleted the loft, so she can still put a book there.
  await bookPlaces.setBookLocation('lofty', inLoft);
  await places.deleteLocation(corner);
  for (const phone of phones()) await phone.syncs();
  await mum.syncs();
  await shelfUndo.putShelfRowsBack('filed', new Map([['filed', filed]]), false);

  await expectSame('family_books', 'book_locations');
  const standing = await dad.bookPlaces.getOwnLocations(books);
  const found = books.map((book) => standing.get(book)?.leaf.id);
  // `filed` and `returned` stood in the deleted spot and fall back to its photo. `drawn` was on
  // the blurred photo and falls back to the hall. `lofty` has nothing left, as the loft itself is
  // gone. `taken` and `off` were taken from their place on purpose. `moved` and `saved` are in the
  // hall because a parent put them there.
  expect(found).toEqual([photo, hall, undefined, undefined, photo, hall, undefined, hall]);
  expect((await seen(dad, 'book_locations')).map(({ id }) => id)).toEqual([hall, photo].sort());
});

test('a phone that downloads everything anew gets back what it has sent itself', async () => {
  // With such small pages, 35 readings come in several answers, so the download also has to go on
  // where the last answer ended.
  service.service.pageSize = 10;
  for (let page = 1; page <= 35; page += 1) await mum.logs.addReadingLog(idOf('ducks'), null, page);
  await mum.syncs();
  await mum.scope.resetLocalScope();
  // After the reset, the phone has none of its rows. An answer that left out what this phone had
  // sent itself would lose them here.
  await mum.syncs();
  expect(await seen(mum, 'reading_logs')).toHaveLength(35);
});

test('a phone sends damaged rows: they stop no sync, and all other rows arrive', async () => {
  await mum.books.addLocalBook({ isbn: null, title: 'x'.repeat(400) });
  await mum.rows.insert('plans', { id: 'week', content: { tips: 'Read' }, dirty: 1 });
  await mum.syncs();
  // Cuts the JSON of a plan that the service already has in its full form. The row below is
  // damaged from the start, so nothing good is known of it.
  await (await mum.db.getDb()).run(`UPDATE plans SET content = '{"tips', dirty = 1`);
  await mum.rows.insert('plans', { id: 'damaged', content: '{', dirty: 1 });
  await expectSame('family_books');
  for (const phone of [mum, dad]) {
    const plans = await seen(phone, 'plans');
    // The damaged text replaces nothing: both phones have the former content. Rows are sorted by
    // id, and `week` comes after `damaged`, so it is the last one in either case.
    expect(plans.at(-1)).toMatchObject({ id: 'week', content: '{"tips":"Read"}' });
  }

  const odd = [
    { id: 'odd', level: null, times_per_week: null },
    { id: 7 },
    { id: 'x', book_id: 7 },
  ];
  const good = { id: 'good', book_id: idOf('ducks') };
  // Asks the service directly, since these rows have missing fields and numbers where ids should
  // be. Each synced table gets the same four rows, with the good one last, so that it has to get
  // past the others.
  await fetch(`${service.api}/sync`, {
    method: 'POST',
    headers: {
      'Content-Type': 'application/json',
      Authorization: `Bearer ${await mum.token.getToken()}`,
    },
    body: JSON.stringify({
      push_id: 'odd',
      changes: Object.fromEntries(Object.keys(TABLES).map((table) => [table, [...odd, good]])),
    }),
  });
  await dad.syncs();
  // Of the four readings, just the good one has arrived.
  expect(await seen(dad, 'reading_logs')).toMatchObject([good]);
  // The book with the long title, and the one from the good row.
  expect(await seen(dad, 'family_books')).toHaveLength(2);
});

/**
 * Copies the service's data, lets the family go on, and then starts the service with that copy. So
 * the service has lost what the family did meanwhile.
 */
async function goBackAfter(meanwhile: () => Promise<void>): Promise<void> {
  // `VACUUM INTO` writes the whole database to a file that must not exist yet, so each copy gets a
  // new folder.
  const copy = join(mkdtempSync(join(tmpdir(), 'wrenfold-copy-')), 'data.sqlite');
  service.service.db.run('VACUUM INTO ?', copy);
  // Runs with the old service still in place, after the copy was taken. What it writes is on the
  // phones, but not in the data that the next service starts with.
  await meanwhile();
  await service.close();
  service = await serviceForTest({ data: copy });
}

/** An update of the app, after which the phone downloads everything anew. */
async function updateApp(phone: Phone): Promise<void> {
  // With the older number stored, `migrate` takes this for an update that calls for a new
  // download.
  await phone.kv.kvSet('sync_repull_gen', '0');
  await migrate(await phone.db.getDb());
}

test.each([
  ['as they are', async () => {}],
  ['after an update', updateApp],
])(
  'a service that goes back to an older copy learns from its phones, %s, what came since',
  async (_, update) => {
    const [ducks, thunder] = [idOf('ducks'), idOf('thunder')];
    await mum.shelf.ensureOnShelf(ducks);
    await expectSame('family_books');
    await goBackAfter(async () => {
      await mum.books.addLocalBook({ isbn: '9799900000028', title: 'Ours' });
      await mum.logs.addReadingLog(ducks, null, 12);
      await mum.places.createLocation('Hall', await coverPhoto('ducks'));
      const note = `UPDATE family_books SET note = 'from dad', dirty = 1 WHERE book_id = ?`;
      await (await dad.db.getDb()).run(note, [ducks]);
      await expectSame('family_books', 'reading_logs');
    });

    // Updated phones download everything from a service that lacks the newest rows. They must not
    // lose these before they have sent them again.
    for (const phone of [mum, dad]) await update(phone);
    await dad.logs.addReadingLog(thunder, null, 5);
    await expectSame('family_books', 'reading_logs');
    // Mum's reading, which the service had lost, and the one that Dad has logged since.
    expect(await seen(dad, 'reading_logs')).toHaveLength(2);
    // This phone is new and signs in with Mum's number. It can show only what the service has, so
    // it proves that the lost rows are back there and not just on the two old phones.
    const gran = await openPhone(service);
    await gran.signIn('13800000001');
    await gran.syncs();
    const shelf = await seen(gran, 'family_books');
    // `sort` compares null as the text `null`, so the book without a note comes second.
    expect(shelf.map((row) => row.note).sort()).toEqual(['from dad', null]);
    const titles = await gran.rows.rowsOf('books', `title = 'Ours'`);
    expect(shelf.map((row) => row.book_id)).toContain(titles[0]?.id);
    expect(await seen(gran, 'book_locations')).toMatchObject([{ photo_url: expect.any(String) }]);
    gran.close();
  },
);

test('Mum corrects a book’s title, and the service goes back to an older copy: both phones keep the book and its readings', async () => {
  const owls = { title: 'Owls', isbn: '9780140000047', meta_source: 'openlibrary' };
  const { id } = insertBook(service.service, owls);
  await mum.shelf.ensureOnShelf(id);
  await mum.logs.addReadingLog(id, null, 12);
  await expectSame('family_books', 'reading_logs');
  await goBackAfter(async () => {
    await fetch(`${service.api}/books/${id}/proposals`, {
      method: 'POST',
      headers: {
        'Content-Type': 'application/json',
        Authorization: `Bearer ${await mum.token.getToken()}`,
      },
      body: JSON.stringify({ values: { title: 'Our owls' } }),
    });
    await expectSame('family_books', 'reading_logs');
  });
  await expectSame('family_books', 'reading_logs');
  for (const phone of [mum, dad]) {
    // The book is looked up by its new title, since the correction may have given it another id.
    // Shelf and readings have to follow it to that id.
    const [book] = await phone.rows.rowsOf('books', `title = 'Our owls'`);
    expect(await seen(phone, 'family_books')).toMatchObject([{ book_id: book?.id }]);
    expect(await seen(phone, 'reading_logs')).toMatchObject([{ book_id: book?.id }]);
  }
});

test.each([
  ['list', 'scan'],
  ['scan', 'list'],
] as const)(
  'Mum scans a book and lists it in its box, and the service loses the %s: the volume stays at home, with its barcode, and in the plan',
  async (lost, kept) => {
    const { id: familyId } = (await mum.session.fetchMe()).family;
    const who = { familyId, userId: 'mum', childId: null };
    const real = { title: 'Moss and Mud', author: 'Ida Marsh', meta_source: 'openlibrary' };
    const single = insertBook(service.service, { ...real, isbn: '9787000000010' });
    const box = insertBook(service.service, { ...real, family_id: familyId, kind: 'set' });
    const child = await mum.children.upsertChild({ name: 'Mia', birthday: null });
    // The two things that Mum does. `kept` is done before the copy is made and `lost` after it, so
    // each case leaves the service with the other half of the story.
    const doings = {
      scan: () => mum.shelf.ensureOnShelf(single.id),
      async list() {
        const { books } = addVolumes(service.service, who, box, [{ title: real.title, no: null }]);
        shelve(service.service, who, books[0]!.id);
      },
    };
    await doings[kept]();
    await mum.syncs();
    await goBackAfter(async () => {
      await doings[lost]();
      await mum.syncs();
      // Makes a plan after the copy was taken, so the service loses it as well. The plan has to
      // name the volume in the end, not the single book.
      await mum.months.applyChanges(child, [], () => {});
      await dad.syncs();
    });
    await dad.syncs();
    await expectSame('family_books', 'plans');
    const { id } = (await mum.books.findBookByIsbn(single.isbn!))!;
    expect(await seen(mum, 'family_books')).toMatchObject([{ book_id: id }]);
    const { days } = (await mum.plans.getLatestPlan(child))!.plan;
    // The set folds the first book of all days into one entry. A single day that still named
    // another id would add a second.
    expect(new Set(days!.flatMap(({ books }) => books![0]!.book_id))).toEqual(new Set([id]));
  },
);

test.each(['mum', 'dad'] as const)(
  'Mum corrects a title twice, and the service loses both corrections: the latest holds, also if %s syncs first',
  async (first) => {
    const { id } = await mum.books.addLocalBook({ isbn: null, title: 'Oels' });
    await expectSame('family_books');
    // The typed book may have got another id from the service, so the id is read after the first
    // sync.
    const bookId = mum.sync.bookIdNow(id);
    const callIt = (title: string) =>
      mum.contributions.submitProposal(bookId, { values: { title } });
    // Between the two corrections Mum's phone syncs, and after both Dad's does. The service then
    // loses both, and has to learn from the phones which one was the last.
    await goBackAfter(async () => {
      await callIt('Owls');
      await mum.syncs();
      await callIt('Our owls');
      await dad.syncs();
    });
    const titles = async () =>
      Promise.all(
        [mum, dad].map(
          async (phone) => (await phone.rows.rowsOf('books', `id = '${bookId}'`))[0]?.title,
        ),
      );
    await { mum, dad }[first].syncs();
    await expectSame('family_books');
    expect(await titles()).toEqual(['Our owls', 'Our owls']);

    // A title that was given since then counts, even if a phone still sends an older one.
    await callIt('Eulen');
    // Marks the book as unsent, so that Dad's phone sends it again with the title it had before
    // the latest correction.
    await (await dad.db.getDb()).run('UPDATE books SET pending = 1 WHERE id = ?', [bookId]);
    await expectSame('family_books');
    expect(await titles()).toEqual(['Eulen', 'Eulen']);
  },
);

// The first value tells how far Mum's latest text had come when the service went back, and the
// second whose phone syncs first afterwards.
test.each([
  ['sent', 'mum'],
  ['sent', 'dad'],
  ['unsent', 'mum'],
  ['unsent', 'dad'],
  // Mum's phone has heard of the loss, but could not send again what was lost.
  ['written later', 'dad'],
] as const)('after a restore, the latest note holds (%s; %s syncs first)', async (state, first) => {
  const id = await dad.notes.addFamilyNote(idOf('ducks'), 'first', false);
  const writeLatest = () => mum.notes.updateFamilyNote(id, { body: 'latest' });
  await expectSame('family_notes');
  await goBackAfter(async () => {
    await dad.notes.updateFamilyNote(id, { body: 'earlier' });
    await dad.syncs();
    // Mum's phone gets the earlier text before she writes over it, so her text follows Dad's and
    // isn't a rival to it.
    await mum.syncs();
    if (state !== 'written later') await writeLatest();
    if (state === 'sent') await mum.syncs();
  });
  if (state === 'written later') {
    let asked = 0;
    // The first request is answered, and each later one fails. So Mum's phone learns that the
    // service has gone back, but can't send anything before she writes.
    service.between = async (_, answer) => ((asked += 1) > 1 ? answerOf(503) : answer());
    await mum.sync.syncFresh();
    service.between = null;
    await writeLatest();
  }
  await { mum, dad }[first].syncs();
  // If Dad's phone was first, it now passes twice before Mum's. His earlier text then gets every
  // chance to settle, and hers still has to win.
  await dad.syncs();
  await expectSame('family_notes');
  expect(await seen(dad, 'family_notes')).toMatchObject([{ body: 'latest' }]);
});
