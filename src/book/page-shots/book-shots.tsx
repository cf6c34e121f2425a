/*
 * Opens the photo layer for the purpose that the 'shots' sheet was given, and passes the photos to
 * a background job. The purpose sets the layer's variant, the most photos it takes and the flags
 * of the job.
 */
import { submitPageEvidenceInBackground } from '@/jobs/page-evidence';
import { PAGE_EVIDENCE_MAX_PAGES } from '@/jobs/page-photos';
import { shownTitle } from '@/strings/shown-title';

import { useBookPage, useSheet } from '../page/book-page';
import { PageShotsLayer } from './page-shots-layer';
import { CATALOG_MAX_SHOTS, MIN_PAGE_SHOTS, type SentQuad, type ShotsVariant } from './shots';

/** Collects photos of the book, and sends them to the service to be read. */
export function BookShots() {
  const { id, book } = useBookPage();
  const { visible, need, close } = useSheet('shots');
  const { purpose, box = false } = need;
  // `box` replaces the purpose as the variant, but the limit still follows `purpose`.
  const variant: ShotsVariant = box ? 'box' : purpose;
  const isCatalog = purpose === 'catalog';

  const send = (uris: string[], quads?: SentQuad[]) => {
    close();
    // One photo is enough for a catalog or for identifying; other purposes need MIN_PAGE_SHOTS.
    // With fewer, the layer has already closed and no job starts.
    const fewest = isCatalog || purpose === 'identify' ? 1 : MIN_PAGE_SHOTS;
    if (uris.length < fewest) return;
    submitPageEvidenceInBackground({
      bookId: id,
      title: shownTitle(book),
      uris,
      quads,
      identify: purpose === 'identify',
      catalog: isCatalog && !box,
      box: isCatalog && box,
    });
  };
  return (
    <PageShotsLayer
      bookId={id}
      visible={visible}
      max={isCatalog ? CATALOG_MAX_SHOTS : PAGE_EVIDENCE_MAX_PAGES}
      variant={variant}
      onCancel={() => close()}
      onSubmit={send}
    />
  );
}
