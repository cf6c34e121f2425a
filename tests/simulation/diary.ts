import { localTime, type Service } from '../../service/core/service';
import { type Names } from './names';
import { type Phone } from './phone';

interface Found {
  words: string;
  family: string;
  /** The user who has done it. Only readings name one. */
  user?: string;
}

/** Queries for what people have done. Each deed has words of its own, by which it is found. */
const KEPT = {
  reading: `SELECT data ->> 'note' AS words, family_id AS family, data ->> 'user_id' AS user
            FROM rows WHERE tab = 'reading_logs'`,
  'wish for the app': `SELECT DISTINCT r.data ->> 'body' AS words, c.family_id AS family
                       FROM user_reports r JOIN contributions c ON c.about = r.id`,
};

/** Something that somebody has done, and that has to arrive exactly once. */
interface Deed {
  words: string;
  by: Phone;
  /** The users and the families that the phone had while this was done. */
  users: Set<string | undefined>;
  families: Set<string | undefined>;
  /** Whether the app has said that it is done. */
  isDone: boolean;
  /** Whether it was still unsent when its phone was allowed to forget such things. */
  isLost: boolean;
}

/** A reading of a book that had no name when it was scanned. */
interface PromisedReading {
  by: Phone;
  bookId: string;
  scanAt: number;
}

/** Remembers what people have done, whatever their phones know of it. */
export class Diary {
  private deeds: Deed[] = [];
  private promised: PromisedReading[] = [];
  private takenBack = new Set<string>();
  /** The badges that people have seen, by family and id. */
  private badges = new Map<string, { family: string; id: string }>();
  /** Places whose pictures were gone before the service had them. */
  private bare = new Set<unknown>();

  constructor(
    private service: Service,
    private names: Names,
  ) {}

  /** Does something with words that are used only once, and remembers it by them. */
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

  /**
   * A promised reading of this book needn't come any more. Either its scan was a mistake, or
   * somebody has taken a reading back.
   */
  takesBack(bookId: string): void {
    this.takenBack.add(bookId);
  }

  seesBadges(family: string, badges: { id: string }[]): void {
    for (const { id } of badges) this.badges.set(`${family} ${id}`, { family, id });
  }

  /**
   * Called when the phone forgets what it has yet to send, and its user knows of that. So it counts
   * as no loss.
   */
  letGo(phone: Phone): void {
    this.promised = this.promised.filter(({ by }) => by !== phone);
    const kept = new Set(this.findAll().map(({ words }) => words));
    for (const deed of this.deeds) deed.isLost ||= deed.by === phone && !kept.has(deed.words);
    this.missPhotos(phone, 'SELECT location_id AS id FROM location_photos WHERE uploaded = 0');
    this.watch(phone);
  }

  /**
   * A phone deletes a place's picture together with the place, before the service hears of it. So
   * the picture may never arrive.
   */
  watch = (phone: Phone): void =>
    this.missPhotos(phone, 'SELECT id FROM book_locations WHERE deleted = 1 AND dirty = 1');

  private missPhotos(phone: Phone, places: string): void {
    for (const { id } of phone.read<{ id: string }>(places)) {
      if (!this.hasPhoto(id)) this.bare.add(id);
    }
  }

  /** Every difference between what people have done and what the service has. */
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
      // If the app was killed while it changed its family, the phone may not have known its user.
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

  /**
   * Promised readings that are lost: the phone doesn't wait for the book's name any more, and
   * nobody has logged the book since.
   */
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

  /** A badge stays, whatever becomes of the contributions that it was given for. */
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
