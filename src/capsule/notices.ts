import { splitNotice } from '@/lib/split-notice';
import { announce } from '@/platform/announce';
import { noteUnsaved } from '@/store/unsaved';
import { currentStrings } from '@/strings';

import { keepEntry } from './inbox';
import { changeCapsule, getCapsuleState } from './state';
import { withoutLingering } from './tasks';
import { type InboxEntry, type Notice, type NoticeTone } from './types';

/**
 * The capsule types a notice letter by letter. How long the notice stays after that: alone, and
 * with others waiting.
 */
const ALONE_MS = 3000;
const IN_RUN_MS = 2000;
/** How long a notice stays once its line is typed, if a newer one has come meanwhile. */
const CUT_MS = 900;
/** The longest that a notice stays in all, however long its line takes to be typed. */
const CAP_MS = 8000;
/** When so many notices wait, they are shown as one. */
const MERGED_FROM = 4;

export interface NoticeOptions {
  /** When left out, the text is split into title and detail. */
  detail?: string | null;
  tone?: NoticeTone;
  /** Where a tap leads, in the app or on the web. */
  route?: string | null;
  /** False: the notice is shown, but not kept in the inbox. */
  inbox?: boolean;
  /** True: the notice is kept in the inbox, but not shown. */
  silent?: boolean;
  /** The inbox counts the notice as unseen. */
  unread?: boolean;
  retry?: InboxEntry['retry'];
  ref?: string | null;
  action?: string | null;
  /** A new notice is merged into the one of the same group that waits or shows. */
  group?: string | null;
  mergeLabel?: ((count: number) => string | null) | null;
}

interface Waiting {
  notice: Notice;
  group: string | null;
  mergeLabel: NoticeOptions['mergeLabel'];
  count: number;
}

interface Showing {
  group: string | null;
  count: number;
  since: number;
  staysMs: number;
  /** The capsule has begun to type the line. */
  presenting: boolean;
  /** When the line was fully typed, and the title that it showed. */
  settled: { at: number; title: string } | null;
  /** A newer notice came while the line was being typed. */
  cut: boolean;
}

let lastId = 0;
let waiting: Waiting[] = [];
let showing: Showing | null = null;
/** How many notices have been shown in a row, since the last time that none waited. */
let run = 0;
let expiry: ReturnType<typeof setTimeout> | undefined;

const endIn = (ms: number) => {
  clearTimeout(expiry);
  expiry = setTimeout(dismissNotice, Math.max(0, ms));
};

const untilCap = ({ since }: Showing) => since + CAP_MS - Date.now();

/** Tells the user, in the capsule and in the inbox. */
export function notify(text: string, options: NoticeOptions = {}): void {
  const { tone = 'info', route = null, group = null, mergeLabel = null } = options;
  if (tone === 'error') noteUnsaved();
  const parts =
    options.detail === undefined
      ? splitNotice(text)
      : { title: text.trim(), detail: options.detail };
  const said = { title: parts.title || text, detail: parts.detail, tone, route };

  if (options.inbox !== false) {
    const { retry = null, ref = null, action = null } = options;
    void keepEntry({ ...said, retry, ref, action }, options.unread ?? false);
  }
  if (options.silent || (group && countUp(group, said, mergeLabel))) return;

  const notice = { id: ++lastId, ...said, index: 0, total: 0 };
  waiting.push({ notice, group, mergeLabel, count: 1 });
  if (!showing) showNext();
  else if (showing.presenting && !showing.settled) showing.cut = true;
  else endIn((showing.settled?.at ?? showing.since) + CUT_MS - Date.now());
}

/**
 * Merges a new notice into the notice of its group that waits or shows. The merged notice counts
 * both, and a tap on it opens the page of the new one. False when the group has no other notice.
 */
function countUp(
  group: string,
  said: Pick<Notice, 'title' | 'detail' | 'route'>,
  mergeLabel: NoticeOptions['mergeLabel'],
): boolean {
  const same = waiting.find((other) => other.group === group);
  if (same) {
    same.count += 1;
    const title = same.mergeLabel?.(same.count) ?? said.title;
    same.notice = { ...same.notice, ...said, title };
    return true;
  }
  const { notice } = getCapsuleState();
  if (!showing || !notice?.title || showing.group !== group) return false;

  showing.count += 1;
  const title = mergeLabel?.(showing.count);
  if (!title) return true;
  if (showing.settled && title !== notice.title) {
    // The changed line is typed again, and its time starts when that is done.
    showing.settled = null;
    endIn(untilCap(showing));
  }
  changeCapsule({ notice: { ...notice, ...said, title } });
  return true;
}

function showNext(): void {
  if (waiting.length >= MERGED_FROM) {
    const count = waiting.reduce((sum, one) => sum + one.count, 0);
    const failed = waiting.some(({ notice }) => notice.tone === 'error');
    waiting = [];
    run = 0;
    show(
      {
        id: ++lastId,
        title: currentStrings().capsule.merged(count),
        detail: null,
        tone: failed ? 'error' : 'info',
        route: null,
        index: 0,
        total: 0,
      },
      null,
      1,
    );
    return;
  }
  const next = waiting.shift();
  if (!next) {
    changeCapsule({ notice: null });
    return;
  }
  run += 1;
  const place = waiting.length > 0 ? { index: run, total: run + waiting.length } : {};
  show({ ...next.notice, ...place }, next.group, next.count);
}

function show(notice: Notice, group: string | null, count: number): void {
  const staysMs = waiting.length > 0 ? IN_RUN_MS : ALONE_MS;
  showing = {
    group,
    count,
    since: Date.now(),
    staysMs,
    presenting: false,
    settled: null,
    cut: false,
  };
  changeCapsule({ notice, tasks: withoutLingering() });
  announce([notice.title, notice.detail].filter(Boolean).join(' '));
  endIn(staysMs);
}

/** The notice ends now, and the next one shows. */
export function dismissNotice(): void {
  clearTimeout(expiry);
  showing = null;
  if (waiting.length === 0) run = 0;
  showNext();
}

/** Drops the notice on show and all that wait; the inbox keeps them. */
export function yieldNotices(): void {
  if (!showing && waiting.length === 0) return;
  forgetNotices();
  changeCapsule({ notice: null });
}

export function forgetNotices(): void {
  clearTimeout(expiry);
  waiting = [];
  showing = null;
  run = 0;
}

/** The capsule calls this when it begins to type the notice… */
export function noticePresenting(id: number): void {
  if (!showing || showing.presenting || getCapsuleState().notice?.id !== id) return;
  showing.presenting = true;
  endIn(untilCap(showing));
}

/** …and this when the notice is fully typed. Only then does its time begin to run. */
export function noticeSettled(id: number): void {
  const { notice } = getCapsuleState();
  if (!showing || notice?.id !== id || showing.settled?.title === notice.title) return;
  showing.presenting = true;
  showing.settled = { at: Date.now(), title: notice.title };
  endIn(Math.min(showing.cut ? CUT_MS : showing.staysMs, untilCap(showing)));
}
