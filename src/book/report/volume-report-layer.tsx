import { submitVolumeReport } from './volume-report-job';

import { useBookPage, useSheet } from '../page/book-page';
import { VolumeReportSheet } from './volume-report-sheet';

/** The sheet to report that the catalogue lists the wrong volumes for this set. */
export function VolumeReportLayer() {
  const { id, book, reloadVolumeReport } = useBookPage();
  const { visible, need, close } = useSheet('volumeReport');
  return (
    <VolumeReportSheet
      visible={visible}
      pending={need?.pending}
      onCancel={() => close()}
      onSubmit={async (kind, note, photos) => {
        await submitVolumeReport({ bookId: id, title: book.title, kind, note, photos });
        close();
        reloadVolumeReport();
      }}
    />
  );
}
