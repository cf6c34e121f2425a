import { booksByIsbn } from '../../service/books/find-book';
import { type Service } from '../../service/core/service';
import { type Phone } from './phone';

/** The ids that books, children and families have in the end, whatever ids the phones use. */
export class Names {
  private names = new Map<string, string>();
  /** Books that phones have made by themselves. */
  private scanned = new Map<string, { isbn: string; family: string }>();
  /** By phone: those of its new books that have yet to get an id from the service. */
  private nameless = new Map<Phone, Set<string>>();

  constructor(private service: Service) {}

  of = <Id>(id: Id | string): Id | string => {
    const name = this.names.get(id as string);
    return name ? this.of(name) : id;
  };

  /** Whether a book that the service had by this id turned out to be another one. */
  isOther = (bookId: string): boolean =>
    this.service.db.get('SELECT 1 FROM books WHERE id = ? AND merged_into IS NOT NULL', bookId) !==
    undefined;

  noteScans(phone: Phone, family: string): void {
    const books = phone.read<Record<'id' | 'isbn', string>>(
      `SELECT id, isbn FROM books WHERE pending = 1`,
    );
    for (const { id, isbn } of books) this.scanned.set(id, { isbn, family });
    this.nameless.set(phone, new Set(books.map(({ id }) => id)));
  }

  /** Learns which ids have changed. Returns whether there is any news. */
  learn(): boolean {
    const aliases = this.service.db.all<{ id: string; name: string }>(
      `SELECT client_id AS id, book_id AS name FROM book_aliases WHERE client_id <> book_id
       UNION SELECT id, merged_into FROM books WHERE merged_into IS NOT NULL
       UNION SELECT id, became FROM child_aliases
       UNION SELECT id, merged_into FROM families WHERE merged_into IS NOT NULL`,
    );
    const names = new Map(aliases.map(({ id, name }) => [id, name]));
    const nameless = [...this.nameless.values()];
    for (const [id, { isbn, family }] of this.scanned) {
      if (nameless.some((books) => books.has(id))) continue;
      // The service may have had the book before it heard of the phone's.
      const [book] = names.has(id) ? [] : booksByIsbn(this.service, this.of(family), isbn);
      if (book) names.set(id, book.id);
    }
    const isNews = [...names].some(([id, name]) => this.names.get(id) !== name);
    this.names = names;
    return isNews;
  }
}
