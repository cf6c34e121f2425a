/*
 * Checks that `loadSession` gathers notes and words from the sets around a volume, not just from
 * the volume.
 */
import { resetLocalData } from '@/store/db';
import { addFamilyNote } from '@/store/family-notes';
import { addFamilyVocab } from '@/store/vocabulary';

import { insert, insertBooks } from '../../../tests/support/rows';
import { loadSession } from './load-session';

test('a volume is read with what the family keeps with its sets', async () => {
  await resetLocalData();
  // `moon` belongs to `set` as its parent and to `box` as a member. The note hangs on one and the
  // word on the other, so both links are tested.
  await insertBooks({ id: 'moon', kind: 'volume', parent_id: 'set' });
  await insert('set_members', { set_id: 'box', book_id: 'moon' });
  const notes = [{ id: await addFamilyNote('set', 'Do the voices', true) }];
  const words = [{ id: await addFamilyVocab('box', 'apple', null) }];
  expect(await loadSession('moon', null)).toMatchObject({ notes, words });
});
