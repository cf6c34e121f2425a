/*
 * Joins the sheet for a content note to the outbox for reports, with the page's 'contentNote'
 * sheet state deciding when it shows.
 */
import { submitReport } from '@/jobs/report-outbox';

import { ContentNoteSheet } from '../content-note/content-note-sheet';
import { useBookPage, useSheet } from '../page/book-page';

/** Adds what other parents may want to know of the book. */
export function ContentNote() {
  const { id, book } = useBookPage();
  const { visible, close } = useSheet('contentNote');
  return (
    <ContentNoteSheet
      visible={visible}
      onCancel={() => close()}
      onSubmit={(contentNote, note) => {
        // The sheet closes first and the promise is not awaited, so sending does not hold up the
        // page.
        close();
        const report = { kind: 'report', reason: 'content_note', note, contentNote } as const;
        void submitReport(id, book.title, report);
      }}
    />
  );
}
