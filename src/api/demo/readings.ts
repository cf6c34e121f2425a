/** Numbers from 0 to below 1 that look random, but are the same on every phone. */
export function draws(seed: number): () => number {
  let state = seed >>> 0;
  return () => {
    // `Math.imul` keeps the low 32 bits of the product, which a plain multiplication would round
    // away beyond 2^53. `>>> 0` then makes the sum unsigned, so the state stays from 0 to 2^32 - 1
    // and the quotient below 1.
    state = (Math.imul(1664525, state) + 1013904223) >>> 0;
    return state / 2 ** 32;
  };
}

export interface DemoReading {
  daysAgo: number;
  hour: number;
  minute: number;
  /** The book's place on the child's shelf. */
  book: number;
  reader: 'mom' | 'dad';
  minutes: number;
  page: number | null;
  mode: 'together' | 'solo';
  finished: boolean;
  reaction: string | null;
  tag: string | null;
}

const WINDOW_DAYS = 90;

type Feedback = Pick<DemoReading, 'reaction' | 'tag'>;

const NONE: Feedback = { reaction: null, tag: null };

/**
 * Takes one draw for the mood, and a second for the tag if the mood is from 0.45 to below 0.97.
 * Every draw shifts the ones after it, so another draw here or in a caller changes all later
 * readings of that seed.
 */
function feedback(draw: () => number): Feedback {
  const pick = (tags: string[]) => tags[Math.floor(draw() * tags.length)]!;
  const mood = draw();
  if (mood < 0.45) return NONE;
  if (mood < 0.85) return { reaction: 'loved', tag: pick(['reread', 'art', 'asks']) };
  if (mood < 0.97) return { reaction: 'neutral', tag: pick(['distracted', 'hard']) };
  return { reaction: 'not_interested', tag: 'distracted' };
}

/** A small child is read to on most evenings, and more on weekends. The first books come most often. */
export function readingsTogether(
  books: number,
  seed: number,
  isWeekend: (daysAgo: number) => boolean,
): DemoReading[] {
  const draw = draws(seed);
  // Each book's index is repeated by weight: 5 times for the first two books, 4 for the next two,
  // down to 1 from the ninth on. Three books give 5 + 5 + 4 = 14 entries, so the third is picked 4
  // times in 14.
  const pool = Array.from({ length: books }, (_, at) =>
    Array<number>(Math.max(1, 5 - Math.floor(at / 2))).fill(at),
  ).flat();
  const together = { page: null, mode: 'together', finished: false } as const;
  const readings: DemoReading[] = [];
  // Goes from the oldest day to the newest and stops at 3, since the readings of the last two days
  // are fixed below.
  for (let daysAgo = WINDOW_DAYS; daysAgo >= 3; daysAgo--) {
    if (draw() < 0.22) continue;
    const sessions = isWeekend(daysAgo) && draw() < 0.5 ? 2 : 1;
    for (let session = 0; session < sessions; session++) {
      readings.push({
        ...together,
        daysAgo,
        hour: sessions === 2 && session === 0 ? 10 : 19 + Math.floor(draw() * 2),
        minute: 10 + Math.floor(draw() * 45),
        book: pool[Math.floor(draw() * pool.length)]!,
        reader: draw() < 0.7 ? 'mom' : 'dad',
        minutes: 10 + 5 * Math.floor(draw() * 4),
        ...feedback(draw),
      });
    }
  }
  // These two don't depend on the seed, so there is a reading yesterday and the day before
  // whatever was drawn. With a single book, `1 % books` falls back to book 0.
  const loved = { ...together, reaction: 'loved' };
  readings.push(
    {
      ...loved,
      daysAgo: 2,
      hour: 20,
      minute: 5,
      book: 0,
      reader: 'mom',
      minutes: 15,
      tag: 'asks',
    },
    {
      ...loved,
      daysAgo: 1,
      hour: 19,
      minute: 50,
      book: 1 % books,
      reader: 'dad',
      minutes: 10,
      tag: 'reread',
    },
  );
  return readings;
}

/**
 * An unknown length counts as 180 pages, and a book shorter than 60 counts as 60.
 */
export const pagesOf = (pages: number | null): number => Math.max(60, pages ?? 180);

/** A school child reads one book after another, mostly alone. */
export function readingsAlone(pages: (number | null)[], seed: number): DemoReading[] {
  const draw = draws(seed);
  const readings: DemoReading[] = [];
  let page = 0;
  let current = 0;
  for (let daysAgo = WINDOW_DAYS; daysAgo >= 1; daysAgo--) {
    if (draw() < 0.3) continue;
    const book = current % pages.length;
    const last = pagesOf(pages[book]!);
    const together = draw() < 0.25;
    // Adds 15 to 49 pages and stops at the last one. A book of 60 pages thus takes two to four
    // readings.
    page = Math.min(last, page + 15 + Math.floor(draw() * 35));
    const finished = page >= last;
    readings.push({
      daysAgo,
      hour: together ? 20 : 17 + Math.floor(draw() * 4),
      minute: 5 + Math.floor(draw() * 50),
      book,
      reader: draw() < 0.5 ? 'mom' : 'dad',
      minutes: 20 + 5 * Math.floor(draw() * 5),
      page,
      mode: together ? 'together' : 'solo',
      finished,
      ...(finished || draw() < 0.35 ? feedback(draw) : NONE),
    });
    // The next reading starts another book from page 0. `current` only grows; the remainder above
    // leads back to the first book after the last.
    if (finished) {
      page = 0;
      current += 1;
    }
  }
  return readings;
}
