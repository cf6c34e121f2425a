/*
 * Checks how the form for a reading log becomes a patch, under the rights of a parent, of a child,
 * and of a child who may write logs by hand. Most cases go through `saved`, which fills the form
 * from one log, applies a change and returns the patch. The clock is set because the streak rule
 * depends on which day was yesterday.
 */
import { type FamilyMember } from '@/api/family-members';
import { type ListedLog } from '@/store/reading-logs';

import { setClock } from '../../../tests/support/clock';
import {
  changesOf,
  type EditRights,
  formOf,
  leavesStreak,
  type LogForm,
  patchOf,
  recentReaderNames,
} from './edit-rules';

/**
 * One member has a relation and signs with it; the other has none and signs with the display name.
 */
const members = [
  { id: 'mum', relation: 'Mum', display_name: 'Ann' },
  { id: 'dad', relation: null, display_name: 'Tom' },
] as FamilyMember[];
/**
 * The 33 seconds matter: the form knows only minutes, so they show where a time is rewritten and
 * where it is kept.
 */
const log = {
  id: 'l',
  book_id: 'vol1',
  book_kind: 'volume',
  book_parent_id: 'set',
  child_id: 'mia',
  user_id: 'mum',
  user_name: 'Mum',
  read_at: '2026-03-04 20:10:33',
  duration_min: 25,
  page_no: null,
  mode: null,
} as ListedLog;

const PARENT: EditRights = { isChild: false, manualLog: false, canEditReader: true };
const LOCKED: EditRights = { isChild: true, manualLog: false, canEditReader: false };
const CHILD: EditRights = { ...LOCKED, manualLog: true };

/**
 * hasVolumes is true throughout, so a volumeId of null means the whole set, not that the book
 * stays as it is.
 */
const saved = (change: Partial<LogForm>, rights = PARENT, of = log) =>
  patchOf({ ...formOf(of, members), ...change }, of, { ...rights, members, hasVolumes: true });

beforeEach(() => setClock('2026-03-06T09:00:00'));

test('an unchanged log stays what it was, to the minute', () => {
  expect(saved({})).toEqual({
    read_at: '2026-03-04 20:10:00',
    duration_min: 25,
    page_no: null,
    mode: null,
    child_id: 'mia',
  });
  // The patch says 20:10:00 and the log 20:10:33, but times are compared by the minute, so no
  // change is left.
  expect(changesOf(saved({}), log)).toEqual({});
  expect(changesOf(saved({ minutes: '30' }), log)).toEqual({ duration_min: 30 });
});

// Each row names only what differs from the patch of an unchanged form; the rights are a parent's
// unless given. Minutes above the limit are cut to it, as 2000 to 1440, while a page above its
// limit becomes null.
test.each<[string, Partial<LogForm>, object, (EditRights | undefined)?]>([
  ['too many minutes are a day', { minutes: '2000' }, { duration_min: 1440 }],
  ['0 minutes are none', { minutes: '0' }, { duration_min: null }],
  ['a page beyond any book is none', { page: '10000' }, { page_no: null }],
  ['the set itself', { volumeId: null }, { book_id: 'set' }],
  ['another volume', { volumeId: 'vol2' }, { book_id: 'vol2' }],
  ['a sibling’s', { childId: 'ben' }, { child_id: 'ben' }],
  ['another member', { reader: { memberId: 'dad' } }, { user_id: 'dad', user_name: 'Tom' }],
  ['somebody else', { reader: { name: ' Grandma ' } }, { user_name: 'Grandma' }],
  ['nobody’s name', { reader: { name: ' ' } }, {}],
  ['read alone', { mode: 'solo', reader: { name: 'Grandma' } }, { mode: 'solo' }],
  ['a child lowers the minutes', { minutes: '10' }, { duration_min: 10 }, LOCKED],
  ['a child cannot raise them', { minutes: '40' }, { duration_min: 25 }, LOCKED],
  ['nor clear them', { minutes: '', mode: 'solo', childId: 'ben' }, { duration_min: 25 }, LOCKED],
  ['a trusted child may clear them', { minutes: '' }, { duration_min: null }, CHILD],
  ['more minutes are a guess', { minutes: '26' }, { duration_min: 26, untimed: true }, CHILD],
])('%s', (_, change, patch, rights = PARENT) => {
  // A locked log keeps its own read_at, seconds included; the other rights give the time rounded
  // down to the minute.
  const kept = rights === LOCKED ? { read_at: log.read_at } : {};
  expect(saved(change, rights)).toEqual({ ...saved({}), ...kept, ...patch });
});

test('a time that a child has moved is a guess, too', () => {
  const moved = saved({ when: new Date(2026, 2, 4, 20, 11) }, CHILD);
  expect(moved).toMatchObject({ read_at: '2026-03-04 20:11:00', untimed: true });
  // The page was not measured, so changing it does not mark the log as untimed.
  expect(saved({ page: '7' }, CHILD)).not.toHaveProperty('untimed');
});

test('moving a log to before yesterday takes it out of the streak', () => {
  const on = (day: number) =>
    leavesStreak({ ...formOf(log, members), when: new Date(2026, 2, day) }, log);
  // Yesterday is the 5th. The 3rd lies before it; so does the 4th, but that is the log's own day,
  // so nothing moves.
  expect([on(3), on(4), on(5), on(6)]).toEqual([true, false, false, false]);
});

test('the form knows a member by the name that was typed', () => {
  const reader = (user_id: string | null, user_name: string | null) =>
    formOf({ ...log, user_id, user_name }, members).reader;
  // "Ann" counts as the member's own although she signs as "Mum". A foreign name such as "Nanny"
  // wins over the member's id.
  expect(reader('mum', 'Ann')).toEqual({ memberId: 'mum' });
  expect(reader('mum', null)).toEqual({ memberId: 'mum' });
  expect(reader('mum', 'Nanny')).toEqual({ name: 'Nanny' });
  expect(reader('gone', null)).toEqual({ name: '' });
});

test('names typed lately are offered, members’ own are not', () => {
  const names = ['Grandma', 'Mum', 'Grandma', 'Nanny', ' Aunt ', 'Coach', 'Neighbour'];
  const logs = names.map((user_name) => ({ user_name }));
  // The second "Grandma" and the member's "Mum" add nothing, "Aunt" is trimmed, and "Coach" is the
  // fourth name, so "Neighbour" is no longer reached.
  expect(recentReaderNames(logs, members)).toEqual(['Grandma', 'Nanny', 'Aunt', 'Coach']);
});
