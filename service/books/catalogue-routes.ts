import {
  type BookEdition,
  type BookPreview,
  type BookSeries,
  type CommunityStats,
  type ShareSignature,
} from '@/api/wire/books';
import { searchForm } from '@/lib/search-tokens';
import { notForKids } from '@/lib/text-form';
import { type WishEditionHint } from '@/store/wish-editions';

import { type Callers, type Member } from '../core/callers';
import { missing } from '../core/refusal';
import { EVERYBODY, liveRows } from '../core/rows';
import { type Service } from '../core/service';
import { sign } from '../core/signature';
import { type Book, HERE, insightIn, isInvented, wireBook } from './catalogue';
import { communityOf } from './community';
import { statusOf } from './evaluation/evaluation';
import { sameWorks } from './same-title';
import { meanings } from './search/search';
import { homeCover, onShelf, theBook, wasRead } from './shelf';
import { spokenOf } from './search/spoken-of';

const FEW = 12;

/** Finds what has to do with a book, such as its other editions and its series. */
export function catalogueRoutes({ member, reader }: Callers, service: Service): void {
  const { db } = service;
  const books = (where: string, who: Member, ...values: (string | number)[]) =>
    db.all<Book>(`SELECT * FROM books WHERE ${HERE} AND ${where}`, who.familyId, ...values);
  const brief = (who: Member, book: Book) => ({
    id: book.id,
    title: book.title,
    author: book.author,
    publisher: book.publisher,
    isbn: book.isbn,
    cover_url: homeCover(service, who.familyId, book.id) ?? book.cover_url,
    on_shelf: onShelf(db, who.familyId, book.id),
  });
  /**
   * Editions of one book have the same `work`. Invented books have it from the catalogue. Real books
   * only get one when a family names a scanned book as another edition, so they are compared by title
   * and author, too.
   */
  const editionsOf = (who: Member, book: Book) => {
    const named = book.work ? books('work = ? AND id <> ?', who, book.work, book.id) : [];
    const titled = isInvented(book) && book.work ? [] : sameWorks(db, who.familyId, book);
    return [...named, ...titled.filter(({ id }) => !named.some((one) => one.id === id))];
  };

  /**
   * The books of a series in their order, without its boxes. Of several editions, the opened book is shown,
   * or else the one at home. Another family's books for adults are left out.
   */
  const seriesAround = (who: Member, book: Book): Book[] => {
    const near = ({ id }: Book) => (id === book.id ? 2 : Number(onShelf(db, who.familyId, id)));
    const found = books("series = ? AND kind <> 'set'", who, book.series!)
      .map((one) => ({ one, place: near(one) }))
      .filter(({ one, place }) => !notForKids(one.audience) || place > 0)
      .sort((a, b) => a.place - b.place);
    const byTitle = new Map(found.map(({ one }) => [one.title_key, one]));
    return [...byTitle.values()].sort(
      (a, b) => (a.series_no ?? Infinity) - (b.series_no ?? Infinity) || 0,
    );
  };

  reader.get<BookPreview>('/books/:id/preview', ({ who, param }) => {
    const book = theBook(service, who, param('id'));
    return { book: wireBook(book), status: statusOf(book) };
  });

  reader.get<{ editions: BookEdition[] }>('/books/:id/editions', ({ who, param }) => {
    return {
      editions: editionsOf(who, theBook(service, who, param('id'))).map((book) => ({
        ...brief(who, book),
        text_form: book.text_form,
        language_of_text: insightIn(book)?.language_of_text ?? null,
        variants: [],
      })),
    };
  });

  reader.get<BookSeries>('/books/:id/series', ({ who, param, query }) => {
    const book = theBook(service, who, param('id'));
    const levels = book.levels ? JSON.parse(book.levels) : [];
    if (!book.series || book.kind === 'set') return { levels };
    const all = seriesAround(who, book);
    const most = query.text('all') ? all.length : FEW;
    const entries = all.map((one) => ({
      ...brief(who, one),
      pos: one.series_no,
      read: wasRead(db, who.familyId, one.id),
    }));
    return {
      levels,
      series: book.series,
      books: entries.slice(0, most),
      // Of a real series, nobody knows how many books it has.
      total: isInvented(book) ? all.length : undefined,
      count: all.length,
      position: book.series_no,
      missing: [],
      shelf_count: entries.filter((one) => one.on_shelf).length,
      read_count: entries.filter((one) => one.read).length,
      truncated: all.length > most,
    };
  });

  reader.get<CommunityStats>('/books/:id/community', ({ who, param }) =>
    communityOf(theBook(service, who, param('id'))),
  );

  /** The signed part of a book's link. Without it, the app shares only the address of its site. */
  member.get<ShareSignature>('/books/:id/share-link', ({ who, param }) => {
    const book = theBook(service, who, param('id'));
    const isVolume = book.kind === 'volume';
    const { isbn } = isVolume ? theBook(service, who, book.parent_id!) : book;
    if (!isbn) throw missing();
    const v = isVolume ? book.volume_no : null;
    return { isbn, v, s: sign(service, `${isbn}:${v ?? ''}`) };
  });

  member.post('/events/share', () => {});

  /** Finds those of the books on the family's phones that are about the same things as a text. */
  member.post<{ books: { id: string }[] }>('/books/related', ({ who, body }) => {
    const onPhones = `id IN (SELECT book_id FROM known_books WHERE family_id IN (?, ?))
      AND kind <> 'set'`;
    const words = [...new Set(meanings(body.text('text', 2000)))];
    const saidIn = spokenOf(words);
    const known = books(onPhones, who, who.familyId, EVERYBODY).map(
      ({ id, title, series, insight, ai_status }) => {
        const isEvaluated = ai_status === 'done';
        const about = isEvaluated ? [title, series, insight].join(' ') : title;
        return { id, isEvaluated, said: saidIn(searchForm(about)) };
      },
    );
    // A word that a quarter of the evaluations contain is ignored in them: it may be the name of a
    // JSON field.
    const evaluated = known.filter((book) => book.isEvaluated);
    const telling = words.filter(
      (word) => evaluated.filter(({ said }) => said.includes(word)).length < evaluated.length / 4,
    );
    const related = known
      .map(({ id, isEvaluated, said }) => ({
        id,
        points: said.filter((word) => !isEvaluated || telling.includes(word)).length,
      }))
      .filter(({ points }) => points > 0)
      .sort((a, b) => b.points - a.points);
    return { books: related.slice(0, 40).map(({ id }) => ({ id })) };
  });

  member.get<{ items: WishEditionHint[] }>('/wishlist/other-editions', ({ who }) => {
    const wished = new Set(
      liveRows(db, who.familyId, 'wishlist').map(({ book_id }) => String(book_id)),
    );
    const items = [...wished].flatMap((bookId) => {
      const [book] = books('id = ?', who, bookId);
      const owned =
        book &&
        !onShelf(db, who.familyId, bookId) &&
        editionsOf(who, book).find(({ id }) => onShelf(db, who.familyId, id));
      return owned ? [{ book_id: bookId, edition: brief(who, owned) }] : [];
    });
    return { items };
  });
}
