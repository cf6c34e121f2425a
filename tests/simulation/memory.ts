import { type SyncResponse } from '@/api/wire/sync';
import { type SqlRow, type SqlValue } from '@/platform/sqlite-types';

import { type Row as ServiceRow } from '../../service/core/rows';
import { TABLES } from '../../service/sync/tables';
import { type Choice, Choices, isReplaced, partsOf, SERVICE } from './choices';
import { type Names } from './names';
import { type Backup, type Phone } from './phone';

/** A row as somebody sees it, with the choices that it shows, by part. */
interface Shown {
  row: SqlRow;
  choices: Map<string, Choice[]>;
}

/**
 * In these tables, two phones may each make a row for the same book or child. Both count as one
 * row, which is known by this column.
 */
const KEYS: Record<string, string> = { family_books: 'book_id', goals: 'child_id' };
const GONE: SqlRow = { deleted: 1 };

/**
 * Two rows turn out to stand for the same thing. If only one of them was deleted, whoever changes
 * the row from now on also knows the deleted one.
 */
function joined(one: Shown | undefined, other: Shown): Shown {
  if (!one || one.row.deleted === other.row.deleted) return other;
  const choices = new Map(other.choices);
  for (const [part, known] of one.choices)
    choices.set(part, [...known, ...(choices.get(part) ?? [])]);
  return { row: other.row, choices };
}

/**
 * Remembers what everybody has chosen, and what they had seen when they did. In the end, a row must
 * show something that nobody has knowingly replaced. Anything else is a loss.
 */
export class Memory {
  private choices: Choices;
  /** What phones, their backups and the service have, by the key of the row. */
  private shown = new Map<Phone | Backup | typeof SERVICE, Map<string, Shown>>();

  constructor(
    private names: Names,
    /** Up to this revision, all rows are the service's own, and nobody changes them. */
    private firstRev: number,
  ) {
    this.choices = new Choices(names);
  }

  /** Takes note of what somebody has just written on a phone, or got to see on it. */
  watch(phone: Phone): void {
    if (!phone.hasChanged()) return;
    const family = phone.familyId();
    if (family) this.names.noteScans(phone, family);
    this.learnNames();
    const before = this.rowsShown(phone);
    const now = new Map<string, Shown>();
    for (const [key, row] of family ? this.rowsOn(phone, family) : []) {
      const known = before.get(key);
      if (known && Object.keys(row).every((name) => row[name] === known.row[name])) {
        now.set(key, known);
      } else if (row.dirty) {
        now.set(key, this.write(phone.name, key, row, known));
      } else {
        // A deletion wins over what this phone has yet to send.
        if (row.deleted) this.giveUp(phone, key);
        now.set(key, this.read(key, row));
      }
    }
    this.shown.set(phone, now);
  }

  /**
   * Called when the phone forgets what it has yet to send, and its user knows of that. So it counts
   * as no loss.
   */
  letGo(phone: Phone): void {
    this.watch(phone);
    for (const key of this.rowsShown(phone).keys()) this.giveUp(phone, key);
  }

  /** The service has got these rows, whether or not the phone ever hears of it. */
  arrives(
    phone: Phone,
    changes: Record<string, SqlRow[]>,
    answer: SyncResponse,
    mayWrite: (table: string, row: SqlRow) => boolean,
  ): void {
    this.learnNames();
    const revs = answer.push_revs ?? {};
    for (const [table, rows] of Object.entries(changes)) {
      for (const row of rows) {
        const key = this.keyOf(answer.family_id!, table, row);
        const isTaken = `${table}:${row.id}` in revs;
        // The row was changed on this phone, and deleted elsewhere.
        const isGone = !row.deleted && this.rowsShown(SERVICE).get(key)?.row.deleted;
        // The phone puts one bookcase into another, which somebody else has put into the first.
        const isInItself =
          table === 'book_locations' && this.standsIn(answer.family_id!, row.parent_id!, row.id!);
        if (!isTaken && (isGone || isInItself || !mayWrite(table, row))) {
          this.giveUp(phone, key);
          continue;
        }
        if (table === 'family_books' && this.names.isOther(row.book_id as string)) {
          // The book has become another one, so what is chosen for it counts for the other book.
          for (const part of partsOf(key)) this.choices.add(phone.name, key, part, row);
        }
        const sent = partsOf(key).flatMap((part) => this.choices.alike(key, part, row));
        for (const one of sent) one.isSent ||= one.by === phone.name;
      }
    }
  }

  private standsIn(family: string, place: SqlValue, other: SqlValue): boolean {
    if (!place || place === other) return place === other;
    const key = this.keyOf(family, 'book_locations', { id: place });
    const { deleted, parent_id: above } = this.rowsShown(SERVICE).get(key)?.row ?? GONE;
    // Places that are gone may still name each other.
    return !deleted && this.standsIn(family, above!, other);
  }

  /** Takes note of what the service has written, by itself or as people have sent it. */
  watchService({ family_id: family, tab, id, deleted, data }: ServiceRow, isOwn: boolean): void {
    this.learnNames();
    const row = { ...JSON.parse(data), id, deleted } as SqlRow;
    const key = this.keyOf(family, tab, row);
    const rows = this.rowsShown(SERVICE);
    const before = rows.get(key);
    if (!isOwn && before?.row.deleted && !deleted) {
      // A phone that doesn't know the deleted row may put the book back with a new one. What the
      // service makes of both counts as its own choice.
      const others = partsOf(key).filter((part) => part !== 'deleted');
      for (const part of others) this.choices.add(SERVICE, key, part, row);
    }
    rows.set(key, isOwn ? this.write(SERVICE, key, row, before) : this.read(key, row));
    this.shown.set(SERVICE, rows);
  }

  /**
   * Remembers what the phone shows now, which is what it will show after it has gone back to this
   * backup.
   */
  keep(phone: Phone, backup: Backup): void {
    this.watch(phone);
    this.shown.set(backup, this.rowsShown(phone));
  }

  goBack(phone: Phone, backup: Backup): void {
    this.shown.set(phone, this.rowsShown(backup));
  }

  /** What is missing or wrong on a phone that holds everything of its family. */
  findLosses(phone: Phone): string[] {
    this.learnNames();
    const family = this.names.of(phone.familyId()!);
    const rows = this.rowsOn(phone, family);
    return this.choices.in(family).flatMap(({ key, part, choices }) => {
      const row = rows.get(key) ?? GONE;
      // Nobody minds what a deleted row holds.
      if (row.deleted && part !== 'deleted') return [];
      for (const one of choices) one.isLost ||= this.isJoined(key, one.row);
      const open = choices.filter((one) => !isReplaced(one));
      // When a row is back, what it said while it was deleted doesn't matter, such as why the book
      // was away.
      const isMissed = open.some((one) => !one.isLost && (part === 'deleted' || !one.row.deleted));
      const shown = this.onWhatIsLeft(phone, row, true);
      const isRight = open.some(
        (one) =>
          this.choices.isSame(part, one.row, row) ||
          this.choices.isSame(part, this.onWhatIsLeft(phone, one.row), shown),
      );
      // A topic is allowed if its level is `notify`, and also if it has no row at all.
      const isAllowed = row === GONE && this.rowsShown(SERVICE).get(key)?.row.level === 'notify';
      if (!isMissed || isRight || isAllowed) return [];
      const valueIn = (of: SqlRow) => JSON.stringify(part.split(',').map((name) => of[name]));
      const story = choices.map(
        (one) => `\n  ${one.by}: ${valueIn(one.row)}${isReplaced(one) ? ', replaced' : ''}`,
      );
      return `${key} has a wrong ${part}: ${valueIn(row)}${story.join('')}`;
    });
  }

  private rowsShown = (where: Phone | Backup | typeof SERVICE): Map<string, Shown> =>
    this.shown.get(where) ?? new Map<string, Shown>();

  /** Notes what somebody has chosen: what was changed, and in a new row all that is filled. */
  private write(by: string, key: string, row: SqlRow, before?: Shown): Shown {
    const choices = new Map(before?.choices);
    // The phone may have made a new row for a scanned book that has one already.
    const isNew = row.rev === 0 && row.id !== before?.row.id;
    const had = (!isNew && before?.row) || {};
    for (const part of partsOf(key)) {
      if (this.choices.isSame(part, had, row)) continue;
      const choice = this.choices.add(by, key, part, row);
      for (const known of choices.get(part) ?? []) known.after.push(choice);
      choices.set(part, [choice]);
    }
    return { row, choices };
  }

  private read(key: string, row: SqlRow): Shown {
    const choices = new Map<string, Choice[]>();
    for (const part of partsOf(key)) {
      const sent = this.choices.alike(key, part, row).filter(({ isSent }) => isSent);
      // If nobody has sent such a value, it is the service's own choice. But columns that belong
      // together have to come from one person.
      const isOwn = sent.length === 0 && !part.includes(',');
      choices.set(part, isOwn ? [this.choices.add(SERVICE, key, part, row)] : sent);
    }
    return { row, choices };
  }

  /** Notes that what the phone hasn't sent of this row is gone, which is no loss. */
  private giveUp(phone: Phone, key: string): void {
    for (const one of partsOf(key).flatMap((part) => this.choices.of(key, part))) {
      one.isLost ||= one.by === phone.name && !one.isSent;
    }
  }

  /**
   * If a child or book has become one with another, its former row and goals only fill in what the
   * other's lack. So their values may be gone.
   */
  private isJoined(key: string, { id, child_id: childId, book_id: bookId }: SqlRow): boolean {
    const table = key.split(' ')[1]!;
    if (table === 'family_books') return this.names.isOther(bookId as string);
    const child = { children: id, goals: childId }[table];
    return this.names.of(child) !== child;
  }

  /**
   * The row with the place that is left. If somebody has deleted a spot, its books stand at the
   * photo that it was drawn on. A row that is shown (`isShown`) has to name that photo itself. If a
   * whole bookcase is gone, all its places count as one.
   */
  private onWhatIsLeft(phone: Phone, row: SqlRow, isShown = false): SqlRow {
    if (!row.location_id) return row;
    const places = phone.read('SELECT id, parent_id FROM book_locations WHERE deleted = 1');
    const gone = new Map(places.map(({ id, parent_id: above }) => [id, above]));
    const left = (place: SqlValue): SqlValue => {
      const above = gone.get(place);
      return above && (gone.has(above) || !isShown) ? left(above) : place;
    };
    return { ...row, location_id: left(row.location_id) };
  }

  private keyOf = (family: string, table: string, row: SqlRow): string =>
    `${this.names.of(family)} ${table} ${this.names.of(row[KEYS[table] ?? 'id'])}`;

  /**
   * The phone's rows, by key. If two stand for the same thing, the one that isn't deleted counts.
   */
  private rowsOn(phone: Phone, family: string): Map<string, SqlRow> {
    const isOurs = `rev NOT BETWEEN 1 AND ${this.firstRev}`;
    return new Map(
      Object.keys(TABLES).flatMap((table) =>
        phone
          .read(`SELECT * FROM ${table} WHERE ${isOurs} ORDER BY deleted DESC`)
          // A phone may not have heard yet that a book has become another one. The former book's
          // row doesn't count.
          .filter(
            ({ book_id: id }) => table !== 'family_books' || !this.names.isOther(id as string),
          )
          .map((row) => [this.keyOf(family, table, row), row] as const),
      ),
    );
  }

  /**
   * A phone may know a book or child by an id of its own. Moves all that is remembered of it to the
   * id that holds in the end.
   */
  private learnNames(): void {
    if (!this.names.learn()) return;
    const renamed = (name: string) => name.split(' ').map(this.names.of).join(' ');
    this.choices.rename(renamed);
    for (const [where, rows] of this.shown) {
      const now = new Map<string, Shown>();
      for (const [key, shown] of rows) now.set(renamed(key), joined(now.get(renamed(key)), shown));
      this.shown.set(where, now);
    }
  }
}
