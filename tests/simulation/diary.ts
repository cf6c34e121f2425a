import { type Service } from '../../service/core/service';
import { type Phone } from './phone';

/** One reading, as the person remembers it who has logged it. */
interface Reading {
  note: string;
  by: Phone;
  /** Those that the phone belonged to meanwhile. */
  families: Set<string | undefined>;
  /** The app has said so. */
  isLogged: boolean;
  /** It was unsent when its phone had to forget the family. */
  isLost: boolean;
  isSent: boolean;
}

/** What people did, whatever their phones make of it. */
export class Diary {
  private readings: Reading[] = [];

  constructor(private service: Service) {}

  /** Remembers a reading that is logged with the note that it gets. */
  async reads(by: Phone, log: (note: string) => Promise<unknown>): Promise<void> {
    const note = `reading ${this.readings.length + 1}`;
    const families = new Set([by.familyId()]);
    const reading = { note, by, families, isLogged: false, isLost: false, isSent: false };
    this.readings.push(reading);
    await log(note);
    families.add(by.familyId());
    reading.isLogged = true;
  }

  /** The phone is about to forget its family, with all that is still to be sent. */
  forget(phone: Phone): void {
    const sent = new Set(
      phone
        .read<{ note: string }>(`SELECT note FROM reading_logs WHERE dirty = 0`)
        .map(({ note }) => note),
    );
    for (const reading of this.readings.filter(({ by }) => by === phone)) {
      reading.isSent ||= sent.has(reading.note);
      reading.isLost ||= !reading.isSent;
    }
  }

  /** Where the service has something else than people have done. */
  findLosses(): string[] {
    const { db } = this.service;
    const rows = db.all<{ note: string; family: string }>(
      `SELECT data ->> 'note' AS note, family_id AS family FROM rows WHERE tab = 'reading_logs'`,
    );
    return this.readings.flatMap(({ note, by, families, isLogged, isLost }) => {
      const found = rows.filter((row) => row.note === note);
      const what = `The ${note} by ${by.name}`;
      if (found.length > 1) return `${what} is there ${found.length} times`;
      if (found.some(({ family }) => !families.has(family))) return `${what} is in another family`;
      return found.length === 0 && isLogged && !isLost ? `${what} has never arrived` : [];
    });
  }
}
