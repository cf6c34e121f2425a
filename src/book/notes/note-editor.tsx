/*
 * Connects the 'note' sheet to the actions that save and delete. Saving hands `close` to saveNote,
 * which calls it after the store has succeeded, while deleting closes the sheet first and runs
 * removeNote from the callback.
 */
import { useBookPage, useSheet } from '../page/book-page';
import { removeNote, saveNote } from './note-actions';
import { NoteSheet } from './note-sheet';

/** Writes and changes the notes of the page's book. */
export function NoteEditor() {
  const { book, kids, access, run, uiLang } = useBookPage();
  const { visible, need: note = null, close } = useSheet('note');
  return (
    <NoteSheet
      visible={visible}
      uiLang={uiLang}
      bookTitle={book.title}
      note={note}
      kids={kids}
      privateNote={access.isChild}
      onCancel={() => close()}
      onSave={(body, inCoread, childId, share) =>
        run(saveNote, note, { body, inCoread, childId, share }, close)
      }
      onDelete={() => close(() => note && run(removeNote, note))}
    />
  );
}
