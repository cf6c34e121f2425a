import { type Chance } from '../support/chance';
import { type Home } from './home';
import { type App } from './load-app';
import { type Phone } from './phone';

/** Thrown if the phone has nothing to do this with, such as a book or a child. */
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

  /**
   * The id of a row, or another column. It is always one of the same few, so that people often
   * change the same row.
   */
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

/** Things that people do with the app. The names are what the log says of them. */
export type Doings = Record<string, (hand: Hand) => Promise<unknown>>;
