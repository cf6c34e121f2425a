/*
 * Asks Open Library for a query and filters its finds in turn: by ISBN and audience, by title and
 * author against the catalogue's own matches, and by what is kept from this user. An empty list
 * means that there was nothing to find or to ask; null means that no answer came.
 */
import { type FoundBook } from '@/api/wire/books';
import { sameWork } from '@/lib/same-work';
import { searchWords, typedIsbn } from '@/lib/search-tokens';

import { type Member } from '../../core/callers';
import { type Service } from '../../core/service';
import { searchInTurn } from '../outside/open-library';
import { isKeptFrom, isVisible, searchCatalogue } from './search';
import { entryFor } from './search-with-model';

/**
 * The books that Open Library finds, without those that the catalogue has in any edition, or keeps from
 * this user. Null when Open Library doesn't answer.
 */
export async function searchRealBooks(
  service: Service,
  who: Member,
  query: string,
): Promise<FoundBook[] | null> {
  const { openLibrary: library } = service;
  if (!library || searchWords(query).length === 0) return [];
  const found = await searchInTurn(library, who.household, typedIsbn(query) ?? query);
  // The library may have begun to close during the wait, so this is checked afterwards. What it
  // found by then doesn't count as an answer.
  if (!found || library.closing.aborted) return null;
  const known = await searchCatalogue(service, who, query);
  return found
    .filter(({ isbn, audience }) => !audience && !isVisible(service, who, isbn))
    .filter(
      (book) =>
        !known.some((one) => sameWork(one.title, one.author ?? null, book.title, book.author)),
    )
    .filter((book) => {
      // The entry may be another edition with its own ISBN, so this also catches a book that is
      // kept back under a different number.
      const entry = entryFor(service, who, book);
      return !entry || !isKeptFrom(service, who, entry);
    })
    .map(({ work: _, ...book }) => ({ ...book, meta_source: 'openlibrary-search' }));
}
