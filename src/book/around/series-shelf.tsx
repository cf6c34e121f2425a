/*
 * Offers the books of a series for shelving in one go. The opener shows the sheet through the
 * page's sheets, and the component turns the loaded series into the sheet's items. Confirming
 * closes the sheet and hands the chosen ids to the batch job, together with the route of this
 * book's page.
 */
import { startBatchShelve } from '@/jobs/batch-shelving';

import { type BookPage, useBookPage, useSheet } from '../page/book-page';
import { loadAllSeries } from '../page/remote-facts';
import { SeriesShelfSheet } from './series-shelf-sheet';

export const loadSeries = ({ id }: BookPage): Promise<void> => loadAllSeries(id);

export function openSeriesShelf({ series, sheets, run }: BookPage): void {
  sheets.open('shelveSeries');
  // The sheet opens first, so the user sees it while the rest of a truncated series is loading.
  if (series?.truncated) run(loadSeries);
}

/** Puts several books of the series on the shelf. */
export function SeriesShelf() {
  const { id, series, isLoadingSeries, batchPending } = useBookPage();
  const { visible, close } = useSheet('shelveSeries');
  // A book in a batch that is still pending already counts as shelved, whatever the series says.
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
      loading={isLoadingSeries}
      onClose={() => close()}
      onConfirm={(ids) => {
        close();
        startBatchShelve(ids, `/book/${id}`);
      }}
    />
  );
}
