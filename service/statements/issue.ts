/*
 * Turns a family's reading log for one child and period into a snapshot that holds its own copy of
 * what a statement shows. The request is checked step by step (period, child, at least one
 * reading, daily limit), and the first failure ends it with a Refusal. The readings are then
 * sorted newest first, and the rows, the books and the totals are all worked out from that one
 * list. The snapshot itself isn't stored here; that is left to the caller.
 */
import { type StatementRequest, type StatementSnapshot } from '@/api/wire/statements';
import { Limits } from '@/constants/limits';
import { ageMonthsAt, diffDays, parseDay, parseYmd } from '@/lib/day';

import { bookFor } from '../books/catalogue';
import { mayAttempt } from '../core/attempts';
import { type Member } from '../core/callers';
import { type FieldsOf } from '../core/fields';
import { Refusal } from '../core/refusal';
import { getRow, liveRows, textOrNull, type Values, valuesOf } from '../core/rows';
import { localTime, randomText, type Service } from '../core/service';
import { zoneIn } from '../core/zone';
import { familyPeople } from '../family/snapshot';

/**
 * Both ends count, so a period may cover 366 days: from 2024-01-01 to 2024-12-31 the difference is
 * 365, which still passes.
 */
const LONGEST_DAYS = 366;
const MOST_A_DAY = 20;
const DAY_MS = 86_400_000;
const BOOKS_LISTED = 20;
const SIGNS = 'ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnopqrstuvwxyz23456789';

type Log = {
  book_id: string;
  read_at: string;
  mode: string | null;
  note: string | null;
  duration_min: number | null;
  user_id: string | null;
  user_name: string | null;
};

/**
 * A phone may have sent anything as a reading, so each field is checked. A reading without a time
 * gets the one at which it was written down.
 */
const readingOf = (row: Values): Log => ({
  book_id: textOrNull(row.book_id) ?? '',
  read_at: textOrNull(row.read_at) ?? textOrNull(row.created_at) ?? '',
  mode: textOrNull(row.mode),
  note: textOrNull(row.note),
  duration_min: typeof row.duration_min === 'number' ? row.duration_min : null,
  user_id: textOrNull(row.user_id),
  user_name: textOrNull(row.user_name),
});

/**
 * Days are compared as text, here and when readings are filtered, which only works for padded days
 * such as 2026-03-01. Hence the length check next to parseYmd. A single day is a valid period.
 */
function periodOf(body: FieldsOf<StatementRequest>) {
  const [from, to] = [body.text('date_from', 10), body.text('date_to', 10)];
  const isDay = (text: string) => text.length === 10 && parseYmd(text) !== null;
  if (!isDay(from) || !isDay(to) || from > to) throw new Refusal(400, 'statement_range_invalid');
  if (diffDays(from, to) >= LONGEST_DAYS) throw new Refusal(400, 'statement_range_too_long');
  return { from, to };
}

/**
 * Returns a function that names who wrote a reading down: a member by today's name, unless another
 * name was typed. Children aren't named.
 */
function signers(service: Service, who: Member) {
  const { members, child_accounts } = familyPeople(service, who);
  const children = new Set(child_accounts.map(({ id }) => id));
  return ({ user_id, user_name }: Log): string | null => {
    // This comes before the typed name, so a name sent along with a child's reading doesn't show
    // either.
    if (user_id && children.has(user_id)) return null;
    const member = members.find(({ id }) => id === user_id);
    // For a member with the relation 'Mum' and the display name 'Ann', a typed 'Ann' gives 'Mum',
    // while a typed 'Nan' stays 'Nan'. Someone who isn't among the members has only the typed
    // name, or null.
    const own = [member?.relation, member?.display_name].filter(Boolean);
    const typed = user_name?.trim();
    return (typed && !own.includes(typed) ? typed : own[0]) || null;
  };
}

const modeOf = ({ mode, note }: Log) => mode ?? (note === 'coread' ? 'together' : null);

/** What the family has logged for a child, as it stands now. */
export function issueStatement(
  service: Service,
  who: Member,
  body: FieldsOf<StatementRequest>,
): StatementSnapshot {
  const { db, now } = service;
  const { from, to } = periodOf(body);
  const childId = body.required('child_id', 64);
  const child = getRow(db, who.familyId, 'children', childId);
  if (!child || child.deleted) throw new Refusal(404, 'statement_child_missing');
  const { name, birthday } = valuesOf(child) as { name: string; birthday: string | null };
  // A reading with no time at all has an empty read_at, which is less than any day and so drops
  // out.
  const logs = liveRows(db, who.familyId, 'reading_logs', childId)
    .map(readingOf)
    .filter(({ read_at }) => read_at.slice(0, 10) >= from && read_at.slice(0, 10) <= to)
    .sort((a, b) => (a.read_at < b.read_at ? 1 : -Number(a.read_at > b.read_at)));
  if (logs.length === 0) throw new Refusal(400, 'statement_empty');

  const attempts = `statement:${who.familyId}`;
  // Comes after the other checks, so a request that they refuse doesn't get as far as the limit.
  if (!mayAttempt(service, attempts, MOST_A_DAY, DAY_MS))
    throw new Refusal(429, 'statement_too_often');

  const signerOf = signers(service, who);
  // Keeps the order of logs, since the books below find their title and date by the same index.
  // Zero minutes become null.
  const rows = logs.map((log) => ({
    date: log.read_at.slice(0, 10),
    title: bookFor(db, who.familyId, log.book_id)?.title ?? '',
    mode: modeOf(log),
    minutes: log.duration_min || null,
    signer: signerOf(log),
  }));
  const books = new Map<string, StatementSnapshot['books'][number]>();
  logs.forEach(({ book_id }, at) => {
    const { title, date } = rows[at];
    // The newest reading comes first, so `last` stays as it is set here.
    const book = books.get(book_id) ?? { title, last: date, times: 0 };
    books.set(book_id, { ...book, times: book.times + 1 });
  });
  // The options come unchecked from the phone. Only an explicit false turns one off, so a missing
  // or odd value leaves it on.
  const options = body.raw('options') as Partial<StatementSnapshot['options']> | undefined;
  // The time where the phone is, which may be in another time zone than the service.
  const issued = localTime(now(), zoneIn(body));
  // On 2026-03-03 the serial starts with 260303. Books with equally many readings stay in the
  // order of their newest reading, as the sort is stable. With 23 books, 20 are listed and
  // books_more is 3, while the totals count all 23.
  return {
    token: randomText(service, 24, SIGNS),
    serial: `${issued.slice(2, 10).replaceAll('-', '')}-${randomText(service, 5, '23456789')}`,
    created_at: issued.slice(0, 16),
    child_name: name,
    age_months: ageMonthsAt(birthday, parseDay(issued)),
    date_from: from,
    date_to: to,
    class_name: body.text('class_name', Limits.statementClass),
    layout: body.text('layout', 10) === 'phone' ? 'phone' : 'a4',
    options: {
      minutes: options?.minutes !== false,
      signer: options?.signer !== false,
      signature: options?.signature !== false,
    },
    totals: {
      books: books.size,
      times: rows.length,
      minutes: rows.reduce((sum, { minutes }) => sum + (minutes ?? 0), 0),
      days: new Set(rows.map(({ date }) => date)).size,
    },
    rows,
    books: [...books.values()].sort((a, b) => b.times - a.times).slice(0, BOOKS_LISTED),
    books_more: Math.max(0, books.size - BOOKS_LISTED),
  };
}
