import { type FamilyMember, isOwnSignature, memberSignature } from '@/api/family-members';
import { Limits } from '@/constants/limits';
import { beginning } from '@/lib/beginning';
import { changedIn } from '@/lib/changed-in';
import { localDate, localDateTime, yesterday } from '@/lib/day';
import { wholeNumber } from '@/lib/whole-number';
import { type ListedLog, type LogPatch, type ReadingMode } from '@/store/reading-logs';

import { MAX_MINUTES, MAX_PAGE } from '../entry/log-draft';

/** Who read with the child: a member of the family, or somebody whose name is typed. */
export type Reader = { memberId: string } | { name: string };

export interface LogForm {
  when: Date;
  minutes: string;
  page: string;
  mode: ReadingMode | null;
  childId: string | null;
  reader: Reader;
  /** Null if the log is about a whole set, or about a book that isn't a volume. */
  volumeId: string | null;
}

/** What the user may change. */
export interface EditRights {
  /** A child corrects a log on its own device. */
  isChild: boolean;
  /** The family lets the child write logs by hand. */
  manualLog: boolean;
  canEditReader: boolean;
}

const MOST_NAMES = 4;

/** Whether only fewer minutes and another page can be entered, since the rest was measured. */
export const isLocked = ({ isChild, manualLog }: EditRights): boolean => isChild && !manualLog;

function readTime(readAt: string): Date {
  const parts = /^(\d{4})-(\d\d)-(\d\d)(?:[ T](\d\d?):(\d\d))?/.exec(readAt);
  if (!parts) return new Date();
  const [y, m, d, hour = 0, minute = 0] = parts.slice(1).map((part) => Number(part ?? 0));
  return new Date(y!, m! - 1, d, hour, minute);
}

function readerOf({ user_id, user_name }: ListedLog, members: FamilyMember[]): Reader {
  const member = members.find(({ id }) => id === user_id);
  if (member && (!user_name || isOwnSignature(member, user_name))) return { memberId: member.id };
  return { name: user_name ?? '' };
}

export const setOf = (log: ListedLog): string | null =>
  log.book_kind === 'set' ? log.book_id : log.book_kind === 'volume' ? log.book_parent_id : null;

export const formOf = (log: ListedLog, members: FamilyMember[]): LogForm => ({
  when: readTime(log.read_at),
  minutes: log.duration_min ? String(log.duration_min) : '',
  page: log.page_no ? String(log.page_no) : '',
  mode: log.mode || null,
  childId: log.child_id,
  reader: readerOf(log, members),
  volumeId: log.book_kind === 'volume' ? log.book_id : null,
});

const minuteOf = (readAt: string) => readAt.slice(0, 16).replace('T', ' ');

/** Whether the log moves to a day before yesterday. That is too late to count for a streak. */
export const leavesStreak = ({ when }: LogForm, log: ListedLog): boolean =>
  localDate(when) !== log.read_at.slice(0, 10) && localDate(when) < yesterday();

function signaturePatch(form: LogForm, log: ListedLog, members: FamilyMember[]): LogPatch {
  const { reader } = form;
  if ('name' in reader) {
    const name = beginning(reader.name.trim(), Limits.readerName);
    return name && name !== log.user_name ? { user_name: name } : {};
  }
  const member = members.find(({ id }) => id === reader.memberId);
  if (!member) return {};
  const signature = memberSignature(member);
  return {
    ...(member.id !== log.user_id && { user_id: member.id }),
    ...(signature !== log.user_name && { user_name: signature }),
  };
}

interface PatchContext extends EditRights {
  members: FamilyMember[];
  /** Whether the user could choose among the volumes of a set. */
  hasVolumes: boolean;
}

export function patchOf(form: LogForm, log: ListedLog, context: PatchContext) {
  const { isChild, canEditReader, members, hasVolumes } = context;
  const typed = wholeNumber(form.minutes);
  const minutes = typed && Math.min(typed, MAX_MINUTES);
  const readAt = `${localDateTime(form.when).slice(0, 16)}:00`;
  const patch = {
    read_at: readAt,
    duration_min: minutes,
    page_no: wholeNumber(form.page, MAX_PAGE),
    mode: form.mode,
    child_id: form.childId,
  } satisfies LogPatch;

  if (isChild) {
    const own = { ...patch, mode: log.mode || null, child_id: log.child_id };
    const had = log.duration_min ?? 0;
    if (isLocked(context)) {
      const fewer = had && minutes ? Math.min(minutes, had) : log.duration_min;
      return { ...own, read_at: log.read_at, duration_min: fewer };
    }
    const isGuessed = minuteOf(readAt) !== minuteOf(log.read_at) || (minutes ?? 0) > had;
    return { ...own, ...(isGuessed && { untimed: true }) };
  }

  const setId = setOf(log);
  const bookId = setId && hasVolumes ? (form.volumeId ?? setId) : log.book_id;
  return {
    ...patch,
    ...(bookId !== log.book_id && { book_id: bookId }),
    ...(canEditReader && form.mode !== 'solo' && signaturePatch(form, log, members)),
  };
}

/** The part of the patch that differs from the log. Times are compared by the minute. */
export function changesOf(patch: LogPatch, log: ListedLog): LogPatch {
  const { read_at: readAt, ...changes } = changedIn(patch, log);
  const isMoved = readAt && minuteOf(readAt) !== minuteOf(log.read_at);
  return { ...changes, ...(isMoved && { read_at: readAt }) };
}

/** Readers outside the family whose names were typed lately. */
export function recentReaderNames(
  logs: Pick<ListedLog, 'user_name'>[],
  members: Pick<FamilyMember, 'relation' | 'display_name'>[],
): string[] {
  const own = new Set(
    members.flatMap((member) => [member.relation, member.display_name].map((name) => name?.trim())),
  );
  const names = new Set<string>();
  for (const log of logs) {
    const name = log.user_name?.trim();
    if (name && !own.has(name)) names.add(name);
    if (names.size === MOST_NAMES) break;
  }
  return [...names];
}
