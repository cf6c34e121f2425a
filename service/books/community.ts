/*
 * Estimates the number of children from the ratings and refuses figures where there are fewer than
 * five or no listening age. Otherwise a bell curve around the middle of the listening ages spreads
 * the children over the years 0 to 15, and bytes of a hash of the book's id shift the shares a
 * little.
 */
import { createHash } from 'node:crypto';

import { type CommunityStats } from '@/api/wire/books';

import { type Book, insightIn } from './catalogue';

const MIN_CHILDREN = 5;

/**
 * Figures about what other families made of a book. They are made up from the book's id and
 * evaluation, so that they are the same each time and fit the ages that the book is for.
 */
export function communityOf(book: Book): CommunityStats {
  const insight = insightIn(book);
  const ages = insight?.listen_age;
  const votes = Object.values(insight?.ratings ?? {});
  const known = votes.reduce((sum, vote) => sum + (vote?.count ?? 0), 0);
  // With 54 votes this is 4.5, which rounds to 5 and is just enough.
  const children = ages ? Math.round(known / 12) : 0;
  if (!ages || children < MIN_CHILDREN) {
    return { enough: false, children, min_children: MIN_CHILDREN };
  }
  const seed = createHash('sha256').update(book.id).digest();
  const middle = (ages.min + ages.max) / 2;
  // At least 1, because a book for a single age would make `share` divide by zero.
  const wide = Math.max(1, (ages.max - ages.min) / 2);
  const share = (year: number) => Math.exp(-(((year + 0.5 - middle) / wide) ** 2));
  const whole = Array.from({ length: 16 }, (_, year) => share(year)).reduce((a, b) => a + b);
  const histogram = (count: number) =>
    Array.from({ length: 16 }, (_, year) => Math.round((count * share(year)) / whole));
  const reactions = (count: number) => {
    const loved = Math.round(count * (0.6 + (seed[0] % 25) / 100));
    const neutral = Math.round((count - loved) * 0.8);
    // The remainder, so that the three add up: with 10 from the first byte, 100 children split
    // into 70, 24 and 6.
    return { loved, neutral, not_interested: count - loved - neutral };
  };
  const girls = Math.round(children * (0.42 + (seed[1] % 16) / 100));
  const median = Math.round(middle * 12) + (seed[2] % 5);
  const readers = (count: number, shift: number) => ({
    age_histogram: histogram(count),
    median_age_months: median + shift,
    age_samples: count,
  });
  return {
    enough: true,
    families: Math.round(children * 0.8),
    children,
    min_children: MIN_CHILDREN,
    avg_reads: 2 + (seed[3] % 40) / 10,
    avg_minutes: 8 + (seed[4] % 14),
    reaction_split: reactions(children),
    reaction_by_year: Object.fromEntries(
      histogram(children)
        .slice(0, 11)
        .map((count, year) => [String(year), reactions(count)]),
    ),
    gender_split: { girl: girls, boy: Math.round((children - girls) * 0.9), unknown: 0 },
    by_gender: { girl: readers(girls, -1), boy: readers(children - girls, 1) },
    ...readers(children, 0),
  };
}
