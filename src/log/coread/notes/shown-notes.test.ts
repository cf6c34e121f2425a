/*
 * Pins down which notes are shown, in what order, and how a long one is shortened.
 */
import { type FamilyNote } from '@/store/family-notes';

import { noteGist, shownNotes } from './shown-notes';

/**
 * Fills in just the fields that `shownNotes` reads, hence the cast.
 */
const note = (id: string, child_id: string | null = null, show_in_coread = 0) =>
  ({ id, child_id, show_in_coread }) as FamilyNote;

// For mia, `b` is dropped as ben's, while `new` stays although it is his, because it is from this
// sitting.
test('a reader sees what is for the child, this sitting’s notes first', () => {
  const notes = [note('new', 'ben'), note('b', 'ben'), note('all'), note('first', 'mia', 1)];
  const ids = (childId: string | null) => shownNotes(notes, childId, ['new']).map(({ id }) => id);
  expect(ids('mia')).toEqual(['new', 'first', 'all']);
  expect(ids(null)).toEqual(['new', 'first', 'b', 'all']);
});

// The bear takes two UTF-16 units, which makes 25 in all; a plain cut at 24 would split it.
test('a long note is told by its beginning', () => {
  expect(noteGist(` a \n ${'b'.repeat(22)}`)).toBe(`a ${'b'.repeat(22)}`);
  expect(noteGist('c'.repeat(25))).toBe(`${'c'.repeat(24)}…`);
  expect(noteGist(`${'c'.repeat(23)}🐻`)).toBe(`${'c'.repeat(23)}…`);
});
