import { type NamingPhoto, rememberNamingPhoto } from '@/jobs/naming-photos';

import { isBookishCode } from '../codes/codes';
import { openPageFrom } from '../visit/leave';
import { type Visit } from '../visit/visit';

interface Search {
  title?: string | null;
  /** The barcode that the found book is to carry. */
  isbn?: string | null;
  photo?: Partial<NamingPhoto>;
}

/** Opens the search by title. */
export function searchTitle(visit: Visit, { title, isbn, photo }: Search = {}): void {
  const scanIsbn = isbn && isBookishCode(isbn) ? isbn : null;
  if (scanIsbn && photo) rememberNamingPhoto(scanIsbn, photo);
  openPageFrom(visit, {
    pathname: '/book-search',
    params: { from: 'scan', ...(title && { q: title }), ...(scanIsbn && { scanIsbn }) },
  });
}
