import { localTime, type Service } from '../../service/core/service';
import { type Names } from './names';
import { type Phone } from './phone';

interface Found {
  words: string;
  family: string;
  /** Who has done it, where that isn't simply whoever has sent it. */
  user?: string;
}

/** Where the service has what people have done, each with the words that it was given. */
const KEPT = {
  reading: `SELECT data ->> 'note' AS words, family_id AS family, data ->> 'user_id' AS user
            FROM rows WHERE tab = 'reading_logs'`,
  'wish for the app': `SELECT DISTINCT r.data ->> 'body' AS words, c.family_id AS family
                       FROM user_reports r JOIN contributions c ON c.about = r.id`,
};

/** Something that counts once, as the person remembers it who has done it. */
interface Deed {
  words: string;
  by: Phone;
  /** Whose the phone was meanwhile, and which families it belonged to. */
  users: Set<string | undefined>;
  families: Set<string | undefined>;
  /** The app has said so. */
  isDone: boolean;
  /** It was unsent, and its phone was to forget it. */
  isLost: boolean;
}

/** A reading of a book that had no name when it was scanned. */
interface PromisedReading {
  by: Phone;
  bookId: string;
  scanAt: number;
}

/** What people did, whatever their phones make of it. */
export class Diary {
  private deeds: Deed[] = [];
  private promised: PromisedReading[] = [];
  private takenBack = new Set<string>();
  /** By family and id. */
  private badges = new Map<string, { family: string; id: string }>();
  /** Places whose pictures were gone before the service had them. */
  private bare = new Set<unknown>();

  constructor(
    private service: Service,
    private names: Names,
  ) {}

  /** Remembers what is done with the words that it gets. */
  async does(
    what: keyof typeof KEPT,
    by: Phone,
    act: (words: string) => Promise<unknown>,
  ): Promise<void> {
    const words = `${what} ${this.deeds.length + 1}`;
    const [users, families] = [new Set([by.userId()]), new Set([by.familyId()])];
    const deed = { words, by, users, families, isDone: false, isLost: false };
    this.deeds.push(deed);
    await act(words);
    users.add(by.userId());
    families.add(by.familyId());
    deed.isDone = true;
  }

  promises(by: Phone, bookId: string, scanAt: number): void {
    this.promised.push({ by, bookId, scanAt });
  }

  /** The scan may have been a mistake, or the reading is one that somebody has taken back. */
  takesBack(bookId: string): void {
    this.takenBack.add(bookId);
  }

  seesBadges(family: string, badges: { id: string }[]): void {
    for (const { id } of badges) this.badges.set(`${family} ${id}`, { family, id });
  }

  /** Whoever has the phone knows that it forgets what is still to be sent. */
  letGo(phone: Phone): void {
    this.promised = this.promised.filter(({ by }) => by !== phone);
    const kept = new Set(this.findAll().map(({ words }) => words));
    for (const deed of this.deeds) deed.isLost ||= deed.by === phone && !kept.has(deed.words);
    this.missPhotos(phone, 'SELECT location_id AS id FROM location_photos WHERE uploaded = 0');
    this.watch(phone);
  }

  /** The picture of a place that was given up has gone before anybody hears of that. */
  watch = (phone: Phone): void =>
    this.missPhotos(phone, 'SELECT id FROM book_locations WHERE deleted = 1 AND dirty = 1');

  private missPhotos(phone: Phone, places: string): void {
    for (const { id } of phone.read<{ id: string }>(places)) {
      if (!this.hasPhoto(id)) this.bare.add(id);
    }
  }

  /** Where the service has something else than people have done. */
  findLosses(): string[] {
    return [
      ...this.findLostDeeds(),
      ...this.findLostReadings(),
      ...this.findLostBadges(),
      ...this.findLostPhotos(),
    ];
  }

  private findAll = () => Object.values(KEPT).flatMap((sql) => this.service.db.all<Found>(sql));

  private findLostDeeds(): string[] {
    const all = this.findAll();
    return this.deeds.flatMap(({ words, by, users, families, isDone, isLost }) => {
      const found = all.filter((one) => one.words === words);
      // A phone that was killed while it changed its family has yet to learn whose it is.
      const isTheirs = ({ user }: Found) => !user || users.has(user) || users.has(undefined);
      const homes = [...families].map(this.names.of);
      const what = `The ${words} by ${by.name}`;
      if (found.length > 1) return `${what} is there ${found.length} times`;
      if (found.some(({ family }) => !homes.includes(family)))
        return `${what} is in another family`;
      if (!found.every(isTheirs)) return `${what} is somebody else’s`;
      return found.length === 0 && isDone && !isLost ? `${what} has never arrived` : [];
    });
  }

  /** Either the phone goes on waiting for the name, or somebody has logged the book since. */
  private findLostReadings(): string[] {
    const read = `SELECT 1 FROM rows WHERE tab = 'reading_logs' AND book_id = ?
                    AND substr(data ->> 'read_at', 1, 10) >= ?`;
    const isOwed = ({ by, bookId }: PromisedReading) => {
      const [kept] = by.read<{ value: string }>(`SELECT value FROM kv WHERE key = 'owed_readings'`);
      const owed: PromisedReading[] = JSON.parse(kept?.value ?? '[]');
      return owed.some((one) => this.names.of(one.bookId) === this.names.of(bookId));
    };
    const isLogged = ({ bookId, scanAt }: PromisedReading) =>
      this.service.db.get(read, this.names.of(bookId), localTime(scanAt).slice(0, 10));
    const takenBack = new Set([...this.takenBack].map(this.names.of));
    return this.promised
      .filter(({ bookId }) => !takenBack.has(this.names.of(bookId)))
      .filter((one) => !isOwed(one) && !isLogged(one))
      .map(({ by, bookId }) => `The reading of ${bookId} that ${by.name} promised is lost`);
  }

  /** A badge stays, whatever becomes of what it was given for. */
  private findLostBadges(): string[] {
    const sql = 'SELECT 1 FROM badges WHERE id = ? AND family_id = ?';
    return [...this.badges.values()]
      .filter(({ id, family }) => !this.service.db.get(sql, id, this.names.of(family)))
      .map(({ id }) => `The badge ${id} is gone`);
  }

  private hasPhoto = (placeId: string): boolean =>
    this.service.db.get(
      `SELECT 1 FROM rows JOIN photos
         ON photos.path = data ->> 'photo_url' AND photos.family_id = rows.family_id
       WHERE tab = 'book_locations' AND rows.id = ?`,
      placeId,
    ) !== undefined;

  private findLostPhotos(): string[] {
    const places = this.service.db.all<{ id: string; name: string }>(
      `SELECT id, data ->> 'name' AS name FROM rows
       WHERE tab = 'book_locations' AND deleted = 0 AND data ->> 'role' <> 'spot'`,
    );
    return places
      .filter(({ id }) => !this.bare.has(id) && !this.hasPhoto(id))
      .map(({ id, name }) => `The place ${id} “${name}” has lost its photo`);
  }
}
