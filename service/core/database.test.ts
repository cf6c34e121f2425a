import { copyFileSync, mkdtempSync, readdirSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import { openDatabase } from './database';

const newFolder = () => mkdtempSync(join(tmpdir(), 'database-'));

test('once it is closed, a copy of the file alone holds all that was written', () => {
  const folder = newFolder();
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

test('an hour after a photo was deleted, none of the files holds it', () => {
  jest.useFakeTimers();
  const folder = newFolder();
  const photo = 'A child on a swing. '.repeat(5000);
  const isThere = () =>
    readdirSync(folder).some((name) =>
      readFileSync(join(folder, name)).includes(photo.slice(0, 99)),
    );
  const db = openDatabase(join(folder, 'books.db'));
  db.script('CREATE TABLE photos (bytes BLOB)');
  db.run('INSERT INTO photos VALUES (?)', photo);
  jest.advanceTimersByTime(3_600_000);
  expect(isThere()).toBe(true);

  db.run('DELETE FROM photos');
  jest.advanceTimersByTime(3_600_000);
  expect(isThere()).toBe(false);
  db.close();
  jest.useRealTimers();
});
