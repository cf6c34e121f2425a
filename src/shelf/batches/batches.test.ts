/*
 * Follows the news of a child's shelving from the queue on the child's phone to the messages on a
 * parent's. The first group drives the queue and the visits of the scanner, the second hands
 * finished batches to `adoptChildShelfBatches` and compares the messages, and the last test joins
 * both ends through a test service. The groups work on one local database, which is reset and
 * filled again before each test.
 */
import { setCachedChildId } from '@/api/access';
import { tellLocalScopeWiped } from '@/lib/scope';
import { setBookLocation } from '@/store/book-places';
import { getDb, resetLocalData } from '@/store/db';
import { kvGet, kvSet } from '@/store/kv';
import { bringHome } from '@/store/set-shelving';
import { ensureOnShelf, takeOffShelf } from '@/store/shelf';
import { strings } from '@/strings';

import { insertBook } from '../../../service/books/catalogue';
import { openPhone } from '../../../tests/support/phone';
import { insert, insertBooks } from '../../../tests/support/rows';
import { serviceForTest } from '../../../tests/support/service';
import { told } from '../../../tests/support/told';
import { loadShelfBatch } from './batch-rows';
import {
  ackShelfBatches,
  beginShelfSession,
  endShelfSession,
  noteChildShelfAdds,
  noteInSession,
  pendingShelfBatches,
  rekeyShelfBatches,
} from './outgoing';
import { adoptChildShelfBatches } from './received';

const t = strings('zh');
/**
 * Leaves out the batch ids, which are new each time. Batches of a visit that is still open don't
 * appear.
 */
const waiting = async () => (await pendingShelfBatches()).map((batch) => batch.book_ids);

// `old` is on the shelf from the start, while `a`, `b` and `c` are merely known. The cached child
// id makes this a child's phone; without it, nothing would be queued.
beforeEach(async () => {
  await resetLocalData();
  await insertBooks({ id: 'old', shelved: true }, ...['a', 'b', 'c'].map((id) => ({ id })));
  await setCachedChildId('mia');
});

describe('what a child shelves', () => {
  test('waits for the sync, whoever changes the queue meanwhile', async () => {
    await Promise.all([noteChildShelfAdds(['a', 'a', '']), noteChildShelfAdds(['b'])]);
    const sent = await pendingShelfBatches();
    const remaps = [
      { from: 'c', to: 'x' },
      { from: 'x', to: 'y' },
    ];
    // The three changes run one after another. The acknowledgement removes the two batches in
    // `sent` but not the one added just now. In that one, `c` leads through `x` to `y`, which is
    // there already, so a single `y` remains.
    await Promise.all([
      noteChildShelfAdds(['c', 'y']),
      ackShelfBatches(sent),
      rekeyShelfBatches(remaps),
    ]);
    expect(await waiting()).toEqual([['y']]);
    // With the batch of `y`, this makes 22. The queue keeps the last 20, so `y` and `0` drop out
    // and `1` comes first.
    for (let n = 0; n < 21; n += 1) await noteChildShelfAdds([`${n}`]);
    expect([(await waiting()).length, (await waiting())[0]]).toEqual([20, ['1']]);
  });

  test('is nobody’s news on a parent’s phone', async () => {
    await setCachedChildId(null);
    await noteChildShelfAdds(['a']);
    expect([await waiting(), await beginShelfSession()]).toEqual([[], null]);
  });

  test('during a visit of the camera page is told together, also when the page closes early', async () => {
    // Not awaited, because the page may close before the visit has begun. `endShelfSession`
    // accepts the promise.
    const visit = beginShelfSession();
    // The page closes at once, while a last book is still being added.
    const lastBook = visit.then(async () => {
      await ensureOnShelf('a');
      // During a visit this goes on to `noteInSession`, which stores the batch in the background.
      // `waiting` takes its turn behind that write, so the `kvGet` after it finds the batch.
      await noteChildShelfAdds(['a']);
      // `b` is off the shelf again when the visit ends, and `old` stood there before it, so
      // neither is told.
      await ensureOnShelf('b');
      await takeOffShelf('b');
      await ensureOnShelf('old');
      // The app might end here: the next start would send what is stored.
      expect([await waiting(), await kvGet('child_shelf_out')]).toEqual([
        [],
        expect.stringContaining('"book_ids":["a"]'),
      ]);
      // A sync brings a book that a parent has scanned, and the child moves it. The parents needn't
      // hear of that. But they hear of `late`, whose shelf row hasn't come from the service yet.
      await insert('family_books', { id: 'theirs', book_id: 'parents', rev: 7 });
      // The move leaves the row unsent, but it has a revision from the service and so doesn't
      // count as made on this phone.
      await setBookLocation('parents', 'hall');
      noteInSession('late');
    });
    expect(await endShelfSession(visit, lastBook)).toBe(true);
    expect(await waiting()).toEqual([['a', 'late']]);

    // After the visit, a new book isn't held back.
    await noteChildShelfAdds(['c']);
    expect(await waiting()).toEqual([['a', 'late'], ['c']]);
    // What the first visit shelved now belongs to the state before this one, so it isn't told a
    // second time.
    expect(await endShelfSession(await beginShelfSession())).toBe(false);
  });

  test.each([
    ['that had left, too', 1, ['box', 'v1']],
    ['that stood there empty', 0, ['v1']],
  ])('is also what comes back with a box %s', async (_, deleted, told) => {
    await insertBooks({ id: 'box', kind: 'set' }, { id: 'v1', kind: 'volume', parent_id: 'box' });
    // `v1` has left in both cases. The box has left in the first and stands on the shelf in the
    // second.
    for (const [book_id, left] of Object.entries({ box: deleted, v1: 1 })) {
      const away_reason = left ? 'returned' : null;
      await insert('family_books', { id: book_id, book_id, deleted: left, away_reason, rev: 7 });
    }
    const visit = await beginShelfSession();
    await bringHome('box');
    // For the empty box `isNew` is false, yet the visit accepts it because it was there before. It
    // isn't news itself, but it leads to `v1`.
    noteInSession('box', deleted === 1);
    // A sync has sent these rows during the visit.
    await (await getDb()).run('UPDATE family_books SET dirty = 0');
    // With no unsent rows left, `v1` can be found only through the rows that `shelfRowsOf` returns
    // for the box.
    await endShelfSession(visit);
    expect(await waiting()).toEqual([told]);
  });

  test('is not told to another family', async () => {
    const visit = await beginShelfSession();
    // The wipe closes all open visits. Ending this one then leaves the queue alone and returns
    // false, although `a` was shelved after it began.
    tellLocalScopeWiped();
    await ensureOnShelf('a');
    expect([await endShelfSession(visit), await waiting()]).toEqual([false, []]);
  });
});

describe('what the parents hear of it', () => {
  const batch = (id: string, ...book_ids: string[]) => ({
    id,
    book_ids,
    child_id: 'mia',
    created_at: '2026-03-01 10:00:00',
  });
  const announce = { announce: true };
  const { childShelfAdded, childShelfAddedBorrowed, childShelfAddedDetail } = t.capsule;

  beforeEach(async () => {
    await insert('children', { id: 'mia', name: 'Mia' });
    await insert('book_locations', { id: 'library', kind: 'lender', name: 'Library' });
    await insertBooks(
      { id: 'set', kind: 'set', shelved: true },
      { id: 'v1', kind: 'volume', parent_id: 'set', shelved: true },
      // In a gift box lie books that are also sold by themselves.
      { id: 'gift' },
    );
    await insert('family_books', { id: 'g', book_id: 'gift', set_id: 'set' });
    await insert('family_books', { id: 's', book_id: 'b', location_id: 'library' });
    await told();
  });

  test('a set stands for its books, and nothing is told twice', async () => {
    // In the first batch `set` covers `v1` and `gift`, which makes one book. The second has two,
    // one of them borrowed. `a` isn't on the shelf, and `old` in the fourth was told with the
    // second, so those two batches give no message.
    const batches = [batch('1', 'set', 'v1', 'gift'), batch('2', 'b', 'old'), batch('3', 'a')];
    const adopt = () => adoptChildShelfBatches([...batches, batch('4', 'old')], announce);
    // Two pages of one sync bring the same batches at the same time.
    await Promise.all([adopt(), adopt()]);
    expect(await told()).toEqual([
      [childShelfAdded('Mia', 1), childShelfAddedDetail, '/shelf-batch/1'],
      [childShelfAdded('Mia', 2), childShelfAddedBorrowed(1, 'Library', false), '/shelf-batch/2'],
    ]);
    // Undefined means that a sync brought no batches. Those stored before can still be opened, as
    // the rows below show.
    await adoptChildShelfBatches(undefined, announce);
    const rows = async (id: string) =>
      (await loadShelfBatch(id))?.rows.map(({ book, onShelf, lender }) => [
        book.id,
        onShelf,
        lender,
      ]);
    // Batch 3 can be opened though it was never announced, and its row says that `a` is off the
    // shelf. For an unknown id, `loadShelfBatch` gives null, which `?.` turns into undefined.
    expect([await rows('1'), await rows('2'), await rows('3'), await rows('gone')]).toEqual([
      [['set', true, null]],
      [
        ['b', true, 'Library'],
        ['old', true, null],
      ],
      [['a', false, null]],
      undefined,
    ]);
  });

  test('of books that a child took off the shelf, those that are still away are named', async () => {
    const off = (id: string, ...books: string[]) => ({ ...batch(id, ...books), left: true });
    for (const id of ['set', 'b']) await takeOffShelf(id);
    const together = off('1', 'set', 'v1', 'old');
    await adoptChildShelfBatches([together], announce);
    // Taken off one by one, from the books' own pages.
    const singly = ['set', 'a', 'old', 'b'].map((book) => off(book, book));
    // The batches of one sync become one message. `a` was never on the shelf and `old` is still
    // there, which leaves `set` and `b`. `together` returns under an id that is known by now and
    // adds nothing.
    await adoptChildShelfBatches([...singly, together], announce);
    const { childShelfLeft } = t.capsule;
    expect(await told()).toEqual([
      [childShelfLeft('Mia', 1), '《set》', '/book/set'],
      [childShelfLeft('Mia', 2), '《set》、《b》', '/(tabs)?filter=away'],
    ]);
  });

  test('a new phone’s first sync tells nothing, and what is stored badly does no harm', async () => {
    await kvSet('child_shelf_batches_seen', '{');
    // `old` is on the shelf and would be worth a message. This silent adoption marks the batch as
    // seen, which keeps the next call quiet.
    await adoptChildShelfBatches([batch('1', 'old')], { announce: false });
    await adoptChildShelfBatches([batch('1', 'old')], announce);
    expect(await told()).toEqual([]);
  });
});

test('what a child shelves on its own phone reaches the parents, who may correct it', async () => {
  const service = await serviceForTest();
  const real = { meta_source: 'openlibrary', title: 'Owls' };
  const { id } = insertBook(service.service, real);
  const [mum, tablet] = [await openPhone(service), await openPhone(service)];
  // The sync reaches the batch functions through slots, which the test has to fill for each phone
  // itself.
  for (const { sync, childAdds, childNews } of [mum, tablet]) {
    sync.shelfBatchSlots.pendingShelfBatches.fill(childAdds.pendingShelfBatches);
    sync.shelfBatchSlots.ackShelfBatches.fill(childAdds.ackShelfBatches);
    sync.shelfBatchSlots.adoptChildShelfBatches.fill(childNews.adoptChildShelfBatches);
  }
  await mum.signIn('13800000001');
  const child = await mum.children.upsertChild({ name: 'Mia', birthday: '2018-02-02' });
  await mum.syncs();
  await mum.family.agreeChildDeviceConsent(child, '2026-11-05');
  const { code } = await mum.family.createChildPairCode(child);
  await tablet.session.pairChildDevice(code);
  await tablet.syncs();

  await tablet.shelf.ensureOnShelf(id);
  await tablet.childAdds.noteChildShelfAdds([id]);
  await tablet.syncs();
  // An empty queue shows that the sync has sent the batch and acknowledged it.
  expect(await tablet.childAdds.pendingShelfBatches()).toEqual([]);
  await mum.syncs();
  await mum.sync.syncFresh();
  expect(mum.told()).toContain(t.capsule.childShelfAdded('Mia', 1));

  await mum.contributions.submitProposal(id, { values: { title: 'Our owls' } });
  await mum.syncs();
  const { inbox } = mum.capsule.getCapsuleState();
  // Entries with another route, or none, yield an empty list and drop out, so the first id left is
  // that of the batch.
  const [batchId] = inbox.flatMap(({ route }) => route?.split('/shelf-batch/')[1] ?? []);
  const { book_ids } = (await mum.childNews.getCachedShelfBatch(batchId!))!;
  // The correction may have given the book another id, so the comparison uses the one that is
  // valid now.
  expect((await mum.childNews.countShelfBatch(book_ids)).ids).toEqual([mum.sync.bookIdNow(id)]);

  // The tablet has to sync first, so that `bookIdNow` knows of a changed id before the book is
  // marked as away.
  await tablet.syncs();
  await tablet.away.markAway(tablet.sync.bookIdNow(id), 'given');
  await tablet.syncs();
  await mum.syncs();
  await mum.sync.syncFresh();
  expect(mum.told()).toContain(t.capsule.childShelfLeft('Mia', 1));
  mum.close();
  tablet.close();
  await service.close();
});
