/*
 * Scans a set, sends its rows back as having left the shelf, and scans it again. One book left
 * earlier and for another reason than the rest, so it must be the one row that is still deleted.
 */
import { idOf } from '../catalogue/books';
import { testService } from '../test-client';

type Row = { id: string; book_id: string; rev: number; deleted: number };

test('a set comes back with what had left together with it, and without what was given away before', async () => {
  const service = await testService();
  const mum = await service.signIn('13800000001');
  const scan = async (): Promise<Row[]> => {
    await mum.post(`/books/${idOf('flaps')}/shelf`);
    return (await mum.sync({}, { since: 0 })).changes.family_books;
  };
  const given = idOf('flap-hat');
  // `client_rev` repeats the revision just received, so the phone's change builds on the current
  // row.
  const left = (await scan()).map((row) => ({
    ...row,
    client_rev: row.rev,
    deleted: 1,
    away_reason: row.book_id === given ? 'given' : 'returned',
    away_at: row.book_id === given ? '2026-02-01 10:00:00' : '2026-03-01 10:00:00',
  }));
  await mum.sync({ family_books: left });
  const away = (await scan()).filter(({ deleted }) => deleted);
  expect(away.map(({ book_id }) => book_id)).toEqual([given]);
  await service.close();
});
