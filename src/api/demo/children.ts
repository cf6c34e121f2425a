/*
 * Turns one or two lists of sample books into the demo family's children, with ages worked out
 * from the books instead of fixed. The listening ages of the two lists decide which child is the
 * older one, and then the older and the younger child each get an age by a rule of their own. The
 * birthday is counted back from `today`, so it moves with the day of the call.
 */
import { localDate } from '@/lib/day';
import { type AgeRange, type BookInsight } from '@/lib/insight';
import { newId } from '@/store/db';

import { type DemoTexts } from './texts';

export interface SampleBook {
  id: string;
  title: string;
  insight: BookInsight | null;
  pages: number | null;
}

export interface DemoChild {
  id: string;
  name: string;
  gender: 'girl' | 'boy';
  birthday: string;
  books: SampleBook[];
  /** A school child, who reads alone. */
  older: boolean;
}

/** If two numbers are in the middle, the larger one. */
const median = (numbers: number[]): number | undefined =>
  [...numbers].sort((a, b) => a - b)[Math.floor(numbers.length / 2)];

const within = (age: number, min: number, max: number) =>
  Math.min(max, Math.max(min, Math.round(age)));

/**
 * Passes a missing range on as null or undefined, so that the callers can leave the book out of
 * the median.
 */
const middle = (range: AgeRange | null | undefined) => range && (range.min + range.max) / 2;

const listening = (books: SampleBook[]) =>
  median(books.flatMap(({ insight }) => middle(insight?.listen_age) ?? []));

/**
 * Without an age for reading alone, two years are added to the listening age: 8 to 10 gives 9 + 2
 * = 11. An empty list makes flatMap drop the book.
 */
const alone = ({ insight }: SampleBook) => {
  const listens = middle(insight?.listen_age);
  return middle(insight?.independent_read_age) ?? (listens == null ? [] : listens + 2);
};

const youngAge = (books: SampleBook[]) => {
  const from = median(books.flatMap(({ insight }) => insight?.listen_age?.min ?? [])) ?? 2;
  return within(from + 1, 2, 6);
};

const schoolAge = (books: SampleBook[]) => within(median(books.flatMap(alone)) ?? 9, 7, 12);

/** The last birthday was three months ago, so that ages are no round numbers. */
const birthdayAt = (years: number, today: Date) =>
  localDate(new Date(today.getFullYear() - years, today.getMonth() - 3, today.getDate()));

/** The demo family's children. Their ages fit their books. */
export function demoChildren(
  first: SampleBook[],
  second: SampleBook[],
  texts: DemoTexts,
  today: Date,
): DemoChild[] {
  const girl = { id: newId(), name: texts.girl, gender: 'girl' as const, books: first };
  if (second.length === 0) {
    const age = within(listening(first) ?? 4, 2, 7);
    return [{ ...girl, birthday: birthdayAt(age, today), older: false }];
  }
  const boy = { id: newId(), name: texts.boy, gender: 'boy' as const, books: second };
  // On a tie the boy is the older one, also where neither list has any ages, since both then count
  // as 4.
  const boyIsOlder = (listening(first) ?? 4) <= (listening(second) ?? 4);
  return [girl, boy].map((child) => {
    const older = (child === boy) === boyIsOlder;
    const age = older ? schoolAge(child.books) : youngAge(child.books);
    return { ...child, birthday: birthdayAt(age, today), older };
  });
}
