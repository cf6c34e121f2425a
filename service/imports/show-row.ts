/*
 * Turns a stored line of an import into what the client gets. The columns that need no lookup are
 * copied first. Only lines in the state `check` or `expanded` go on to `question`, which picks by
 * the line's reason what the user has to compare: series, a found title, candidates or why the
 * book left the shelf.
 */
import { type ImportRow } from '@/api/wire/imports';

import { getBook } from '../books/catalogue';
import { bookBehind, booksByIsbn, cleanIsbn } from '../books/find-book';
import { lookUpIsbn } from '../books/identify/identify';
import { atHome, shelfRow } from '../books/shelf';
import { getRow, type Values, valuesOf } from '../core/rows';
import { type Service } from '../core/service';
import { isHomeNow, type Row, SERIES, seriesOf } from './rows';
import { type FindSeries } from './series';

/** Why a book isn't on the shelf any more, and who had lent it, if anybody. */
function awayFacts({ db }: Service, familyId: string, bookId: string): Partial<ImportRow> {
  // Each lookup may find nothing. Then the empty object stands in, so `away_reason` is undefined
  // and `lender` is null.
  const row = shelfRow(db, familyId, bookId);
  const { away_reason, location_id }: Values = row ? valuesOf(row) : {};
  const place =
    typeof location_id === 'string' && getRow(db, familyId, 'book_locations', location_id);
  const { kind, name }: Values = place ? valuesOf(place) : {};
  return {
    away_reason: away_reason as ImportRow['away_reason'],
    lender: kind === 'lender' ? String(name) : null,
  };
}

/** What the user needs to see to decide about a line. */
function question(service: Service, familyId: string, row: Row, find: FindSeries) {
  if (SERIES.has(row.reason ?? '')) {
    // The position falls back from volume to series number to the place in the list, counted from
    // 1: a third member without either number gets 3.
    const series = seriesOf(service, familyId, row, find).map(({ id, title, members }) => ({
      series_id: id,
      title,
      members: members.map((book, at) => ({
        pos: book.volume_no ?? book.series_no ?? at + 1,
        title: book.title,
        isbn: book.isbn,
        cover_url: book.cover_url,
        home: atHome(service, familyId, book.id),
        in_library: true,
      })),
    }));
    return { series };
  }
  const isbn = cleanIsbn(row.isbn ?? '');
  if (row.reason === 'found') {
    const told = lookUpIsbn(service, { isbn, printed_isbn: null })?.told;
    return { found: told ? { title: told.title, cover_url: null } : null };
  }
  if (row.reason === 'ambiguous') {
    const books = booksByIsbn(service, familyId, isbn ?? '');
    return { candidates: books.map(({ id, title, cover_url }) => ({ id, title, cover_url })) };
  }
  // With any other reason, only a line that already has a book gets facts.
  return row.book_id ? awayFacts(service, familyId, row.book_id) : {};
}

/** A line of an imported list as the user sees it. */
export function showRow(service: Service, familyId: string, row: Row, find: FindSeries): ImportRow {
  const { id, row_no, state, reason, title, isbn, book_id, children } = row;
  const listed = { id, row_no, state, reason, title, isbn };
  const book = book_id && getBook(service.db, bookBehind(service, familyId, book_id));
  // The spread of `question` must stay last, since its `found` replaces the null above. Spreading
  // null adds nothing.
  return {
    ...listed,
    book: book ? { title: book.title, cover_url: book.cover_url } : null,
    found: null,
    on_shelf_now: state === 'failed' && isHomeNow(service, familyId, row),
    children: children ? JSON.parse(children) : undefined,
    ...(state === 'check' || state === 'expanded' ? question(service, familyId, row, find) : null),
  };
}
