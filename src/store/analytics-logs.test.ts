/*
 * Checks how reading logs are joined with the evaluations of their books, and how long the result
 * is kept. Rows are written into an emptied local database, then the list functions are called and
 * compared. The first test feeds in malformed values on purpose; the second counts queries through
 * a spy.
 */
import { listLogsForAnalytics, listShelfAbilityScores, parseAbilityScores } from './analytics-logs';
import { getDb, resetLocalData } from './db';
import { addReadingLog } from './reading-logs';
import { insert, insertBooks } from '../../tests/support/rows';

beforeEach(() => resetLocalData());
afterEach(() => jest.restoreAllMocks());

test('a log brings what the insights need of its book', async () => {
  await insertBooks(
    {
      id: 'bear',
      author: ' ',
      kind: 'volume',
      shelved: true,
      insight: {
        abilities: [
          { key: 'art', score: 5 },
          { key: 'rumour', score: 1 },
        ],
        themes: '友谊；勇气',
        translations: { en: { themes: ['friendship'] } },
        genres: ['poetry', 'rumour'],
        language_of_text: 'wordless',
        min_age: 3,
        max_age: 6,
      },
    },
    { id: 'moon', insight: { abilities: [], themes: 5, listen_age: { min: 6, max: 3 } } },
    { id: 'unjudged', insight: { abilities: [], evidence_level: 'none' } },
    { id: 'broken', title: 'The Snow Fox', insight: '{"abilities":[', shelved: true },
  );
  // The higher `rev` is inserted first and has the lower id, so taking simply the last row would
  // pick the wrong fact.
  const fact = { book_id: 'bear', field: 'text_form' };
  await insert(
    'family_book_facts',
    { ...fact, id: 'f1', value: 'added_text', rev: 7 },
    { ...fact, id: 'f2', value: 'wordless', rev: 4 },
  );
  const log = { child_id: 'mia', duration_min: 0 };
  // The rows stand out of order, as the result must be sorted by `read_at`. Log d has no row in
  // `books` and drops out.
  await insert(
    'reading_logs',
    { ...log, id: 'b', book_id: 'moon', read_at: '2024-05-02 20:00:00', mode: 'odd' },
    { ...log, id: 'a', book_id: 'bear', read_at: '2024-05-01T20:00:00', note: 'coread' },
    { ...log, id: 'c', book_id: 'broken', read_at: '2024-05-03 20:00:00' },
    { ...log, id: 'd', book_id: 'unknown', read_at: '2024-05-03 20:00:00' },
    { ...log, id: 'e', book_id: 'unjudged', read_at: '2024-05-04 20:00:00' },
  );
  const none = { language: 0, social: 0, science: 0, art: 0, health: 0, learning: 0 };
  // Bear's art score of 5 is cut to 3, and its one English theme is dropped because there are two
  // themes. Moon and unjudged both have an empty list of abilities, but `evidence_level` 'none'
  // keeps `abilities_na` false.
  expect(await listLogsForAnalytics('mia')).toMatchObject([
    {
      id: 'a',
      read_at: '2024-05-01 20:00:00',
      mode: 'together',
      duration_min: null,
      author: null,
      kind: 'volume',
      abilities: { ...none, art: 3 },
      genres: ['poetry'],
      themes: ['友谊', '勇气'],
      themes_en: [],
      language: 'en',
      listen_age: { min: 3, max: 6 },
    },
    { id: 'b', mode: null, abilities: null, abilities_na: true, themes: [], listen_age: null },
    { id: 'c', abilities: null, abilities_na: false, themes: [], language: 'en' },
    { id: 'e', abilities: null, abilities_na: false },
  ]);
  expect([...(await listShelfAbilityScores()).keys()]).toEqual(['bear']);
  // Scores that are no number or below zero become 0. The list isn't empty, so the result isn't
  // null.
  expect(parseAbilityScores('[{"key":"art","score":"x"},{"key":"social","score":-1}]')).toEqual(
    none,
  );
});

test('looks into the database only when something has changed', async () => {
  await insertBooks({ id: 'bear' });
  await addReadingLog('bear');
  const read = jest.spyOn(await getDb(), 'getAll');
  const [first] = await Promise.all([listLogsForAnalytics(), listLogsForAnalytics()]);
  // Callers own their list: spoiling this one must not change what the next call gets.
  first!.reverse().pop();
  expect(await listLogsForAnalytics()).toHaveLength(1);
  const reads = read.mock.calls.length;
  await addReadingLog('bear');
  expect(await listLogsForAnalytics()).toHaveLength(2);
  // Three calls made one load, so one more doubles the count. Had each call loaded, it would only
  // grow by a third.
  expect(read.mock.calls.length).toBe(reads * 2);

  await insertBooks({ id: 'moon' });
  read.mockRejectedValueOnce(new Error('busy'));
  await expect(listLogsForAnalytics()).rejects.toThrow('busy');
  // The rejected load must not be kept as the answer.
  expect(await listLogsForAnalytics()).toHaveLength(2);
});
