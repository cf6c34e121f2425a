import { SeriesShelfSheet } from '@/editing/series/series-shelf-sheet';
import { startBatchShelve } from '@/jobs/batch-shelving';
import { useAction } from '@/lib/use-action';
import { useOnOpen } from '@/lib/use-on-open';

import { useBookPage, useSheet } from '../page/book-page';
import { loadAllSeries } from '../page/remote-facts';

/** Puts several books of the series on the shelf; a list that was cut short is completed first. */
export function SeriesShelf() {
  const { id, series, batchPending } = useBookPage();
  const { visible, close } = useSheet('shelveSeries');
  const loadAll = useAction(() => loadAllSeries(id));
  useOnOpen(visible, () => {
    if (series?.truncated) loadAll.run();
  });
  const items = (series?.books ?? []).map((book) => ({
    id: book.id,
    title: book.title,
    cover_url: book.cover_url ?? null,
    onShelf: !!book.on_shelf || batchPending.has(book.id),
  }));
  return (
    <SeriesShelfSheet
      visible={visible}
      items={items}
      loading={loadAll.busy}
      onClose={() => close()}
      onConfirm={(bookIds) => {
        close();
        startBatchShelve(bookIds, `/book/${id}`);
      }}
    />
  );
}
