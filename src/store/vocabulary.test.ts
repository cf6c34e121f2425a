/*
 * Runs the stores of marked words and of family notes against the local database and checks what
 * they list afterwards. The cases centre on two devices changing the same data: one word marked
 * twice, or a note edited after its deletion.
 */
import { resetLocalData } from './db';
import {
  addFamilyNote,
  deleteFamilyNote,
  listCoreadNotes,
  listFamilyNotes,
  updateFamilyNote,
} from './family-notes';
import { Gone } from './gone';
import {
  addFamilyVocab,
  countFamilyVocab,
  deleteFamilyVocab,
  getFamilyVocab,
  listFamilyVocab,
  updateFamilyVocab,
} from './vocabulary';
import { insert, rowsOf } from '../../tests/support/rows';

beforeEach(() => resetLocalData());

test('a word marked on two phones shows once, as it was marked last', async () => {
  const at = '2024-05-01 20:00:00';
  await insert(
    'family_vocab',
    { id: 'old', book_id: 'bear', word: 'Moon', created_at: at, senses: '{damaged', lang: 'fr' },
    { id: 'blank', book_id: 'bear', word: ' ', created_at: at },
  );
  // The new row is later than the one from 2024, so it hides `old`: `Moon` and `moon` count as one
  // word. The blank row is left out, and the blank sentence becomes null.
  const id = await addFamilyVocab('bear', ' moon ', '  ', { lang: 'en' });
  expect(await listFamilyVocab('bear')).toMatchObject([{ id, word: 'moon', sentence: null }]);
  await deleteFamilyVocab(id);
  // Deleting the shown copy brings the older `Moon` back, since duplicates are hidden on reading
  // and not removed.
  expect(await countFamilyVocab('bear')).toBe(1);
  expect(await getFamilyVocab('old')).toMatchObject({ lang: null, senses: null });

  const senses = [{ pos: 'n.', zh: '月亮', en: 'moon' }];
  await updateFamilyVocab('old', { senses, meaning_zh: '月亮', sentence: ' Good night. ' });
  expect(await getFamilyVocab('old')).toMatchObject({ senses, sentence: 'Good night.' });
  // An empty list clears the senses, while `meaning_zh`, absent from the patch, stays.
  await updateFamilyVocab('old', { senses: [] });
  expect(await getFamilyVocab('old')).toMatchObject({ senses: null, meaning_zh: '月亮' });
});

test('a child’s note becomes the family’s once and for all', async () => {
  const id = await addFamilyNote('bear', ' read it slowly ', false, 'mia');
  const kept = await addFamilyNote('bear', 'for all', true, null, true);
  expect(await rowsOf('family_notes')).toMatchObject([
    { body: 'read it slowly', private: null, child_id: 'mia' },
    { private: 0 },
  ]);
  await updateFamilyNote(id, { share: true, child_id: null });
  // Taking the share back has no effect: `private` stays 0, and only the body changes.
  await updateFamilyNote(id, { share: false, body: 'slowly' });
  expect((await listFamilyNotes('bear'))[1]).toMatchObject({
    id,
    private: 0,
    child_id: null,
    body: 'slowly',
  });
  expect((await listCoreadNotes('bear')).map((note) => note.id)).toEqual([kept]);
});

test('only new words for a note that the other parent has deleted meanwhile are kept, as a new one', async () => {
  const id = await addFamilyNote('bear', 'slowly', true, 'mia');
  await deleteFamilyNote(id);
  await expect(updateFamilyNote(id, { share: false })).rejects.toBeInstanceOf(Gone);
  // New text isn't lost with the deleted row: it goes into a row with a new id, which keeps the
  // child though the patch names only the body.
  await updateFamilyNote(id, { body: 'slowly, and twice' });
  const [kept, another] = await listFamilyNotes('bear');
  expect(kept).toMatchObject({ body: 'slowly, and twice', child_id: 'mia', show_in_coread: 1 });
  expect([kept!.id === id, another]).toEqual([false, undefined]);
});
