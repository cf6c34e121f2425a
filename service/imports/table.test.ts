import { utils, write } from '@e965/xlsx';

import { getBook } from '../books/catalogue';
import { idOf } from '../catalogue/books';
import { shelfTable } from '../export/shelf-table';
import { testService } from '../test-client';
import { readTable } from './table';

const workbook = (...sheets: string[]): Buffer => {
  const book = utils.book_new();
  for (const sheet of sheets) {
    const rows = sheet.split('\n').map((row) => row.split(','));
    utils.book_append_sheet(book, utils.aoa_to_sheet(rows));
  }
  return write(book, { bookType: 'xlsx', type: 'buffer' });
};

test.each<[string, string | Buffer, string[]]>([
  [
    'from a Western Windows',
    Buffer.from('Title,ISBN\nI Don\x92t Know,\nREVOLU\xc7\xc3O,', 'latin1'),
    ['I Don’t Know', 'REVOLUÇÃO'],
  ],
  [
    'in traditional signs from a Chinese Windows',
    Buffer.from('95f8c3fb0ad0a1cdf5d7d3c563ef77d0d08654', 'hex'),
    ['小王子與飛行員'],
  ],
  ...['书　名', '書名', 'Book Title', 'Titel', 'Titre', 'Título'].map(
    (name): [string, string, string[]] => [`with "${name}"`, `ISBN,${name}\n,Ducks`, ['Ducks']],
  ),
  ['with a heading', 'Titles of class 3\nNo.,Author,Title\n1,Wu,Ducks', ['Ducks']],
  ['from a library', '索书号,条码,书名,ISBN\nI28,J01,Ducks,9787000000014', ['Ducks 9787000000014']],
  ['with noughts that Excel dropped', 'Title,ISBN\nDucks,399226907', ['Ducks 0399226907']],
  [
    'on several sheets',
    workbook('Our books', '书名,ISBN\nDucks,', '片名,导演\nDucks,Wu', '书名,ISBN,备注\nBears,,新'),
    ['Ducks', 'Bears'],
  ],
  [
    'with lines that name no book',
    `Title,Author\n${'Ducks,\n,Wu\n'.repeat(6000)}`,
    Array(6000).fill('Ducks'),
  ],
])('a list %s comes in whole', (_, list, books) => {
  const listed = readTable(Buffer.from(list)).map(({ title, isbn }) => `${title} ${isbn}`.trim());
  expect(listed).toEqual(books);
});

test('the table that the app sends brings what is at home, and what was read', async () => {
  const service = await testService();
  const mum = await service.signIn('13800000001');
  const train = idOf('slow-train');
  await mum.post('/books/scan', { isbn: '9799900000018' });
  const { family_id } = await mum.sync({
    family_books: [
      { id: 'read', book_id: train },
      { id: 'given', book_id: idOf('ducks'), deleted: 1, away_reason: 'given' },
    ],
    reading_logs: ['2026-03-01', '2026-03-02'].map((day) => ({
      id: day,
      book_id: train,
      read_at: `${day} 19:00:00`,
    })),
  });
  const { db } = service.service;
  const { title } = getBook(db, train)!;
  const tables = [shelfTable(db, family_id, 'zh'), shelfTable(db, family_id, 'en')];
  await service.close();
  for (const { file } of tables) {
    expect(readTable(file)).toMatchObject([
      { title: '待识别', isRead: false },
      { title, isRead: true },
    ]);
  }
});
