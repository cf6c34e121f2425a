/*
 * Checks that `upgrade` gives existing rows a missing column with its default, and rebuilds an
 * index that kept its name but covers another column.
 */
import { openDatabase } from './database';
import { upgrade } from './upgrade';

test('an older data file keeps what it holds, with the columns and indexes of today', () => {
  const db = openDatabase(':memory:');
  db.script(`
    CREATE TABLE notes (id TEXT PRIMARY KEY);
    CREATE INDEX notes_mood ON notes (id);
    INSERT INTO notes VALUES ('one');
  `);
  const schema = `
    CREATE TABLE IF NOT EXISTS notes (id TEXT PRIMARY KEY, mood TEXT NOT NULL DEFAULT 'calm');
    CREATE INDEX IF NOT EXISTS notes_mood ON notes (mood);
  `;
  upgrade(db, schema);
  // The second run finds the column already there; adding it again would fail.
  upgrade(db, schema);
  expect(db.all('SELECT * FROM notes')).toEqual([{ id: 'one', mood: 'calm' }]);
  expect(db.all(`SELECT name FROM pragma_index_info('notes_mood')`)).toEqual([{ name: 'mood' }]);
  db.close();
});
