import { submitVolumeReport } from './volume-report-job';

import { useBookPage, useSheet } from '../page/book-page';
import { VolumeReportSheet } from './volume-report-sheet';

/** Reports that the set has other volumes. */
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
