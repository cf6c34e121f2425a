import { normWork } from '@/lib/same-work';

import { type Book, HERE } from '../books/catalogue';
import { type Db } from '../core/database';

/** What an import needs of a book: whole ones, with their evaluations, would hold everybody up. */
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

/** A set, or books of one series by one publisher: files name either by its title alone. */
export type Series = { id: string; title: string; members: Part[] };

const BRACKETS = /[（(【[][^）)】\]]*[）)】\]]/g;
const SET_WORDS = /全套|套装|系列|全?\s*\d+\s*[册本]|\b(?:boxed? set|series|collection)\b/gi;

/** What a set is called, without how many books it has. */
const nameOf = (title: string) => normWork(title.replace(BRACKETS, '').replace(SET_WORDS, ''));

export type FindSeries = (title: string) => Series[];

/** All that a family may find of several books, by its name; read when it is first asked for. */
export function seriesByName(db: Db, familyId: string): FindSeries {
  let byName: Map<string, Series[]> | undefined;
  return (title) => (byName ??= readSeries(db, familyId)).get(nameOf(title)) ?? [];
}

function readSeries(db: Db, familyId: string): Map<string, Series[]> {
  const all = db.all<Part>(
    `SELECT ${COLUMNS.join()} FROM books WHERE ${HERE}
       AND (kind = 'set' OR parent_id IS NOT NULL OR series IS NOT NULL)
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
