import { type SqlRow } from '@/platform/sqlite-types';

import { type Row as ServiceRow } from '../../service/sync/rows';
import { TABLES } from '../../service/sync/tables';
import { type Names } from './names';
import { type Phone } from './phone';

/** One state of a row, as somebody left it. */
interface Writing {
  by: string;
  row: SqlRow;
  /** The service has taken it. */
  isSent: boolean;
  /** It was unsent when its phone had to forget the family. */
  isLost: boolean;
  /** What was written by somebody who had this before their eyes. */
  after: Writing[];
}

/** Columns that are the sync's own, or that the service fills in. */
const APART = ['id', 'rev', 'dirty', 'created_at', 'user_id', 'reviewed_by', 'cover_url'];
/** Two phones may make such a row for one thing; it is the same row then. */
const KEYS: Record<string, string> = { family_books: 'book_id', goals: 'child_id' };

const isKept = (writing: Writing): boolean => !writing.isLost || writing.after.some(isKept);
const isReplaced = ({ after }: Writing): boolean => after.some(isKept);

/**
 * Remembers what everybody has written and what they knew when they did. In the end a row may hold
 * what nobody has knowingly replaced; anything else is a loss.
 */
export class Memory {
  private writings = new Map<string, Writing[]>();
  /** What each phone shows of each row, and whether that is still to be sent. */
  private shown = new Map<string, { writing: Writing; isDirty: boolean }>();

  constructor(
    private names: Names,
    /** What the service had for everybody before, which nobody changes. */
    private firstRev: number,
  ) {}

  /** Takes note of what somebody has just written on a phone, or got to see on it. */
  watch(phone: Phone): void {
    const family = phone.hasChanged() && phone.familyId();
    if (!family) return;
    this.names.noteScans(phone, family);
    this.learnNames();
    for (const table of Object.keys(TABLES)) {
      for (const [key, row] of this.byKey(family, table, this.rowsOf(phone, table))) {
        const mine = `${phone.name} ${key}`;
        const before = this.shown.get(mine);
        const isDirty = row.dirty === 1;
        // Writing the same once more counts too; a wish that is renewed only has a new date.
        const isRenewed = before?.writing.row.created_at !== row.created_at;
        const isNew = isDirty && (!before?.isDirty || isRenewed);
        if (before && !isNew && this.isSame(before.writing.row, row)) {
          before.isDirty = isDirty;
          if (!isDirty) before.writing.isSent = true;
          continue;
        }
        const alike = this.writings.get(key)?.filter((one) => this.isSame(one.row, row)) ?? [];
        const known = alike.findLast(({ isSent }) => isSent) ?? alike[0];
        const writing = (!isDirty && known) || this.add(key, row, phone.name);
        if (isDirty) before?.writing.after.push(writing);
        this.shown.set(mine, { writing, isDirty });
      }
    }
  }

  /** What the service has written by itself is nobody's loss. */
  watchService({ family_id: family, tab, id, deleted, data }: ServiceRow): void {
    const row = { ...JSON.parse(data), id, deleted } as SqlRow;
    this.learnNames();
    this.add(this.keyOf(family, tab, row), row, 'the service').isSent = true;
  }

  /**
   * The phone is about to forget the family, and what it has not sent yet goes with it. Afterwards
   * it has nothing before its eyes any more.
   */
  forget(phone: Phone): void {
    this.watch(phone);
    const family = phone.familyId() ?? '';
    const left = new Set<string>();
    for (const table of Object.keys(TABLES)) {
      const rows = this.rowsOf(phone, table);
      for (const key of this.byKey(family, table, rows).keys()) left.add(`${phone.name} ${key}`);
      const unsent = rows.filter(({ dirty }) => dirty === 1);
      for (const key of this.byKey(family, table, unsent).keys()) {
        for (const one of this.writings.get(key) ?? []) {
          if (one.by === phone.name && !one.isSent) one.isLost = true;
        }
      }
    }
    for (const [key, { writing }] of this.shown) {
      if (!key.startsWith(`${phone.name} `) || left.has(key)) continue;
      this.shown.delete(key);
      // Written while the wipe was under way.
      if (writing.by === phone.name && !writing.isSent) writing.isLost = true;
    }
  }

  /** What is missing or wrong on a phone that holds everything of its family. */
  findLosses(phone: Phone): string[] {
    this.learnNames();
    const family = this.names.of(phone.familyId());
    const losses: string[] = [];
    for (const table of Object.keys(TABLES)) {
      const rows = this.byKey(family!, table, this.rowsOf(phone, table));
      for (const [key, writings] of this.writings) {
        if (!key.startsWith(`${family} ${table} `)) continue;
        const open = writings.filter((writing) => !isReplaced(writing));
        const row = rows.get(key);
        // Nobody minds what a deleted row holds.
        const columns = !row || row.deleted ? ['deleted'] : this.columnsOf(row);
        const may = open.flatMap((writing) => [writing.row, this.onWhatIsLeft(phone, writing.row)]);
        const wrong = columns.filter(
          (name) => !may.some((known) => this.holds(known, name, row ? row[name] : 1)),
        );
        // Without a row a topic is allowed, too.
        const isGone = !row && open.every((one) => one.isLost || one.row.level === 'notify');
        if (wrong.length === 0 || isGone) continue;
        const story = writings.map(({ by, row: was }) => `${by}: ${JSON.stringify(was)}`);
        losses.push(`${key} has a wrong ${wrong}: ${JSON.stringify(row)}\n  ${story.join('\n  ')}`);
      }
    }
    return losses;
  }

  /** A book on a spot that somebody else gave up stands on what the spot was drawn on. */
  private onWhatIsLeft(phone: Phone, row: SqlRow): SqlRow {
    if (!row.location_id) return row;
    const places = phone.read('SELECT id, parent_id, deleted FROM book_locations');
    let place = places.find(({ id }) => id === row.location_id);
    while (place?.deleted) place = places.find(({ id }) => id === place!.parent_id);
    return place ? { ...row, location_id: place.id } : row;
  }

  private rowsOf = (phone: Phone, table: string): SqlRow[] =>
    phone.read(`SELECT * FROM ${table} WHERE rev NOT BETWEEN 1 AND ${this.firstRev}`);

  private add(key: string, row: SqlRow, by: string): Writing {
    const writing = { by, row, isSent: false, isLost: false, after: [] };
    this.writings.set(key, [...(this.writings.get(key) ?? []), writing]);
    return writing;
  }

  private columnsOf = (row: SqlRow): string[] =>
    Object.keys(row).filter((name) => !APART.includes(name));

  private holds(row: SqlRow, name: string, value: unknown): boolean {
    const held = row[name] ?? null;
    return this.names.of(held) === this.names.of(value);
  }

  private isSame = (a: SqlRow, b: SqlRow): boolean =>
    this.columnsOf(b).every((name) => this.holds(a, name, b[name]));

  private keyOf = (family: string, table: string, row: SqlRow): string =>
    `${this.names.of(family)} ${table} ${this.names.of(row[KEYS[table] ?? 'id'])}`;

  /** Of two rows for one thing, the one that is shown. */
  private byKey(family: string, table: string, rows: SqlRow[]): Map<string, SqlRow> {
    const shownLast = rows.sort((a, b) => Number(b.deleted) - Number(a.deleted));
    return new Map(shownLast.map((row) => [this.keyOf(family, table, row), row]));
  }

  /** Files what was written under a phone's own name of something under the one that holds. */
  private learnNames(): void {
    if (!this.names.learn()) return;
    for (const memory of [this.writings, this.shown] as Map<string, unknown>[]) {
      for (const [key, value] of [...memory]) {
        const now = key.split(' ').map(this.names.of).join(' ');
        if (now === key) continue;
        memory.delete(key);
        const there = memory.get(now);
        memory.set(now, Array.isArray(there) ? [...there, ...(value as Writing[])] : value);
      }
    }
  }
}
