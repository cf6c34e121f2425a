import { makeKnown } from '../books/catalogue';
import { idOf } from '../catalogue/books';
import { type Values, writeRow } from '../core/rows';
import { localTime, type Service } from '../core/service';
import { PEOPLE, type Person, personId } from './cast';
import { type Lang, readIn, said } from './texts';

const DAY_MS = 86_400_000;

export interface Filler {
  service: Service;
  familyId: string;
  lang: Lang;
  /** The id of the book with this key, or of the one that an English family reads in its place. */
  bookId: (key: string) => string;
  /** A number from 0 below `sides`, the same at every start. */
  roll: (sides: number) => number;
  /** A time on the day that many days ago, in the form that rows store. */
  ago: (days: number, time?: string) => string;
  /** Writes a row, with the family's texts in its language. */
  add: (tab: string, values: Values, options?: { id?: string; deleted?: boolean }) => string;
  /** The columns that tell who wrote a row. */
  signed: (who: Person) => { user_id: string; user_name: string };
}

/**
 * Each area has dice and ids of its own, so that a new row in one of them changes nothing in the
 * others.
 */
export function filler(service: Service, familyId: string, area: string, lang: Lang): Filler {
  const now = service.now();
  let state = [...area].reduce((sum, letter) => sum * 31 + letter.charCodeAt(0), 20261105) >>> 0;
  const counts = new Map<string, number>();
  const nextId = (tab: string) => {
    const count = counts.get(tab) ?? 0;
    counts.set(tab, count + 1);
    return idOf(`sample:${area}:${tab}:${count}`);
  };
  return {
    service,
    familyId,
    lang,
    bookId: (key) => idOf(readIn(lang, key)),
    roll(sides) {
      state = (1664525 * state + 1013904223) >>> 0;
      return Math.floor((state / 2 ** 32) * sides);
    },
    ago: (days, time = '20:00:00') => `${localTime(now - days * DAY_MS).slice(0, 10)} ${time}`,
    add(tab, values, { id = nextId(tab), deleted = false } = {}) {
      const texts = Object.entries(values).map(([column, value]) => [column, said(value, lang)]);
      writeRow(service, familyId, tab, id, Object.fromEntries(texts), { deleted });
      if (typeof values.book_id === 'string') makeKnown(service.db, familyId, values.book_id);
      return id;
    },
    signed: (who) => ({
      user_id: personId(who),
      user_name: PEOPLE.find(({ key }) => key === who)!.relation,
    }),
  };
}
