import { ABILITY_MAX } from '@/constants/abilities';
import { type ContentTag } from '@/constants/content-notes';
import { SCHOOL_GOAL_PRESET_EN } from '@/constants/goals';
import { addDays, diffDays } from '@/lib/day';
import { planLangOf, type PlanLangSetting } from '@/lib/plan-lang';
import { searchForm } from '@/lib/search-tokens';
import { type PlanBook, type PlanContent } from '@/store/plans';

import { bookFor, insightIn, isNameless } from '../books/catalogue';
import { meanings } from '../books/search/search';
import { spokenOf } from '../books/search/spoken-of';
import { type Db } from '../core/database';
import { EVERYBODY, getRow, liveRows, type Values } from '../core/rows';
import { localTime, type Service } from '../core/service';
import { type HomeBook } from './home-books';
import { type Part } from './series';
import { isPlan } from './wording';

/** All readings of a book by one child, taken together. */
export interface Reading {
  count: number;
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
  readings: ReadonlyMap<string, Reading>;
  /**
   * By id, the books that the child has read and, if few of its readings are logged, those that were
   * planned for it.
   */
  known: ReadonlyMap<string, unknown>;
  lists: FollowedList[];
  /** What was swapped out of the latest plans, the last one last. */
  swappedOut: string[];
  /**
   * By the id of a book or of a followed list: how many days ago it last had a place in a plan, not
   * counting today.
   */
  planned: ReadonlyMap<string, number>;
  blocked: ReadonlySet<string>;
}

/** From how many of the latest books a child's age is guessed. */
const TELLING = 9;
/** Books of up to so many pages are read in one go. */
export const SHORT_PAGES = 64;
/** For how many days a plan counts as recent: last week's does until this week's is over. */
const LATELY = 13;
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
  const readings = readingsIn(ofChild('reading_logs'), plans, today);
  const planned = lastPlanned(plans, today);
  const isRecent = (days: number) => days <= 28;
  const read = [...readings.values()].filter(({ days }) => isRecent(days)).length;
  // If fewer than a third of the planned books are logged, they count as known. Otherwise the family
  // would get the first book of a series again and again.
  const isLogged = read > [...planned.values()].filter(isRecent).length / 3;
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
    readings,
    known: isLogged ? readings : new Map<string, unknown>([...readings, ...planned]),
    lists: followedLists(service, familyId, ofChild('list_follows')),
    swappedOut: swappedOutLately(plans, today),
    planned,
    blocked: blockedFor(liveRows(db, familyId, 'content_prefs'), childId),
  };
}

function readingsIn(logs: Values[], plans: MadePlan[], today: string): Map<string, Reading> {
  const readings = new Map<string, Reading>();
  const inOrder = [...logs].sort((a, b) => String(a.read_at).localeCompare(String(b.read_at)));
  for (const { book_id, read_at, reaction, page_no, finished, mode } of inOrder) {
    const id = String(book_id);
    const before = readings.get(id);
    const days = Math.max(0, diffDays(String(read_at), today));
    const disliked = reaction === 'not_interested';
    const isOver = finished || disliked || mode === 'solo' || days > GIVEN_UP;
    readings.set(id, {
      count: (before?.count ?? 0) + 1,
      days,
      // What the child said last counts. Most readings are logged without a reaction.
      loved: reaction ? reaction === 'loved' : !!before?.loved,
      disliked: reaction ? disliked : !!before?.disliked,
      stoppedAt: isOver ? 0 : Number(page_no) || (before?.stoppedAt ?? 0),
    });
  }
  // A half-read book that the family swaps away isn't to be read on, unless the child goes back to it.
  for (const { made, content } of plans) {
    for (const id of swappedOutOf(content)) {
      const reading = readings.get(id);
      if (reading && diffDays(made, today) <= reading.days) reading.stoppedAt = 0;
    }
  }
  return readings;
}

/** Guesses the age of a child without a birthday from the ages that its latest books are for. */
function ageByBooks(db: Db, familyId: string, readings: ReadonlyMap<string, Reading>) {
  const latest = [...readings].sort(([, a], [, b]) => a.days - b.days).slice(0, TELLING);
  const ages = latest.flatMap(([id]) => {
    const book = bookFor(db, familyId, id);
    const range = book && insightIn(book)?.listen_age;
    return range ? (range.min + range.max) / 2 : [];
  });
  return ages.sort((a, b) => a - b)[Math.floor(ages.length / 2)] ?? null;
}

interface MadePlan {
  /** Empty if the phone that sent the plan gave no time. */
  made: string;
  content: Partial<PlanContent> | null;
}

/** All plans that the child has had, the oldest first. Former ones are deleted, and still tell. */
const plansOf = (db: Db, familyId: string, childId: string): MadePlan[] =>
  db
    .all<{ made: string; content: string }>(
      `SELECT COALESCE(data ->> 'created_at', '') AS made, data -> '$.content' AS content
       FROM rows WHERE family_id = ? AND tab = 'plans' AND child_id = ? ORDER BY made`,
      familyId,
      childId,
    )
    .map(({ made, content }) => ({ made, content: JSON.parse(content) }));

export const swappedOutOf = (content: Partial<PlanContent> | null) =>
  [content?.swapped_out ?? []].flat();

/** What was swapped out of the latest plan, and out of those made shortly before. */
function swappedOutLately(plans: MadePlan[], today: string): string[] {
  const since = addDays(today, -LATELY);
  const latest = plans.filter(({ made }, at) => at === plans.length - 1 || made >= since);
  return latest.flatMap(({ content }) => swappedOutOf(content));
}

function lastPlanned(plans: MadePlan[], today: string): Map<string, number> {
  // From its first day on, a plan takes the place of the one before it.
  const booksOn = new Map<string, PlanBook[]>();
  for (const { made, content } of plans) {
    if (!isPlan(content)) continue;
    content.days?.forEach(({ books }, at) => booksOn.set(addDays(made, at), books ?? []));
  }
  const planned = new Map<string, number>();
  for (const [day, books] of booksOn) {
    const days = diffDays(day, today);
    // A plan without a date has no days.
    if (!(days > 0)) continue;
    for (const { book_id, why } of books) {
      planned.set(book_id, days);
      if (why?.list_id) planned.set(why.list_id, days);
    }
  }
  return planned;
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

/**
 * Whether the service doesn't choose a book by itself, because nobody has identified it yet or
 * because of content that the child shall not meet. Picks and followed lists may still bring it.
 */
export const isLeftOut = ({ book, insight }: HomeBook, { blocked }: Reader): boolean =>
  isNameless(book) ||
  (insight.content_notes ?? []).some(({ tag }: { tag: ContentTag }) => blocked.has(tag));

/**
 * Whether it takes several evenings to read a book. If nobody knows how many pages it has, the page
 * that the child has reached tells.
 */
export const isLong = ({ book: { id, pages } }: Part, { readings }: Reader): boolean =>
  (pages || (readings.get(id)?.stoppedAt ?? 0) + 1) > SHORT_PAGES;

/**
 * Whether the plan should go on with a book that the child has heard a part of. If it was read
 * today, it waits for the next plan: one that starts today would show the book as done already.
 */
export function isHalfRead(one: HomeBook, reader: Reader): boolean {
  const { id, pages } = one.book;
  const { stoppedAt = 0, days = 0 } = reader.readings.get(id) ?? {};
  const isOver = stoppedAt >= (pages || Infinity);
  const isBegun = stoppedAt > 0 && !isOver && days > 0 && isLong(one, reader);
  return isBegun && !isLeftOut(one, reader) && !reader.swappedOut.includes(id);
}

/** What each reading focus looks for in a book: an ability, a kind of book or a theme. */
const FOCUS: Record<string, string[]> = {
  识字与词汇积累: ['language', 'concept', 'poetry'],
  情绪管理: ['social', '情绪', '害怕'],
  科学探索兴趣: ['science'],
  数学思维: ['concept'],
  生活好习惯: ['health'],
  艺术审美: ['art', 'arts'],
  专注力培养: ['learning', 'mystery'],
  睡前安抚: ['睡前', '安静', '晚安'],
};

/**
 * Whether a title speaks of a focus that the family has put in its own words. Of a book that nobody
 * has evaluated, only the title tells what it is about.
 */
const isNamedAfter = ({ title }: HomeBook['book'], focus: string) =>
  !Object.hasOwn(SCHOOL_GOAL_PRESET_EN, focus) &&
  spokenOf(meanings(focus))(searchForm(title)).length > 0;

/**
 * The first focus that a book serves. One in the family's own words is looked for in the book's
 * themes, or in its title if nobody has evaluated it.
 */
export function focusServed({ book, insight }: HomeBook, focuses: string[]): string | undefined {
  const { abilities = [], genres, themes = [], evidence_level } = insight;
  // Most books touch upon several abilities; few are about them.
  const strong = abilities.filter(({ score }) => score === ABILITY_MAX).map(({ key }) => key);
  const keys: string[] = [...strong, ...(genres ?? []), ...themes];
  return focuses.find((focus) =>
    Object.hasOwn(FOCUS, focus)
      ? FOCUS[focus]!.some((key) => keys.includes(key))
      : book.ai_status === 'done' && evidence_level !== 'none'
        ? themes.some((theme) => theme.length > 1 && focus.includes(theme))
        : isNamedAfter(book, focus),
  );
}
