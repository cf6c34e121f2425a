import { type BuiltinCopy } from '@/api/wire/sync';
import { isInventedIsbn } from '@/lib/isbn';

import { currentBuiltinCopy, useBuiltinCopy } from './builtin-copy';

type Numbered = { isbn?: string | null } | null;

/**
 * What not every service can do for real books. A service that can't do something says so in `copy`.
 * For invented books it can do everything, so a family that has some is offered everything for these,
 * and where no `book` is given.
 */
function offersIn(copy: BuiltinCopy, book?: Numbered) {
  const hasInvented = copy.invented_books?.enabled === true;
  const isInvented = hasInvented && (!book || isInventedIsbn(book.isbn));
  const can = (name: string) => isInvented || copy[name]?.enabled !== false;
  return {
    /** Tells what books are like. */
    evaluates: can('evaluation'),
    /** Reads photographed covers and pages. Without a number, only the cover tells an invented book. */
    readsPhotos: can('photo_reading') || (hasInvented && !book?.isbn),
    /** Looks up the volumes of a box. */
    findsVolumes: can('volume_search'),
    /** Searches for books that nobody here knows yet. */
    searchesOutside: can('outside_search'),
  };
}

export type ServiceOffers = ReturnType<typeof offersIn>;

export const serviceOffers = (book?: Numbered) => offersIn(currentBuiltinCopy(), book);

export const useServiceOffers = (book?: Numbered) => offersIn(useBuiltinCopy(), book);
