import { type ContentTag } from '@/constants/content-notes';
import { SHORT_PAGES } from '@/constants/short-book';
import { diffDays } from '@/lib/day';
import { planLangOf, type PlanLangSetting } from '@/lib/plan-lang';
import { notForKids } from '@/lib/text-form';

import { bookFor, insightIn, isNameless } from '../books/catalogue';
import { type Db } from '../core/database';
import { EVERYBODY, getRow, liveRows, type Values } from '../core/rows';
import { localTime, type Service } from '../core/service';
import { listenAgeIn, PICTURE_PAGES } from './ages';
import { type HomeBook } from './home-books';
import { lastSwappedAway, plannedBefore, type PlannedBefore, plansOf } from './past-plans';
import { type Part } from './series';

/** All readings of a book by one child, taken together. */
export interface Reading {
  /** Days since it was read last. */
  days: number;
  loved: boolean;
  disliked: boolean;
  /** The page up to which it was read to the child lately; 0 if it isn't to be read on. */
  stoppedAt: number;
}

export interface FollowedList {
  id: string;
  /** The ids at each place of the list: that of a book, or those of a set and its volumes. */
  places: string[][];
}

/** The child that books are chosen for, with everything that matters for the choice. */
export interface Reader {
  /** Age in years. */
  age: number | null;
  goals: {
    focuses: string[];
    times: number;
    minutes: number;
    listTimes: number | null;
    lang: PlanLangSetting;
  };
  picks: string[];
  lists: FollowedList[];
  readings: ReadonlyMap<string, Reading>;
  /** By the id of a book or of a followed list. */
  planned: ReadonlyMap<string, PlannedBefore>;
  /**
   * By the id of a book that the family has swapped for another: how many days ago the plan began in
   * which it last did so.
   */
  swappedAway: ReadonlyMap<string, number>;
  /** Whether the family seems to log at least a third of its readings. */
  isLogged: boolean;
  blocked: ReadonlySet<string>;
}

/** From how many of the latest books a child's age is guessed. */
const TELLING = 9;
/** The age that a child is taken to have while it hears picture books alone. */
const SMALL = 3.5;
/** After so many days without a reading, the child has given up a book. */
const GIVEN_UP = 28;

const numberOr = (value: unknown, otherwise: number) =>
  typeof value === 'number' && value > 0 ? value : otherwise;

export function readerOf(
  service: Service,
  familyId: string,
  childId: string | null,
  today = localTime(service.now()),
): Reader {
  const { db } = service;
  const ofChild = (tab: string) => (childId ? liveRows(db, familyId, tab, childId) : []);
  const plans = childId ? plansOf(db, familyId, childId) : [];
  const goals: Values = ofChild('goals')[0] ?? {};
  const [child] = ofChild('children');
  const born = typeof child?.birthday === 'string' ? child.birthday : null;
  const focuses = Array.isArray(goals.focuses) ? goals.focuses.map(String) : [];
  const planned = plannedBefore(plans, today);
  const swappedAway = lastSwappedAway(plans, today);
  const readings = readingsIn(ofChild('reading_logs'), swappedAway, today);
  const isBorn = born && diffDays(born, today) >= 0;
  return {
    age: isBorn ? diffDays(born, today) / 365.25 : ageByBooks(db, familyId, readings),
    goals: {
      focuses,
      times: numberOr(goals.times_per_week, 7),
      minutes: numberOr(goals.minutes_per_session, 20),
      listTimes: typeof goals.list_per_week === 'number' ? goals.list_per_week : null,
      lang: planLangOf(typeof goals.en_share === 'number' ? goals.en_share : null, goals.lang_mix),
    },
    picks: [...new Set(ofChild('plan_picks').map(({ book_id }) => String(book_id)))],
    lists: followedLists(service, familyId, ofChild('list_follows')),
    readings,
    planned,
    swappedAway,
    isLogged: seemsLogged(readings, planned),
    blocked: blockedFor(liveRows(db, familyId, 'content_prefs'), childId),
  };
}

/** Compares what was read and what was planned in the last four weeks. */
function seemsLogged(readings: Reader['readings'], planned: Reader['planned']): boolean {
  const recent = (of: Reader['readings'] | Reader['planned']) =>
    [...of.values()].filter(({ days }) => days <= 28).length;
  return recent(readings) > recent(planned) / 3;
}

function readingsIn(
  logs: Values[],
  swappedAway: ReadonlyMap<string, number>,
  today: string,
): Map<string, Reading> {
  const byBook = new Map<string, Values[]>();
  for (const log of logs) {
    const id = String(log.book_id);
    byBook.set(id, [...(byBook.get(id) ?? []), log]);
  }
  return new Map(
    [...byBook].map(([id, of]) => [id, readingOf(of, swappedAway.get(id) ?? Infinity, today)]),
  );
}

/** `swappedAway`: see `Reader`. */
function readingOf(logs: Values[], swappedAway: number, today: string): Reading {
  const inOrder = [...logs].sort((a, b) => String(a.read_at).localeCompare(String(b.read_at)));
  const daysSince = ({ read_at }: Values) => Math.max(0, diffDays(String(read_at), today));
  const days = daysSince(inOrder.at(-1)!);
  // What the child said last counts. Most readings are logged without a reaction.
  const reaction = inOrder.findLast((log) => log.reaction)?.reaction;
  const isOver = (log: Values) =>
    log.finished ||
    log.reaction === 'not_interested' ||
    log.mode === 'solo' ||
    daysSince(log) > GIVEN_UP;
  const toReadOn = inOrder.slice(inOrder.findLastIndex(isOver) + 1);
  // A half-read book that the family swaps away isn't to be read on, unless the child goes back to it
  // after the week of that plan.
  const isSwappedAway = swappedAway < days + 7;
  return {
    days,
    loved: reaction === 'loved',
    disliked: reaction === 'not_interested',
    stoppedAt: isSwappedAway
      ? 0
      : Number(toReadOn.findLast((log) => Number(log.page_no))?.page_no ?? 0),
  };
}

/**
 * Guesses the age of a child without a birthday from the ages that its latest books are for. Where
 * nobody has evaluated these, a child that has heard nothing but picture books is taken to be small.
 * Longer books tell no age: many families read them beside picture books, and shall get both.
 */
function ageByBooks(db: Db, familyId: string, readings: ReadonlyMap<string, Reading>) {
  const latest = [...readings].sort(([, a], [, b]) => a.days - b.days).slice(0, TELLING);
  const ages = latest.flatMap(([id]) => {
    const book = bookFor(db, familyId, id);
    const range = book && listenAgeIn(insightIn(book) ?? {});
    return range ? (range.min + range.max) / 2 : [];
  });
  if (ages.length > 0) return ages.sort((a, b) => a - b)[Math.floor(ages.length / 2)]!;
  const pages = [...readings.keys()].map((id) => bookFor(db, familyId, id)?.pages ?? 0);
  const most = Math.max(0, ...pages);
  return most > 0 && most <= PICTURE_PAGES ? SMALL : null;
}

const byPosition = (a: Values, b: Values) => Number(a.position ?? 0) - Number(b.position ?? 0);

function followedLists({ db }: Service, familyId: string, follows: Values[]): FollowedList[] {
  // Children go on following a list after it has been deleted, so such lists are left out here.
  const isThere = (id: string) =>
    [EVERYBODY, familyId].some((of) => getRow(db, of, 'book_lists', id)?.deleted === 0);
  const followed = [...follows].sort(byPosition).map(({ list_id }) => String(list_id));
  const ids = [...new Set(followed)].filter(isThere);
  if (ids.length === 0) return [];
  const items = [EVERYBODY, familyId].flatMap((of) => liveRows(db, of, 'book_list_items'));
  const withVolumes = (id: string) =>
    db
      .all<{ id: string }>(
        'SELECT id FROM books WHERE id = ? OR parent_id = ? ORDER BY volume_no',
        ...[id, id],
      )
      .map((book) => book.id);
  return ids.map((id) => ({
    id,
    places: items
      .filter(({ list_id }) => list_id === id)
      .sort(byPosition)
      .map(({ book_id }) => withVolumes(String(book_id))),
  }));
}

/**
 * The kinds of content that the child shall not meet. What is set for this child counts before what
 * is set for all children.
 */
function blockedFor(prefs: Values[], childId: string | null): Set<string> {
  const levels = new Map<string, unknown>();
  for (const of of [null, childId]) {
    for (const { tag, level, child_id } of prefs) {
      if ((child_id ?? null) === of) levels.set(String(tag), level);
    }
  }
  return new Set([...levels].flatMap(([tag, level]) => (level === 'block' ? [tag] : [])));
}

/** Whether nobody has identified a book yet, or it has content that the child shall not meet. */
const isKeptAway = ({ book, insight }: HomeBook, { blocked }: Reader): boolean =>
  isNameless(book) ||
  (insight.content_notes ?? []).some(({ tag }: { tag: ContentTag }) => blocked.has(tag));

/**
 * Whether the service doesn't choose a book by itself, such as one for adults. Picks and followed lists may
 * still bring it.
 */
export const isLeftOut = (one: HomeBook, reader: Reader): boolean =>
  notForKids(one.book.audience) || isKeptAway(one, reader);

/**
 * Whether it takes several evenings to read a book. If nobody knows how many pages it has, the page
 * that the child has reached tells.
 */
export const isLong = ({ book: { id, pages } }: Part, { readings }: Reader): boolean =>
  (pages || (readings.get(id)?.stoppedAt ?? 0) + 1) > SHORT_PAGES;

/** Whether the child has heard a part of a long book, and is to hear the rest. */
export function isHalfRead(one: HomeBook, reader: Reader): boolean {
  const stoppedAt = reader.readings.get(one.book.id)?.stoppedAt ?? 0;
  return stoppedAt > 0 && stoppedAt < (one.book.pages || Infinity) && isLong(one, reader);
}

/**
 * Whether a plan should go on with a book by itself. If it was read today, it waits for the next plan:
 * one that starts today would show the book as done already.
 */
export const isToReadOn = (one: HomeBook, reader: Reader): boolean =>
  isHalfRead(one, reader) && reader.readings.get(one.book.id)!.days > 0 && !isKeptAway(one, reader);

/**
 * Whether the child has heard of a book, at least a part. Where few readings are logged, planned books
 * count as well. Otherwise the family would get the first book of a series again and again.
 */
export const isKnown = ({ book: { id } }: Part, { readings, planned, isLogged }: Reader): boolean =>
  readings.has(id) || (!isLogged && planned.has(id));
