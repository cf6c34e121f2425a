import { ENTRIES, isbnOf } from '../../service/catalogue/books';
import { elsewhere } from '../../service/catalogue/elsewhere';
import { type Chance } from '../support/chance';
import { type Diary } from './diary';
import { type App } from './load-app';
import { type Phone } from './phone';

/** Barcodes at home: books of the catalogue, some that are found later, and some that nobody knows. */
const BARCODES = [
  ...ENTRIES.slice(0, 12).map(isbnOf),
  ...elsewhere.slice(0, 3).map(isbnOf),
  '9799900000011',
  '9799900000028',
  '9799900000035',
  '9799900000042',
];

/** There was nothing to do it with. */
export class NothingThere extends Error {}

/** Somebody with a phone in the hand. */
export class Hand {
  private words = 0;

  constructor(
    readonly phone: Phone,
    readonly app: App,
    readonly chance: Chance,
    private diary: Diary,
  ) {}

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

  /** Logs a reading that nobody may forget or count twice. */
  reads = async (): Promise<void> => {
    const { app, chance, phone } = this;
    const [book, child] = [this.book(), await this.child()];
    const minutes = chance.below(100_000);
    const log = (note: string) => app.logs.addReadingLog(book, child, minutes, note);
    await this.diary.reads(phone, log);
  };

  book = (): string => this.one('family_books', 'book_id');
  list = (): string => this.one('book_lists', 'id', `deleted = 0 AND kind = 'family'`);

  child = async (): Promise<string> => {
    const id = await this.app.getCurrentChildId();
    if (!id) throw new NothingThere('children');
    return id;
  };
}

export type Doing = (hand: Hand) => Promise<unknown>;

/** What a child does on a device of its own. */
const childsDoings: Record<string, Doing> = {
  'scans a book': async ({ app, chance }) => app.resolveScannedIsbn(chance.pick(BARCODES)),
  'logs a reading': async ({ reads }) => reads(),
  'leaves a note': async ({ app, book, news }) =>
    app.notes.addFamilyNote(book(), news(), false, null, true),
  'asks for a book': async ({ app, book, child }) => app.wishes.requestWish(book(), await child()),
};

const doings: Record<string, Doing> = {
  ...childsDoings,
  'corrects a reading': async ({ app, chance, one }) =>
    app.logs.updateReadingLog(one('reading_logs'), { duration_min: chance.below(100_000) }),
  'moves a reading to another book': async ({ app, book, one }) =>
    app.logs.updateReadingLog(one('reading_logs'), { book_id: book() }),
  'deletes a reading': async ({ app, one }) => app.logs.deleteReadingLog(one('reading_logs')),
  'writes down a whole holiday': async ({ chance, reads }) => {
    if (!chance.maybe(0.1)) return;
    for (let day = 0; day < 220; day += 1) await reads();
  },

  'takes a book off the shelf': async ({ app, book }) => app.takeOffShelf(book()),
  'gives a book away': async ({ app, book }) => app.markAway(book(), 'given'),
  'has a book back': async ({ app, one }) =>
    app.ensureOnShelf(one('family_books', 'book_id', 'deleted = 1')),

  'changes a note': async ({ app, one, news }) =>
    app.notes.updateFamilyNote(one('family_notes'), { body: news() }),
  'deletes a note': async ({ app, one }) => app.notes.deleteFamilyNote(one('family_notes')),

  'wishes for a book': async ({ app, book, child }) =>
    app.wishes.addWishlist(book(), await child(), 'detail'),
  'answers a wish': async ({ app, chance, one }) => {
    const [book, answer] = [
      one('wishlist', 'book_id'),
      chance.pick(['approved', 'declined'] as const),
    ];
    const me = await app.kvGet('user_id');
    await app.wishes.reviewWish(book, 'pending', answer, 'later', null, me);
  },
  'ends a wish': async ({ app, one }) => app.wishes.removeWishlist(one('wishlist', 'book_id')),

  'makes a set': async ({ app, book, news }) => app.sets.createFamilySet(news(), [book(), book()]),
  'renames a set': async ({ app, one, news }) =>
    app.sets.renameFamilySet(one('family_sets'), news()),
  'dissolves a set': async ({ app, one }) => app.sets.dissolveFamilySet(one('family_sets')),

  'names a shelf': async ({ app, news }) => app.places.createLocation(news(), ''),
  'renames a shelf': async ({ app, one, news }) =>
    app.places.renameLocation(one('book_locations'), news()),
  'gives up a shelf': async ({ app, one }) => app.places.deleteLocation(one('book_locations')),
  'puts a book elsewhere': async ({ app, book, one }) =>
    app.setBookLocation(book(), one('book_locations')),

  'begins a list': async ({ app, news }) => app.lists.createBookList(news()),
  'adds to a list': async ({ app, book, list }) => app.addBookToList(list(), book()),
  'takes from a list': async ({ app, list, one }) =>
    app.removeBookFromList(list(), one('book_list_items', 'book_id')),

  'turns to another child': async ({ app, one }) => app.setCurrentChildId(one('children')),
  'corrects a child’s name': async ({ app, one, news }) =>
    app.upsertChild({ id: one('children'), name: news(), birthday: '2020-02-02' }),
  'sets goals': async ({ app, chance, child }) => {
    const minutes = chance.below(100_000);
    await app.saveGoalsForChild(await child(), {
      ...app.DEFAULT_GOALS,
      minutes_per_session: minutes,
    });
  },
  'picks for the plan': async ({ app, book, child }) => app.addPlanPick(book(), await child()),
  unpicks: async ({ app, one, child }) =>
    app.removePlanPick(one('plan_picks', 'book_id'), await child()),
};

export const CHILDS_DOINGS = Object.entries(childsDoings);
export const DOINGS = Object.entries(doings);
