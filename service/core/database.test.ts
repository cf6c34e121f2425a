import { copyFileSync, mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import { openDatabase } from './database';

test('once it is closed, a copy of the file alone holds all that was written', () => {
  const folder = mkdtempSync(join(tmpdir(), 'database-'));
  const [file, copy] = [join(folder, 'books.db'), join(folder, 'copy.db')];
  const db = openDatabase(file);
  db.script('CREATE TABLE books (title TEXT)');
  db.run('INSERT INTO books VALUES (?)', 'Bear');
  db.close();
  copyFileSync(file, copy);
  const restored = openDatabase(copy);
  expect(restored.all('SELECT title FROM books')).toEqual([{ title: 'Bear' }]);
  restored.close();
});
