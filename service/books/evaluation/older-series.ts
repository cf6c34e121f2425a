import { askModel, limitsFor, MAY_ASK } from '../../core/ask-model';
import { isPassing, type Question, SMALL_QUESTION } from '../../core/model';
import { record } from '../../core/schema';
import { type Service } from '../../core/service';
import { type Book, getBook, updateBook } from '../catalogue';
import { AT_HOME } from './asked-for';
import { SERIES } from './question';
import { recordsIn, seriesIn } from './read-answer';
import { seriesOf, writtenSo } from './series';

/**
 * Books whose evaluation doesn't say which series they belong to. Those from a time when none said so are
 * put in when the table is made. Each book is asked about once it is at home.
 */
export const OLDER_SERIES_SCHEMA = `
CREATE TABLE IF NOT EXISTS books_without_series AS SELECT id AS book_id FROM books
  WHERE COALESCE(insight, waiting) ->> 'about' IS NOT NULL AND series IS NULL AND kind <> 'set';
`;

/** Evaluating each of these books anew would cost the owner of a large library a lot. */
const AT_ONCE = 40;

const questionFor = (service: Service, books: Book[]): Question => ({
  name: 'series',
  text: [
    "Which of these children's books are part of a series? Leave out the others.",
    ...writtenSo(service, books),
    '',
    JSON.stringify({ books: books.map(({ title, author }, no) => ({ no, title, author })) }),
  ].join('\n'),
  schema: record({
    books: { type: 'array', items: record({ no: { type: 'integer' }, series: SERIES }) },
  }),
});

/** Forgets the series of a book, and asks for it anew. */
export function askForSeries({ db }: Service, id: string): void {
  updateBook(db, id, { series: null, series_no: null });
  db.run('INSERT INTO books_without_series (book_id) VALUES (?)', id);
}

/** Asks once for the series of some of these books. False where the model needs a rest. */
export async function findOlderSeries(service: Service): Promise<boolean> {
  const { db } = service;
  const books = db.all<Book & { payer: string }>(
    `WITH f AS MATERIALIZED (${MAY_ASK}) SELECT books.*, (SELECT f.id FROM rows r CROSS JOIN f
       ON f.id = r.family_id WHERE r.book_id = books.id AND ${AT_HOME}) AS payer
     FROM books_without_series w CROSS JOIN books ON books.id = w.book_id AND merged_into IS NULL
     WHERE payer IS NOT NULL AND EXISTS (SELECT 1 FROM f) LIMIT ${AT_ONCE}`,
    ...limitsFor(service, 'nobody'),
  );
  const [first] = books;
  if (!first) return true;
  const ask = (question: Question) =>
    askModel(service, first.payer, question, 'nobody').catch((error) =>
      isPassing(error) ? undefined : null,
    );
  const answer = await ask(questionFor(service, books));
  // Where only this question gets no answer, it isn't asked again.
  if (answer === undefined || (!answer && !(await ask(SMALL_QUESTION)))) return false;
  const said = new Map(recordsIn(answer?.books).map(({ no, series }) => [String(no), series]));
  db.transaction(() => {
    for (const [at, book] of books.entries()) {
      const found = seriesOf(service, book, seriesIn(said.get(String(at))));
      // The book may have got another name meanwhile, or an evaluation that tells its series.
      const now = getBook(db, book.id);
      const isOpen = now?.title === book.title && !now.series;
      if (isOpen && found.series) updateBook(db, book.id, found);
    }
    const asked = JSON.stringify(books.map(({ id }) => id));
    const isAsked = 'book_id IN (SELECT value FROM json_each(?))';
    db.run(`DELETE FROM books_without_series WHERE ${isAsked}`, asked);
  });
  return true;
}
