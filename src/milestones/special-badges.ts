import { companionLabel, type FamilyMember } from '@/api/family-members';
import { ABILITY_KEYS } from '@/constants/abilities';
import { ageMonthsAt } from '@/lib/day';
import { type AnalyticsLog } from '@/store/analytics-logs';
import { type BookRef } from '@/store/books';
import { type Child } from '@/store/children';
import { type ReadingTime } from '@/store/reading-stats';
import { isWhole, SAME_SITTING_MS } from '@/store/this-reading';

import { bookOf, dayOf, type EarnedBadge, earnedAt, type OnceKey } from './badge';
import { byReadTime } from './series';

/** A set or list that is partly read. */
interface GoingEntry {
  id: string;
  title: string;
  cover_url: string | null;
  have: number;
  need: number;
}

export interface OnceMilestone {
  key: OnceKey;
  earned: EarnedBadge[];
  /** Whether the badge is shown before it is earned. */
  showLocked: boolean;
  progress: { have: number; need: number } | null;
  /** The sets or lists that are partly read, the most complete ones first. */
  going?: GoingEntry[];
}

export interface MilestoneList {
  id: string;
  title: string;
  books: { book_id: string; done: boolean }[];
}

const MIN_LIST = 3;
const MIN_SET = 2;
const COMPANIONS = 3;
const GENRES = 10;
const GENRES_SHOWN_FROM = 7;
/** A book supports an ability from this score on. */
const SUPPORTS = 2;
const SIX_SHOWN_BELOW_MONTHS = 84;
const SOLO_SHOWN_FROM_MONTHS = 48;

const single = (key: OnceKey, log: AnalyticsLog | null | undefined): EarnedBadge[] =>
  log ? [earnedAt(key, null, log)] : [];

export const firstBadge = (logs: AnalyticsLog[]): OnceMilestone => ({
  key: 'first',
  earned: single('first', logs[0]),
  showLocked: false,
  progress: null,
});

/**
 * The sets or lists that are partly read, the most complete ones first. `progress` is that of the
 * most complete one, if at least half of it is read.
 */
function underWay(going: GoingEntry[]): Pick<OnceMilestone, 'showLocked' | 'progress' | 'going'> {
  const share = ({ have, need }: GoingEntry) => have / need;
  const open = going.filter(({ have, need }) => have < need);
  const [nearest] = [...going].sort((a, b) => share(b) - share(a));
  const shown = nearest && share(nearest) >= 0.5 ? nearest : null;
  return {
    showLocked: shown !== null,
    progress: shown && { have: shown.have, need: shown.need },
    going: open.sort((a, b) => share(b) - share(a) || b.have - a.have),
  };
}

/**
 * For each volume that was read, the log that shows it. Often only an earlier page of a volume was
 * noted, but whoever goes on with the next volume has read the one before.
 */
const volumesRead = (volumes: string[], byBook: Map<string, AnalyticsLog[]>): AnalyticsLog[] =>
  volumes.flatMap((volume, at) => {
    const logs = byBook.get(volume);
    if (!logs) return [];
    const whole = logs.find(isWhole);
    const next = byBook.get(volumes[at + 1])?.find(({ read_at }) => read_at > logs[0].read_at);
    return [whole, next].flatMap((log) => log ?? []).sort(byReadTime)[0] ?? [];
  });

/** `byBook` holds each book's readings in their order. */
export function setBadge(
  setVolumes: Map<string, string[]>,
  setRefs: Map<string, BookRef>,
  byBook: Map<string, AnalyticsLog[]>,
): OnceMilestone {
  const earned: EarnedBadge[] = [];
  const going: GoingEntry[] = [];
  for (const [id, volumes] of setVolumes) {
    if (volumes.length < MIN_SET) continue;
    const read = volumesRead(volumes, byBook);
    if (read.length === 0) continue;
    const set = setRefs.get(id);
    if (read.length < volumes.length) {
      going.push({
        id,
        title: set?.title || read[0].title,
        cover_url: set?.cover_url ?? read[0].cover_url,
        have: read.length,
        need: volumes.length,
      });
      continue;
    }
    const last = read.reduce((latest, log) => (log.read_at > latest.read_at ? log : latest));
    const book = {
      book_id: id,
      title: set?.title || last.title,
      cover_url: set?.cover_url ?? null,
    };
    earned.push(earnedAt('set', null, last, { id: `set:${id}`, book }));
  }
  earned.sort((a, b) => (a.date < b.date ? -1 : Number(a.date > b.date)));
  return { key: 'set', earned, ...underWay(going) };
}

/**
 * Where in `logs` the first and the last reading of each book are. A reading of a volume is also
 * one of its set.
 */
function placesOf(logs: AnalyticsLog[]): Map<string, { first: number; last: number }> {
  const places = new Map<string, { first: number; last: number }>();
  const note = (id: string, at: number) => {
    const known = places.get(id);
    if (known) known.last = at;
    else places.set(id, { first: at, last: at });
  };
  logs.forEach(({ book_id, parent_id }, at) => {
    note(book_id, at);
    if (parent_id) note(parent_id, at);
  });
  return places;
}

/** `pending` is a reading that is about to be saved; its book may be read with it. */
export function listBadge(
  lists: MilestoneList[],
  logs: AnalyticsLog[],
  pending: AnalyticsLog | undefined,
): OnceMilestone {
  const earned: EarnedBadge[] = [];
  const going: GoingEntry[] = [];
  const places = lists.length > 0 ? placesOf(logs) : new Map<never, never>();
  for (const { id, title, books } of lists) {
    if (books.length < MIN_LIST) continue;
    const isPending = (bookId: string) =>
      pending && isWhole(pending) && (bookId === pending.book_id || bookId === pending.parent_id);
    const have = books.filter(({ book_id, done }) => done || isPending(book_id)).length;
    const need = books.length;
    const read = books.flatMap(({ book_id }) => places.get(book_id) ?? []);
    if (have === need && read.length > 0) {
      const last = logs[Math.max(...read.map((place) => place.last))];
      const since = dayOf(logs[Math.min(...read.map((place) => place.first))]);
      const book = { book_id: id, title, cover_url: null };
      earned.push(earnedAt('list', null, last, { id: `list:${id}`, book, count: need, since }));
    } else if (have > 0) {
      going.push({ id, title, cover_url: null, have, need });
    }
  }
  earned.sort((a, b) => (a.date < b.date ? -1 : Number(a.date > b.date)));
  return { key: 'list', earned, ...underWay(going) };
}

/**
 * A badge for enough different things, such as genres. The reading that completes them earns it.
 */
function collect(
  key: OnceKey,
  logs: AnalyticsLog[],
  need: number,
  found: (log: AnalyticsLog) => readonly string[],
): Pick<OnceMilestone, 'key' | 'earned'> & { progress: { have: number; need: number } } {
  const all = new Set<string>();
  const completing = logs.find((log) => {
    for (const one of found(log)) all.add(one);
    return all.size >= need;
  });
  return {
    key,
    earned: single(key, completing),
    progress: { have: Math.min(need, all.size), need },
  };
}

/**
 * Here and below, `firsts` holds the first reading of each book, since later ones bring nothing
 * new.
 */
export function sixBadge(firsts: AnalyticsLog[], age: number | null): OnceMilestone {
  const supported = ({ abilities }: AnalyticsLog) =>
    abilities ? ABILITY_KEYS.filter((ability) => abilities[ability] >= SUPPORTS) : [];
  return {
    ...collect('six', firsts, ABILITY_KEYS.length, supported),
    showLocked: age !== null && age < SIX_SHOWN_BELOW_MONTHS,
  };
}

export function familyBadge(logs: AnalyticsLog[], members: FamilyMember[]): OnceMilestone {
  const badge = collect('family', logs, COMPANIONS, (log) => {
    const companion = companionLabel(log, members);
    return companion ? [companion] : [];
  });
  return { ...badge, showLocked: badge.progress.have >= 2 };
}

export const englishBadge = (firsts: AnalyticsLog[], shelfHasEnglish: boolean): OnceMilestone => ({
  key: 'english',
  earned: single(
    'english',
    firsts.find(({ language }) => language === 'en'),
  ),
  showLocked: shelfHasEnglish,
  progress: null,
});

export const soloBadge = (logs: AnalyticsLog[], age: number | null): OnceMilestone => ({
  key: 'solo',
  earned: single(
    'solo',
    logs.find(({ mode }) => mode === 'solo'),
  ),
  showLocked: age !== null && age >= SOLO_SHOWN_FROM_MONTHS,
  progress: null,
});

export function genresBadge(firsts: AnalyticsLog[]): OnceMilestone {
  const badge = collect('genres', firsts, GENRES, ({ genres }) => genres ?? []);
  return { ...badge, showLocked: badge.progress.have >= GENRES_SHOWN_FROM };
}

export function birthdayBadge(
  days: Map<string, AnalyticsLog>,
  birthday: string | null | undefined,
): OnceMilestone {
  const earned: EarnedBadge[] = [];
  const born = /^(\d{4})(-\d\d-\d\d)/.exec(birthday ?? '');
  for (const [day, log] of born ? days : []) {
    const age = Number(day.slice(0, 4)) - Number(born![1]);
    if (age > 0 && day.endsWith(born![2]))
      earned.push(earnedAt('birthday', null, log, { id: `birthday:${day.slice(0, 4)}`, age }));
  }
  return { key: 'birthday', earned, showLocked: false, progress: null };
}

const OLDER_BY_MONTHS = 12;

/** The siblings whose books can be passed down to the child. */
export function olderSiblings(child: Child | null, children: readonly Child[]): Child[] {
  const age = ageMonthsAt(child?.birthday);
  if (age === null) return [];
  return children.filter(({ birthday }) => (ageMonthsAt(birthday) ?? 0) >= age + OLDER_BY_MONTHS);
}

/** Of a reading that is entered on a later day, the time is only a guess. */
const hasTime = ({ read_at, logged_at }: ReadingTime): boolean =>
  !logged_at || logged_at.slice(0, 10) <= read_at.slice(0, 10);

const millisecondsOf = ({ read_at }: ReadingTime): number => Date.parse(read_at.replace(' ', 'T'));

/** Whether `log` was a reading of its own after `first`, so that not both children heard the book. */
const isLater = (log: ReadingTime, first: ReadingTime): boolean =>
  hasTime(log) && hasTime(first)
    ? millisecondsOf(log) - millisecondsOf(first) > SAME_SITTING_MS
    : log.read_at.slice(0, 10) > first.read_at.slice(0, 10);

/**
 * `readBefore` tells when an older sibling first read each book; null if there is no older sibling.
 */
export function relayBadge(
  firsts: AnalyticsLog[],
  readBefore: Map<string, ReadingTime> | null,
): OnceMilestone {
  const passedOn = firsts.filter((log) => {
    const first = readBefore?.get(log.book_id);
    return first && isLater(log, first);
  });
  return {
    key: 'relay',
    earned: passedOn.map((log) =>
      earnedAt('relay', null, log, { id: `relay:${log.book_id}`, book: bookOf(log) }),
    ),
    showLocked: readBefore !== null,
    progress: null,
  };
}
