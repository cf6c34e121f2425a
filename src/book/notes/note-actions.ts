/*
 * Saves and deletes family notes for the book page. Both actions change the store first, then show
 * a receipt with the note's gist, and start a sync without waiting for it. If the store call
 * fails, neither the receipt nor the sync follows.
 */
import { noteGist } from '@/log/coread/notes/shown-notes';
import {
  addFamilyNote,
  changedInNote,
  deleteFamilyNote,
  type FamilyNote,
  updateFamilyNote,
} from '@/store/family-notes';
import { sync } from '@/sync';
import { isSure } from '@/ui/questions';

import { type BookPage } from '../page/book-page';
import { bookReceipt } from '../page/receipt';

/** The note's beginning, and whom it is about. */
function gistOf({ kids, t }: BookPage, body: string, childId: string | null): string {
  // Without a child, or with one who isn't among `kids`, this is undefined, and the filter below
  // drops it together with its separator.
  const kid = kids.find(({ id }) => id === childId);
  return [t.common.quoted(noteGist(body)), kid && t.notes.forKid(kid.name)]
    .filter(Boolean)
    .join(' · ');
}

interface NoteForm {
  body: string;
  inCoread: boolean;
  childId: string | null;
  share: boolean;
}

/** Saves a note. The sheet stays open until this has worked, so that nothing typed is lost. */
export async function saveNote(
  page: BookPage,
  note: FamilyNote | null,
  { body, inCoread, childId, share }: NoteForm,
  close: () => void,
): Promise<void> {
  const { id, t } = page;
  if (note) {
    const form = { body, child_id: childId, show_in_coread: inCoread };
    await updateFamilyNote(note.id, { ...changedInNote(note, form), share });
  } else {
    await addFamilyNote(id, body, inCoread, childId, share);
  }
  close();
  bookReceipt(page, share ? t.notes.sharedToast : t.notes.saved, {
    extra: gistOf(page, body, childId),
  });
  void sync();
}

export async function removeNote(page: BookPage, note: FamilyNote): Promise<void> {
  const { t } = page;
  const question = { title: t.notes.deleteAsk, label: t.common.del, kind: 'destructive' } as const;
  // A refusal ends here, before anything has changed. After the deletion, the receipt still reads
  // its text from the `note` object passed in.
  if (!(await isSure(question))) return;
  await deleteFamilyNote(note.id);
  bookReceipt(page, t.notes.deletedToast, { extra: gistOf(page, note.body, note.child_id) });
  void sync();
}
