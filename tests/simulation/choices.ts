import { type SqlRow } from '@/platform/sqlite-types';

import { TABLES } from '../../service/sync/tables';
import { type Names } from './names';

/** What somebody has chosen for a part of a row. */
export interface Choice {
  by: string;
  /** The row with this choice. */
  row: SqlRow;
  /** Whether the service has received this choice. */
  isSent: boolean;
  /** Whether the phone had to give up this choice before the service had it. */
  isLost: boolean;
  /** Later choices for the same part, by people who had seen this one. */
  after: Choice[];
}

export const SERVICE = 'the service';

/**
 * The parts of each table's rows. A part is a column, or several that are chosen together.
 * `user_id` is left out, since the service itself decides whose a row is.
 */
const PARTS = Object.fromEntries(
  Object.entries(TABLES).map(([table, { columns, together = [] }]) => {
    const alone = columns.filter((name) => !together.flat().includes(name)).map((name) => [name]);
    const parts = [['deleted'], ...alone, ...together];
    const judged = parts.map((part) => part.filter((name) => name !== 'user_id').join());
    return [table, judged.filter(Boolean)];
  }),
);

/** The parts of the row that has this key. */
export const partsOf = (key: string): string[] => PARTS[key.split(' ')[1]!]!;

const isKept = (choice: Choice): boolean => !choice.isLost || choice.after.some(isKept);
export const isReplaced = ({ after }: Choice): boolean => after.some(isKept);

/** What everybody has chosen, by the key of the row and the part. */
export class Choices {
  private all = new Map<string, Choice[]>();

  constructor(private names: Names) {}

  add(by: string, key: string, part: string, row: SqlRow): Choice {
    const choice = { by, row, isSent: by === SERVICE, isLost: false, after: [] };
    this.all.set(`${key} ${part}`, [...this.of(key, part), choice]);
    return choice;
  }

  of = (key: string, part: string): Choice[] => this.all.get(`${key} ${part}`) ?? [];

  alike = (key: string, part: string, row: SqlRow): Choice[] =>
    this.of(key, part).filter((one) => this.isSame(part, one.row, row));

  isSame = (part: string, one: SqlRow, other: SqlRow): boolean =>
    part
      .split(',')
      .every((name) => this.names.of(one[name] ?? null) === this.names.of(other[name] ?? null));

  /** Every part of a family's rows for which somebody has chosen anything. */
  in = (family: string) =>
    [...this.all]
      .filter(([name]) => name.startsWith(`${family} `))
      .map(([name, choices]) => {
        const end = name.lastIndexOf(' ');
        return { key: name.slice(0, end), part: name.slice(end + 1), choices };
      });

  rename(renamed: (name: string) => string): void {
    const before = [...this.all];
    this.all.clear();
    for (const [name, choices] of before) {
      const now = renamed(name);
      this.all.set(now, [...(this.all.get(now) ?? []), ...choices]);
    }
  }
}
