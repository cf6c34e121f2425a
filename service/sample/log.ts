/*
 * Writes the readings of the last weeks for each child, and two English words that the family has
 * saved. `fillReadings` walks from the oldest day to today and lets the area's dice decide
 * everything about a reading, so an added or dropped `roll` changes all the readings after it.
 */
import { getBook } from '../books/catalogue';
import { idOf } from '../catalogue/books';
import { localTime } from '../core/service';
import { childId, CHILDREN, READS } from './cast';
import { type Filler } from './filler';

/**
 * `year.ts` has the same number in `LATELY` and adds fewer readings from that day on, so the two
 * belong together.
 */
const DAYS = 75;

export function fillLog(filler: Filler): void {
  fillReadings(filler);
  fillWords(filler);
}

function fillReadings({ service, add, ago, bookId, roll, signed }: Filler): void {
  const now = localTime(service.now());
  for (const { key, months } of CHILDREN) {
    const books = READS[key];
    const solo = key === 'doubao';
    for (let day = DAYS; day >= 0; day--) {
      if (roll(10) < (day === 0 ? 4 : 3)) continue;
      // The lower of two rolls favours the front of the list: of four books, the first is chosen 7
      // times in 16 and the last once.
      const book = bookId(books[Math.min(roll(books.length), roll(books.length))]!);
      const reader = (['mum', 'mum', 'dad', 'grandpa'] as const)[roll(4)]!;
      const reacted = roll(3) === 0;
      const evening = ago(day, `${solo ? 17 : 19 + roll(2)}:${10 + roll(49)}:00`);
      // Only today's evening can still lie ahead. The reading then moves to the morning, and is
      // dropped below if that hasn't come either. Its dice are rolled in any case, so the time of
      // the start doesn't change the other children's readings.
      const read_at = evening > now ? ago(day, '07:30:00') : evening;
      const reading = {
        book_id: book,
        child_id: childId(key),
        ...signed(reader),
        read_at,
        logged_at: read_at,
        duration_min: (solo ? 15 : 5) + 5 * roll(4),
        page_no: solo ? 1 + roll(getBook(service.db, book)!.pages!) : null,
        mode: solo && roll(4) ? 'solo' : 'together',
        finished: solo && roll(6) === 0 ? 1 : null,
        reaction: reacted ? ['loved', 'loved', 'loved', 'neutral'][roll(4)] : null,
        reason_tags: reacted ? [['reread', 'art', 'asks'][roll(3)]] : null,
        age_months: months - Math.floor(day / 30),
      };
      // The family may be made before anybody has read today.
      if (read_at <= now) add('reading_logs', reading);
    }
  }
}

const WORDS = [
  [
    'weather-drizzle',
    'drizzle',
    'ˈdrɪzəl',
    '毛毛雨',
    'very light rain',
    'Hello, drizzle on my nose.',
  ],
  [
    'pip-puddle',
    'puddle',
    'ˈpʌdəl',
    '水坑',
    'a small pool of rain',
    'The puddle is too big to jump.',
  ],
] as const;

function fillWords({ add, signed }: Filler): void {
  for (const [book, word, ipa, meaning_zh, en, sentence] of WORDS) {
    add('family_vocab', {
      book_id: idOf(book),
      word,
      meaning_zh,
      sentence,
      lang: 'en',
      meaning_source: 'dict',
      ipa,
      senses: [{ pos: 'n', zh: meaning_zh, en }],
      ...signed('mum'),
    });
  }
}
