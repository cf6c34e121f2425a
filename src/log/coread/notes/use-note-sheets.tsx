/*
 * Keeps track of which note sheet is open and carries out saving and deleting. The hook returns
 * functions that open the sheets together with the sheets themselves, which the caller has to
 * render for the functions to show anything. A change goes to the local store first, then a notice
 * is given, and then a sync is started.
 */
import { useState } from 'react';

import { isChildAccount } from '@/api/family-members';
import { useAction } from '@/lib/use-action';
import { isSure } from '@/ui/questions';
import {
  addFamilyNote,
  changedInNote,
  deleteFamilyNote,
  type FamilyNote,
  updateFamilyNote,
} from '@/store/family-notes';
import { sync } from '@/sync';

import { useSession } from '../session';
import { AddNoteSheet, type NoteDraft } from './add-note-sheet';
import { LevelsSheet, SourceSheet } from './help-sheets';
import { NotePager } from './note-pager';
import { noteGist, shownNotes } from './shown-notes';

/** The sheets that can be opened from the notes, and what their buttons do. */
export function useNoteSheets() {
  const session = useSession();
  const { t, access, bookId, added, child, tell } = session;
  const { isChild } = access;
  // Null means that the sheet is closed; an object whose `note` is null means that it is open for
  // a new note.
  const [writing, setWriting] = useState<{ note: FamilyNote | null } | null>(null);
  const [index, setIndex] = useState<number | null>(null);
  // One state serves both help sheets, so they can't be open together.
  const [help, setHelp] = useState<'levels' | 'source' | null>(null);
  const close = () => setHelp(null);
  const gist = (body: string) => t.common.quoted(noteGist(body));

  // Changes to the session and the sheet depend on `live()`; the write, the notice and the sync go
  // ahead without it.
  const save = useAction(async (live, draft: NoteDraft) => {
    const { body, childId, share, showFirst } = draft;
    const note = writing?.note;
    if (note) {
      const form = { body, child_id: childId, show_in_coread: showFirst };
      // Only what differs from the note as it was opened is written, so a change made elsewhere to
      // another field meanwhile is kept. `share` stands outside that comparison and is passed on
      // each time.
      await updateFamilyNote(note.id, { ...changedInNote(note, form), share });
      tell(share ? t.notes.sharedToast : t.notes.saved, gist(body));
    } else {
      const id = await addFamilyNote(bookId, body, !isChild && showFirst, childId, share);
      if (live()) session.noteAdded(id);
      tell(t.coread.noteSaved, gist(body));
    }
    // Comes after the write, so if that throws, the sheet stays open with what was typed.
    if (live()) setWriting(null);
    void sync();
  });

  // Nothing is touched until the question is answered with yes. The notice takes its words from
  // the note passed in, as the stored one has been deleted by then.
  const remove = useAction(async (_, note: FamilyNote) => {
    const asks = { title: t.notes.deleteAsk, label: t.common.del, kind: 'destructive' } as const;
    if (!(await isSure(asks))) return;
    await deleteFamilyNote(note.id);
    tell(t.notes.deletedToast, gist(note.body));
    void sync();
  });

  // `open` takes a place in the list from `shownNotes`, not an id, while `write` takes the note
  // itself.
  return {
    write: (note: FamilyNote | null) => setWriting({ note }),
    open: setIndex,
    showLevels: () => setHelp('levels'),
    showSource: () => setHelp('source'),
    sheets: (
      <>
        <AddNoteSheet
          visible={writing !== null}
          note={writing?.note ?? null}
          busy={save.busy}
          onClose={() => setWriting(null)}
          onSave={save.run}
        />
        <NotePager
          notes={shownNotes(session.notes, child?.id ?? null, added.notes)}
          index={index}
          // Parents can't change the notes that a child has written on its own device.
          canEdit={({ user_id }) => isChild || (access.perms.log && !isChildAccount(user_id))}
          onClose={() => setIndex(null)}
          onEdit={(note) => setWriting({ note })}
          onDelete={remove.run}
        />
        <LevelsSheet visible={help === 'levels'} onClose={close} />
        <SourceSheet visible={help === 'source'} onClose={close} />
      </>
    ),
  };
}

export type NoteSheets = ReturnType<typeof useNoteSheets>;
