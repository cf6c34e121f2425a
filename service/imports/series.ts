import { normWork } from '@/lib/same-work';

import { type Book, HERE } from '../books/catalogue';
import { type Db } from '../core/database';

/**
 * The columns that an import needs. Reading whole books, with their evaluations, would keep
 * everybody else waiting.
 */
const COLUMNS = [
  'id',
  'title',
  'isbn',
  'cover_url',
  'publisher',
  'parent_id',
  'volume_no',
  'series',
  'series_no',
] as const satisfies (keyof Book)[];
type Part = Pick<Book, (typeof COLUMNS)[number]>;

/** A set, or the books of one series by one publisher. A list may name it by its title alone. */
export type Series = { id: string; title: string; members: Part[] };

const BRACKETS = /[（(【[][^）)】\]]*[）)】\]]/g;
const SET_WORDS = /全套|套装|系列|全?\s*\d+\s*[册本]|\b(?:boxed? set|series|collection)\b/gi;

/** What a set is called, without how many books it has. */
const nameOf = (title: string) => normWork(title.replace(BRACKETS, '').replace(SET_WORDS, ''));

export type FindSeries = (title: string) => Series[];

/**
 * Finds sets and series by their name, among the books that the family may find. They are read from
 * the database when the first name is looked up.
 */
export function seriesByName(db: Db, familyId: string): FindSeries {
  let byName: Map<string, Series[]> | undefined;
  return (title) => (byName ??= readSeries(db, familyId)).get(nameOf(title)) ?? [];
}

function readSeries(db: Db, familyId: string): Map<string, Series[]> {
  // Of the series of real books, nobody knows how many there are. And a line "Pip" is mostly the first one.
  const all = db.all<Part>(
    `SELECT ${COLUMNS.join()} FROM books WHERE ${HERE}
       AND (kind = 'set' OR parent_id IS NOT NULL OR (series IS NOT NULL AND meta_source = 'catalog'))
     ORDER BY volume_no, series_no, title`,
    familyId,
  );
  const byId = new Map<string, Series>();
  const add = (id: string, title: string, book: Part) => {
    const series = byId.get(id) ?? { id, title, members: [] };
    series.members.push(book);
    byId.set(id, series);
  };
  const titles = new Map(all.map(({ id, title }) => [id, title]));
  for (const book of all) {
    if (book.parent_id) add(book.parent_id, titles.get(book.parent_id) ?? book.title, book);
    else if (book.series) add(`${book.series}:${book.publisher}`, book.series, book);
  }
  const byName = new Map<string, Series[]>();
  for (const series of byId.values()) {
    if (series.members.length < 2) continue;
    const name = nameOf(series.title);
    byName.set(name, [...(byName.get(name) ?? []), series]);
  }
  return byName;
}
