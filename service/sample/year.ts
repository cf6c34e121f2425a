import { childId, CHILDREN, type Person, READS, type SampleChild } from './cast';
import { type Filler } from './filler';

/** How many days ago the family wrote down its first reading. */
const FIRST_DAY = 380;
/**
 * From this many days ago on, most readings come from `log.ts`. Only a few are added here, and none
 * for the last days.
 */
const LATELY = 75;
const THIS_WEEK = 8;
/** How many of each child's books in `EARLIER` were only read lately: the last ones. */
const NEW_LATELY = 6;

/** What each child has read apart from its present favourites. */
const EARLIER: Record<SampleChild, string[]> = {
  doubao: [
    'lane-stair',
    'bean-homework',
    'lantern-clock',
    'night-library',
    'summer-poems',
    'maths-robot',
    'class-vote',
    'tea-road',
    'lantern-drain',
    'lane-roof',
    'pocket',
    'lane-postbox',
    'socks-saturn',
    'pocket-poems',
    'cloud-lighthouse',
    'garden-autumn',
    'adun-letter',
    'tooth',
    'baleine',
  ],
  guoguo: [
    'flap-round',
    'flap-wheels',
    'adun-no',
    'adun-moves',
    'pip-sock',
    'pip-pie',
    'baleine',
    'adun-shadow',
    'pocket',
    'pip-boat',
    'red-thread',
    'weather-breeze',
    'tractors',
    'buses',
    'stone',
    'garden-summer',
  ],
  tuanzi: [
    'flap-bowl',
    'flap-round',
    'ducks',
    'umbrellas',
    'flap-wheels',
    'weather-snow',
    'weather-breeze',
    'garden-spring',
  ],
};

const READERS: Person[] = ['mum', 'mum', 'mum', 'dad', 'dad', 'grandpa'];

/** A year of readings, and the plans that they were meant to follow. */
export function fillYear(filler: Filler): void {
  for (const child of CHILDREN) fillReadings(filler, child);
  fillPlans(filler);
}

function fillReadings(
  { add, ago, bookId, roll, signed }: Filler,
  { key, months }: (typeof CHILDREN)[number],
): void {
  const solo = key === 'doubao';
  // The youngest has been read to for some months only.
  const first = key === 'tuanzi' ? 150 : FIRST_DAY;
  for (let day = first; day >= THIS_WEEK; day--) {
    const isLate = day <= LATELY;
    const readings = isLate ? Math.max(0, roll(5) - 2) : [0, 0, 1, 1, 2, 3][roll(6)]!;
    const beside = isLate ? EARLIER[key].slice(-NEW_LATELY) : EARLIER[key].slice(0, -NEW_LATELY);
    const shelf = roll(isLate ? 2 : 3) === 0 ? READS[key] : beside;
    const hour = [7, 13, 17, 19, 20, 20, 20][roll(7)]!;
    for (let nth = 0; nth < readings; nth++) {
      const reacted = roll(2) === 0;
      add('reading_logs', {
        book_id: bookId(shelf[Math.min(roll(shelf.length), roll(shelf.length))]!),
        child_id: childId(key),
        ...signed(READERS[roll(READERS.length)]!),
        read_at: ago(day, `${String(hour).padStart(2, '0')}:${10 + 12 * nth + roll(10)}:00`),
        logged_at: ago(day, '21:10:00'),
        duration_min: (solo ? 12 : 6) + roll(12),
        mode: solo && roll(3) ? 'solo' : 'together',
        reaction: reacted
          ? ['loved', 'loved', 'loved', 'neutral', 'not_interested'][roll(5)]
          : null,
        age_months: months - Math.floor(day / 30),
      });
    }
  }
}

const WEEKS = 16;

/** One plan a week, until the present one took their place. */
function fillPlans({ add, ago, bookId, roll }: Filler): void {
  for (const key of ['guoguo', 'tuanzi'] as const) {
    const books = READS[key];
    for (let week = WEEKS; week > 0; week--) {
      const days = Array.from({ length: 7 }, (_, at) => ({
        day: String(at + 1),
        duration_min: 15,
        books: [{ book_id: bookId(books[Math.min(roll(books.length), roll(books.length))]!) }],
      }));
      const made = { content: { days }, created_at: ago(2 + 7 * week, '08:00:00') };
      add('plans', { child_id: childId(key), ...made }, { deleted: true });
    }
  }
}
