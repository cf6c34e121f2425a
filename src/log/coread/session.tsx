import { useLocalSearchParams } from 'expo-router';
import { createContext, type ReactNode, use, useEffect, useState } from 'react';

import { type AccessRecord, getMyAccess, useMyAccess } from '@/api/access';
import { setCurrentChildId } from '@/api/current-child';
import { type UiLang } from '@/api/languages';
import { notify } from '@/capsule';
import { useHandler } from '@/lib/use-handler';
import { useLive } from '@/lib/use-live';
import { isWordless } from '@/lib/text-form';
import { onAppActive } from '@/platform/app-state';
import { type Child } from '@/store/children';
import { listLogsForBook, type ReadingMode } from '@/store/reading-logs';
import { useLocalLoad } from '@/store/use-local-load';
import { type UiStrings } from '@/strings';
import { useBookId } from '@/sync/use-book-id';
import { useStrings, useUiLang } from '@/ui/use-strings';

import { closeSession } from './close-session';
import { loadSession, type SessionData } from './load-session';
import { type CoreadTimer, keepTimer, minutesSince, readTimer, startOnReturn } from './timer';

export type Pane = 'notes' | 'words';

const START_AMONG = 1000;

const NOTHING: SessionData = {
  book: null,
  contentLang: 'auto',
  notes: [],
  words: [],
  otherLogs: [],
  children: [],
  childId: null,
  mode: null,
};

/** Whether the user may not log readings. A child on its own device always may. */
export const logDenied = (access: AccessRecord | null): boolean =>
  !!access && !access.isChild && !access.perms.log;

function useSessionState() {
  const params = useLocalSearchParams<{
    id: string;
    logId?: string;
    shelve?: string;
    mode?: string;
  }>();
  const t = useStrings();
  const uiLang: UiLang = useUiLang() === 'en' ? 'en' : 'zh';
  const access = useMyAccess();
  const bookId = useBookId(params.id);
  const shelveId = useBookId(params.shelve);
  const timer = useTimer(params.id, bookId, params.logId ?? null, access.isChild, t);
  const { logId, startedAt, finishedAt } = timer;

  const load = useLocalLoad(() => loadSession(bookId, logId), `${params.id} ${logId}`);
  const data = load.data ?? NOTHING;
  const child = childOf(data, timer.childId);
  // A reading may begin before the children are loaded. Once they are, it is noted for one of them.
  const unnoted = startedAt !== null && !timer.childId && child?.id;
  useEffect(() => {
    if (unnoted) timer.readTo(unnoted);
  }, [unnoted, timer]);

  const [pane, setPane] = useState<Pane>('notes');
  const [tipOffset] = useState(() => Math.floor(Math.random() * START_AMONG));
  const [mode = data.mode, setMode] = useState<ReadingMode | null | undefined>(
    params.mode === 'together' || params.mode === 'solo' ? params.mode : undefined,
  );
  const measured = minutesSince(startedAt, finishedAt);
  const [minutes = measured, setMinutes] = useState<number>();
  /** What was written down in this sitting, the newest first. */
  const [added, setAdded] = useState<{ notes: string[]; words: string[] }>({
    notes: [],
    words: [],
  });

  return {
    t,
    uiLang,
    access,
    /** The id that the page was opened with. A sync may have changed `bookId` since. */
    openedId: params.id,
    bookId,
    shelveId: shelveId ?? null,
    load,
    ...data,
    child,
    /** The latest other reading of this book: by this child, or by no particular one. */
    lastLog: data.otherLogs.find(({ child_id: of }) => !of || of === child?.id) ?? null,
    wordless: isWordless(data.book),
    chooseChild(id: string) {
      timer.readTo(id);
      void setCurrentChildId(id).catch(() => {});
    },
    phase: finishedAt ? ('after' as const) : ('read' as const),
    pane,
    setPane,
    /**
     * Decides which of the cards with things to talk about comes first. It is kept here, so that
     * the same card comes first again after the user has looked at the words.
     */
    tipOffset,
    mode,
    setMode,
    ...timer,
    /** The minutes as they were measured; `minutes` may have been changed by hand. */
    measured,
    minutes,
    setMinutes,
    span: spanSince(startedAt, finishedAt),
    finish() {
      setMinutes(undefined);
      timer.finish(child?.id);
    },
    /** The new notes and words, without those that were deleted again. */
    added: { notes: stillIn(data.notes, added.notes), words: stillIn(data.words, added.words) },
    noteAdded: (id: string) => setAdded((was) => ({ ...was, notes: [id, ...was.notes] })),
    wordAdded: (id: string) => setAdded((was) => ({ ...was, words: [id, ...was.words] })),
    /** Shows a notice about the book that is being read. */
    tell(title: string, extra?: string, tone: 'success' | 'info' | 'error' = 'success') {
      const of = data.book && t.common.bookTitle(data.book.title);
      const detail = [of, extra].filter(Boolean).join(' · ') || null;
      notify(title, { tone, detail, route: `/book/${bookId}` });
    },
  };
}

export type Session = ReturnType<typeof useSessionState>;

const stillIn = (rows: { id: string }[], ids: string[]): string[] =>
  ids.filter((id) => rows.some((row) => row.id === id));

const childOf = ({ children, childId }: SessionData, chosenId?: string | null): Child | null =>
  children.find(({ id }) => id === chosenId) ?? children.find(({ id }) => id === childId) ?? null;

/** When the reading began and ended. It may be logged hours later. */
const spanSince = (startedAt: number | null, now = Date.now()) => ({
  startedAt: startedAt ?? now,
  finishedAt: now,
});

/**
 * Times the reading. If a reading of this book was left open, that one goes on, and keeps the log
 * that a check-in has written for it. A child's own device starts the timer at once.
 */
function useTimer(
  openedId: string,
  bookId: string,
  checkedIn: string | null,
  isChild: boolean,
  t: UiStrings,
) {
  const [timer, setTimer] = useState<CoreadTimer>({ bookId, startedAt: null, logId: checkedIn });
  const { startedAt, finishedAt, childId, logId = null } = timer;
  const begin = useLive();
  const change = (by: Partial<CoreadTimer>) => {
    const next = { ...timer, ...by, bookId };
    setTimer(next);
    keepTimer(next);
  };
  const start = () => change({ startedAt: Date.now(), finishedAt: undefined });
  const finish = (to?: string) => change({ finishedAt: Date.now(), childId: to });
  const readTo = (to: string) => change({ childId: to });
  const back = () =>
    change({ startedAt: startOnReturn(startedAt, isChild), finishedAt: undefined });
  const restore = useHandler(async () => {
    const isLive = begin();
    const [kept, access, logs] = await Promise.all([
      readTimer(bookId),
      getMyAccess().catch(() => null),
      logId ? listLogsForBook(bookId).catch(() => []) : [],
    ]);
    if (!isLive()) return;
    const child = logs.find(({ id }) => id === logId)?.child_id;
    const isSiblings = child && kept?.childId && kept.childId !== child;
    // A check-in belongs to the stored reading, unless that reading has another check-in, has ended
    // or is a sibling's. Then the check-in is for a new reading.
    const isOther =
      logId && kept?.logId !== logId && (kept?.logId || kept?.finishedAt || isSiblings);
    const before = isSiblings && !kept.logId ? kept : kept?.before;
    if (logDenied(access)) {
      notify(t.permDeniedLog, { tone: 'info' });
      closeSession(bookId);
    } else if (kept && !isOther) change({ ...kept, logId: logId ?? kept.logId });
    else if (before || access?.isChild)
      change({ before, startedAt: access?.isChild ? Date.now() : null });
  });
  useEffect(() => void restore(), [openedId, restore]);
  const comeBack = useHandler((inFront: boolean) => {
    const since = startOnReturn(startedAt, isChild);
    if (inFront && !finishedAt && since !== startedAt) change({ startedAt: since });
  });
  useEffect(() => onAppActive(comeBack), [comeBack]);
  return { startedAt, finishedAt, childId, logId, start, finish, readTo, back };
}

const Context = createContext<Session | null>(null);

/** Lets all parts of the reading mode share one reading of one book. */
export const SessionProvider = ({ children }: { children: ReactNode }) => (
  <Context value={useSessionState()}>{children}</Context>
);

export function useSession(): Session {
  const session = use(Context);
  if (!session) throw new Error('Only for parts of a reading');
  return session;
}
