import { type Chance } from '../support/chance';
import { type Home } from './home';
import { type App } from './load-app';
import { type Phone } from './phone';

/** There was nothing to do it with. */
export class NothingThere extends Error {}

/** Somebody with a phone in the hand. */
export class Hand {
  readonly app: App;
  readonly chance: Chance;
  private words = 0;

  constructor(
    readonly home: Home,
    readonly phone: Phone,
  ) {
    this.app = phone.app;
    this.chance = home.chance;
  }

  /** Something that nobody has written before. */
  news = (): string => `${this.phone.name} ${this.phone.world.clock.now} ${(this.words += 1)}`;

  /** One of the few rows that everybody comes back to, by its id or another column. */
  one = (table: string, column = 'id', where = 'deleted = 0'): string => {
    const rows = this.phone.read<{ value: string }>(
      `SELECT ${column} AS value FROM ${table} WHERE ${where} ORDER BY ${column} LIMIT 5`,
    );
    if (rows.length === 0) throw new NothingThere(table);
    return this.chance.pick(rows).value;
  };

  book = (): string => this.one('family_books', 'book_id');

  child = async (): Promise<string> => {
    const id = await this.app.getCurrentChildId();
    if (!id) throw new NothingThere('children');
    return id;
  };
}

/** Something that people do with the app, by what the log says of it. */
export type Doings = Record<string, (hand: Hand) => Promise<unknown>>;
