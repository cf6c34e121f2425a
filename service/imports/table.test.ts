/*
 * Feeds `readTable` with texts, raw bytes and workbooks and compares the books that come out. The
 * first lists name their columns, the next ones hold bare barcodes, and then come refusals and the
 * marks for books that were read. The last test runs the other way round as well: it fills a shelf
 * through the service, exports it and reads the export back.
 */
import { utils, write } from '@e965/xlsx';

import { getBook } from '../books/catalogue';
import { idOf } from '../catalogue/books';
import { shelfTable } from '../export/shelf-table';
import { testService } from '../test-client';
import { readTable } from './table';

/**
 * Each string becomes one sheet, with a line for a row and a comma between cells, so no cell can
 * contain a comma. All cells are texts, even the ISBNs.
 */
const workbook = (...sheets: string[]): Buffer => {
  const book = utils.book_new();
  for (const sheet of sheets) {
    const rows = sheet.split('\n').map((row) => row.split(','));
    utils.book_append_sheet(book, utils.aoa_to_sheet(rows));
  }
  return write(book, { bookType: 'xlsx', type: 'buffer' });
};

// Each case has its name, the list and the expected books as "title isbn". Some sit close to a
// limit in `readTable`. The cut-off letter leaves one broken sign among 32 bytes beyond ASCII, and
// 32 / 15 allows two, so the text stays UTF-8. "REVOLUÇÃO" has two bytes that look like a Chinese
// sign, but they follow a capital and don't count. The 6000 ducks take 12001 lines, more than the
// 10000 books allowed but fewer than the 20000 rows. Of the sheets with columns of their own, the
// toys drop out because 6901 doesn't begin with 978 or 979.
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
  [
    'in traditional signs from Taiwan',
    Buffer.from('aed1a6570ac06ea46cb94cb0a8b8f4', 'hex'),
    ['鴨子過馬路'],
  ],
  [
    'from a Mac',
    Buffer.from('T\x92tulo\nAqu\x92 est\x87\nB\x8aren f\x9fr Zo\x8e', 'latin1'),
    ['Aquí está', 'Bären für Zoé'],
  ],
  [
    'with half a letter',
    Buffer.concat([Buffer.from('书名,作者\n小鸭子,小王').subarray(0, -1), Buffer.from('\n小熊,')]),
    ['小鸭子', '小熊'],
  ],
  ...'书　名|書名|Book Title|Titel|Buch|Buch-Titel|Titre|Título|*书名|📚 Title|书籍名称|绘本名|中文书名|Name'
    .split('|')
    .map((name): [string, string, string[]] => [
      `with "${name}"`,
      `ISBN,${name}\n,Ducks`,
      ['Ducks'],
    ]),
  ...[
    ['978-7-5332-5974-7：CNY32.80', '978-7-5332-5974-7'],
    ['9780140328721 (pbk.)', '9780140328721'],
    ['0140328726 / 9780140328721', '0140328726'],
  ].map(([cell, isbn]): [string, string, string[]] => [
    `with "${cell}"`,
    `Title,ISBN\nDucks,${cell}`,
    [`Ducks ${isbn}`],
  ]),
  ...['EAN', 'Barcode', '條碼'].map((name): [string, string, string[]] => [
    `with "${name}"`,
    `Title,${name}\nDucks,9787000000014`,
    ['Ducks 9787000000014'],
  ]),
  [
    'whose Chinese was lost in a Western Excel',
    'Title,ISBN\n???? 2,9787000000014\n????,',
    ['9787000000014', '????'],
  ],
  ['with a heading', 'Titles of class 3\nNo.,Author,Title\n1,Wu,Ducks', ['Ducks']],
  ['from a library', '索书号,条码,书名,ISBN\nI28,J01,Ducks,9787000000014', ['Ducks 9787000000014']],
  [
    'from a scanner, with prices',
    'Barcode Type,Barcode\nEAN_13,978014032872151299',
    ['9780140328721'],
  ],
  ['with noughts that Excel dropped', 'Title,ISBN\nDucks,399226907', ['Ducks 0399226907']],
  [
    'on several sheets',
    workbook('Our books', '书名,ISBN\nDucks,', '片名,导演\nDucks,Wu', '书名,ISBN,备注\nBears,,新'),
    ['Ducks', 'Bears'],
  ],
  [
    'on sheets with columns of their own',
    workbook(
      '书名,ISBN\nDucks,',
      'Title,Author,ISBN13\nBears,Wu,9787000000014',
      'Toy,条码\nCar,6901',
    ),
    ['Ducks', 'Bears 9787000000014'],
  ],
  [
    'with lines that name no book',
    `Title,Author\n${'Ducks,\n,Wu\n'.repeat(6000)}`,
    Array(6000).fill('Ducks'),
  ],
])('a list %s comes in whole', (_, list, books) => {
  // A book may lack its title or its ISBN, and `trim` removes the blank that is left over.
  const listed = readTable(Buffer.from(list)).map(({ title, isbn }) => `${title} ${isbn}`.trim());
  expect(listed).toEqual(books);
});

const [fox, moon, matilda] = ['9780140328721', '9780064430173', '9780142410370'];
// No line here names a column of titles. Numbers of ten digits are expected in their form of
// thirteen, and a number that was read twice comes in once. A misread one is kept as it stands:
// 9780064430172 should end in 3, but the user can still correct it if it isn't dropped.
test.each<[string, string | Buffer, string[]]>([
  ['one a line', `${fox}\r\n\r\n${moon}\r\n`, [fox, moon]],
  ['as UTF-16', Buffer.from(`${fox}\r\n${moon}`, 'utf16le'), [fox, moon]],
  ['below a heading', `Living room\n${fox}\n${moon}`, [fox, moon]],
  ['as they are printed', 'ISBN 978-0-14-032872-1\nISBN 0-06-443017-0', [fox, moon]],
  // Up to the hour, the digits of this time are a valid ISBN of ten digits.
  ['with their kind and time', `${fox},EAN_13,2026-01-02 18:11\n${moon},EAN_13,3`, [fox, moon]],
  [
    'with their kind, and a toy',
    `${fox},EAN_13\n5901234123457,EAN_13,2026-01-02 18:11\n${moon},EAN_13`,
    [fox, '5901234123457', moon],
  ],
  [
    'below their kind and a toy',
    `Barcode Type,Content\nEAN_13,5901234123457\nEAN_13,${fox}\nEAN_13,${moon}`,
    ['5901234123457', fox, moon],
  ],
  [
    'of ten digits with their time',
    '0140328726,2026-01-02 18:11\n0064430170,20260103',
    [fox, moon],
  ],
  ['in both lengths', `0140328726,${fox}\n${moon},0064430170\n0142410373`, [fox, moon, matilda]],
  ['below one that was misread', `9780064430172\n${fox}\n${moon}`, ['9780064430172', fox, moon]],
  ['with prices behind them', `${fox}51299\n${moon} 50799`, [fox, moon]],
  ['with other barcodes', `${fox}\n51299\n9784834000399\n1928771009001`, [fox, '9784834000399']],
  ['read twice', `${fox}\n${fox}\n${moon}`, [fox, moon]],
  ['in one line', `${fox} ${moon}`, [fox, moon]],
  [
    'among others',
    `${fox}\n9780064430172\nMatilda\n${moon}`,
    [fox, '9780064430172', 'Matilda', moon],
  ],
])('scanned ISBNs come in without names of columns, %s', (_, list, books) => {
  // Either field may hold the entry: "Matilda" has no number, and a scanned book has no title.
  expect(readTable(Buffer.from(list)).map(({ title, isbn }) => title || isbn)).toEqual(books);
});

// One valid number is not enough to make a list of ISBNs: of these four telephone numbers,
// 5551234568 passes the check for ten digits, since its weighted sum is 220 = 20 × 11.
test.each([
  [
    'titles, which only a named column brings in',
    `${fox},Fox\n${moon},Moon\n9780142410370,Matilda`,
  ],
  ['telephone numbers', '5551234567\n5551234568\n5551234569\n5551234570'],
])('a list without names of columns is refused if it has %s', (_, list) => {
  expect(() => readTable(Buffer.from(list))).toThrow('format');
});

// Each pair is the name of a column and what it says. "Lu" occurs as both, so the two must be
// recognised independently. A column that counts readings means yes from 1 on.
test.each([
  ['已讀', '是'],
  ['閱讀狀態', '已讀'],
  ['Gelesen', 'ja'],
  ['Status', 'gelesen'],
  ['Lu', 'oui'],
  ['Statut', 'Lu'],
  ['是否已读', '是'],
  ['阅读次数', '3'],
  ['Lesestatus', 'gelesen'],
  ['Read?', 'Y'],
  ['Read', '✔️'],
  ['Gelesen', 'WAHR'],
])('a book was read if "%s" says "%s", not if it says nothing', (column, said) => {
  // The empty cell of the second book must give false, although its column is known.
  const list = `Title,${column}\nDucks,${said}\nBears,`;
  expect(readTable(Buffer.from(list)).map(({ isRead }) => isRead)).toEqual([true, false]);
});

test('what earlier tables have in place of an unknown title is none', () => {
  const [{ title }] = readTable(Buffer.from(`Title,ISBN\nIdentifying,${fox}`));
  // The English placeholder becomes the Chinese one, so the exports in both languages can be
  // compared with the same rows below.
  expect(title).toBe('待识别');
});

test('the table that the app sends brings what is at home, and what was read', async () => {
  const service = await testService();
  const mum = await service.signIn('13800000001');
  const [train, moss] = [idOf('slow-train'), idOf('moss')];
  // This ISBN yields the book without a known title, the first row expected below.
  await mum.post('/books/scan', { isbn: '9799900000018' });
  // There are two ways to count as read: the train has reading logs, the moss only a fact from an
  // earlier list. The ducks were given away, so they must be missing from what is read back.
  const { family_id } = await mum.sync({
    family_books: [
      { id: 'read', book_id: train },
      { id: 'imported', book_id: moss },
      { id: 'given', book_id: idOf('ducks'), deleted: 1, away_reason: 'given' },
    ],
    family_book_facts: [{ id: 'before', book_id: moss, field: 'read_before', value: 'list' }],
    reading_logs: ['2026-03-01', '2026-03-02'].map((day) => ({
      id: day,
      book_id: train,
      read_at: `${day} 19:00:00`,
    })),
  });
  const { db } = service.service;
  const { title } = getBook(db, train)!;
  // Both tables are made before the service closes, since they are read from its database. Parsing
  // them needs only the bytes.
  const tables = [shelfTable(db, family_id, 'zh'), shelfTable(db, family_id, 'en')];
  await service.close();
  for (const { file } of tables) {
    expect(readTable(file)).toMatchObject([
      { title: '待识别', isRead: false },
      { title, isRead: true },
      { isRead: true },
    ]);
  }
});
