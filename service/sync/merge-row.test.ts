/*
 * Checks `mergeRow` on states made by hand, without a service or a database. Each case gives what
 * the phone knew, what it sent and what the family has by now, and the row that should come out.
 * Most use the columns of a shelved book, where the reason for its absence and the day belong
 * together.
 */
import { mergeRow, type State } from './merge-row';
import { TABLES } from './tables';

/**
 * Phones send whole rows with null for what is missing, so the columns are spelled out. Only a
 * null counts as emptied in `isChanged`; a column left out wouldn't be a change at all.
 */
const NOWHERE = { note: null, location_id: null, away_reason: null, away_at: null };

const live = (values = {}): State => ({ deleted: false, values: { ...NOWHERE, ...values } });
const gone = (values = {}): State => ({ ...live(values), deleted: true });
/**
 * `given` and `sold` differ in both reason and day, so a mixture of the two would show. A phone
 * that changes only the reason to sold still gets its own day, 1 March, and not the stored 2
 * March.
 */
const given = { away_reason: 'given', away_at: '2026-03-01 10:00:00' };
const sold = { away_reason: 'sold', away_at: '2026-03-02 10:00:00' };

/**
 * A null `known` is a row the phone never had from the service, and a null `stored` one the family
 * doesn't have. A null `now` means that nothing is to be written.
 */
type Case = [
  what: string,
  known: State | null,
  sent: State,
  stored: State | null,
  now: State | null,
];

// In “emptied here, written anew there”, the phone knew place x and sends null, while the family
// has y by now. So y stays, and only the note is taken. When a deleted row comes back, though,
// reason and day are taken from the phone even if it emptied them.
test.each<Case>([
  ['a new book', null, live({ note: 'a' }), null, live({ note: 'a' })],
  [
    'two columns, changed by two',
    live(),
    live({ note: 'a' }),
    live({ location_id: 'x' }),
    live({ note: 'a', location_id: 'x' }),
  ],
  [
    'one column, changed by two: the later one counts',
    live(),
    live({ note: 'a' }),
    live({ note: 'b' }),
    live({ note: 'a' }),
  ],
  [
    'an emptied column',
    live({ note: 'a' }),
    live(),
    live({ note: 'a', location_id: 'x' }),
    live({ location_id: 'x' }),
  ],
  [
    'emptied here, written anew there',
    live({ location_id: 'x' }),
    live({ note: 'a' }),
    live({ location_id: 'y' }),
    live({ note: 'a', location_id: 'y' }),
  ],
  [
    'a reason emptied here, and given anew there without its day',
    gone(given),
    gone(),
    gone({ away_reason: 'sold' }),
    null,
  ],
  [
    'a reason emptied here, and changed there for the same day',
    gone(given),
    gone(),
    gone({ ...given, away_reason: 'sold' }),
    null,
  ],
  ['a push that came before', live({ note: 'a' }), live({ note: 'a' }), live({ note: 'b' }), null],
  [
    'a reason without its day',
    gone(given),
    gone({ ...given, away_reason: 'sold' }),
    gone(sold),
    gone({ ...given, away_reason: 'sold' }),
  ],
  [
    'deleted here, changed there',
    live(),
    gone(given),
    live({ note: 'b' }),
    gone({ ...given, note: 'b' }),
  ],
  ['deleted here, given away there', live(), gone(), gone(given), gone(given)],
  [
    'changed here, deleted there',
    live(),
    live({ note: 'a' }),
    gone(given),
    gone({ ...given, note: 'a' }),
  ],
  ['put back in full knowledge', gone(given), live(), gone(given), live()],
  [
    'put back here, changed there',
    gone({ ...given, note: 'a' }),
    live({ note: 'a' }),
    gone({ ...sold, note: 'b', location_id: 'x' }),
    live({ note: 'b', location_id: 'x' }),
  ],
  [
    'put back here and there',
    gone({ ...given, location_id: 'x' }),
    live({ location_id: 'x' }),
    live({ note: 'a', location_id: 'y' }),
    live({ note: 'a', location_id: 'y' }),
  ],
  ['gone as before, and back by now', gone({ note: 'a' }), gone(), live({ note: 'a' }), null],
  [
    'the family has the book already',
    null,
    live({ note: 'a' }),
    live({ note: 'b', location_id: 'x' }),
    live({ note: 'a', location_id: 'x' }),
  ],
  [
    'the family has given the book away',
    null,
    live({ location_id: 'x' }),
    gone({ ...given, note: 'a', location_id: 'y' }),
    live({ note: 'a', location_id: 'x' }),
  ],
  [
    'a borrowed copy went back, and a phone that never knew of it has the family’s own one',
    null,
    live(),
    gone({ ...given, away_reason: 'returned', location_id: 'library' }),
    live(),
  ],
  ['a row that no merge has kept, unchanged', live(), live(), null, null],
  ['a row that no merge has kept, emptied', live({ note: 'a' }), live(), null, live()],
])('%s', (_, known, sent, stored, now) => {
  expect(mergeRow(TABLES.family_books!, { known, sent, stored })).toEqual(now);
});

test('a plan is the service’s: its phone says only that it has ended', () => {
  // The two plans differ only in `content`, and what is known equals what is stored. A column that
  // phones may change would take the sent text here, but a plan's content isn't theirs to change.
  const [zh, en] = ['睡前', 'Bedtime'].map((tips) => ({
    deleted: false,
    values: { content: { tips } },
  }));
  expect(mergeRow(TABLES.plans!, { known: zh!, sent: en!, stored: zh! })).toBeNull();
});
