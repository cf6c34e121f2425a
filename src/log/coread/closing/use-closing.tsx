/*
 * Holds what the closing form has been told and turns it into a logged reading, or leaves without
 * one. The draft feeds a badge preview while it is edited, and `record` and `skip` are the two
 * ways out. `record` writes first, then clears the timer, settles badges, asks about the shelf and
 * leaves; `skip` writes no reading but shares the last two steps. `isDone` and `leaving` are
 * shared by both, so that once one way out has been taken, another tap does nothing.
 */
import { useNavigation } from 'expo-router';
import { useRef, useState } from 'react';

import { getMyAccess } from '@/api/access';
import { notify } from '@/capsule';
import { queueLookupAndWatch } from '@/jobs/identify-watch';
import { isUnidentified } from '@/lib/book-title';
import { inBackground } from '@/lib/in-background';
import { scopeGuard } from '@/lib/scope';
import { useAction } from '@/lib/use-action';
import { useLive } from '@/lib/use-live';
import { useLoad } from '@/lib/use-load';
import { wholeNumber } from '@/lib/whole-number';
import { inboxMilestones } from '@/milestones/badge-news';
import { pendingLogFor, pendingMilestones } from '@/milestones/preview';
import { markMilestonesSeen } from '@/milestones/seen-badges';
import { armReviewAsk } from '@/jobs/review-ask';
import { shelfAskDue } from '@/shelf/asks/leave-ask';
import { loadSetAsk } from '@/shelf/asks/set-ask';
import { ShelfAskFlow, type ShelfAskRequest } from '@/shelf/asks/shelf-ask-flow';
import { isOnShelf } from '@/store/shelf';
import { currentSigner } from '@/store/signer';
import { syncFresh } from '@/sync';
import { SPLIT_LEAVE_MS } from '@/ui/capsule';
import { afterSystemAlert } from '@/ui/overlay';
import { isSure } from '@/ui/questions';
import { whenInFront } from '@/ui/when-in-front';

import { afterReading } from '../../after-reading';
import { MAX_PAGE } from '../../entry/log-draft';
import { type ChildFeeling } from '../../reaction/child-feel-card';
import { closeSession } from '../close-session';
import { logDenied, useSession } from '../session';
import { clearTimer } from '../timer';
import { returnToBook } from './return-to-book';
import { writeReading } from './write-reading';

interface ClosingDraft {
  /**
   * Kept as typed. `wholeNumber` with `MAX_PAGE` turns it into a number for both the preview and
   * the log.
   */
  page: string;
  note: string;
  /**
   * The child that the note is about, chosen apart from the child that the reading is logged for.
   */
  noteChildId: string | null;
  /** Whether a child lets the family see its note. */
  shareNote: boolean;
  /**
   * Counts for the log only when a child is using the app: `record` writes false for a grown-up.
   */
  finished: boolean;
  feeling: ChildFeeling;
}

const NOTHING: ClosingDraft = {
  page: '',
  note: '',
  noteChildId: null,
  shareNote: false,
  finished: false,
  feeling: { reaction: null, tags: [] },
};

const pause = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

/** Turns the session into a reading in the log, or leaves without one. */
export function useClosing({ addChild }: { addChild: () => void }) {
  const session = useSession();
  const { t, access, bookId, openedId, logId, shelveId, book, child, startedAt } = session;
  const { isChild } = access;
  const navigation = useNavigation();
  const [draft, setDraft] = useState(NOTHING);
  const [leaving, setLeaving] = useState(false);
  /** True once the reading is settled, so that another tap does not log it twice. */
  const isDone = useRef(false);
  const begin = useLive();
  const preview = useBadgePreview(draft);
  const shelf = useShelfAsk();

  // Waits out `SPLIT_LEAVE_MS`, then waits for the screen to be in front, and only then calls
  // `go`. The liveness check is taken before both waits, so a `go` that has become stale by then
  // is dropped. `leaving` is not set back here, which keeps the buttons shut until the screen is
  // gone.
  const leave = async (go: () => void) => {
    const isLive = begin();
    setLeaving(true);
    await pause(SPLIT_LEAVE_MS);
    await new Promise<void>((inFront) => whenInFront(navigation, inFront));
    if (isLive()) go();
  };
  const quit = () => closeSession(bookId);

  /** The badges on the card have been seen: they only go into the inbox, and are not celebrated. */
  const settleBadges = async () => {
    // Without a preview the list is empty: no review ask is armed, and the two calls below get
    // nothing to mark or to file.
    const fresh = preview?.fresh ?? [];
    if (fresh.length > 0) armReviewAsk();
    const childId = child?.id ?? null;
    // Awaited, so the badges reach the inbox only after they have been marked as seen.
    await markMilestonesSeen(
      childId,
      fresh.map(({ id }) => id),
    );
    inboxMilestones(fresh, child?.name ?? null, childId);
  };

  /** Looks up a book without a name, after a sync: the service has to know of the book first. */
  const lookUpUnnamed = async () => {
    // A child never starts a lookup, and a book that already has a name needs none.
    if (isChild || !book || !isUnidentified(book)) return;
    // Checks the set or book that would be shelved, which may differ from the book that was read.
    if (await isOnShelf(shelveId ?? bookId)) return;
    await syncFresh();
    await queueLookupAndWatch(bookId, { isbn: book.isbn });
  };

  // The order matters: checks that write nothing come first, then the write, then `isDone`, then
  // the follow-ups that rely on the written log.
  const record = useAction(async (live) => {
    // `isDone` is a ref, so even a callback from an earlier render sees that it was set. `leaving`
    // is state and has the value of the render.
    if (isDone.current || leaving) return;
    // Nothing is written and `isDone` stays false, so the same button can record once a child has
    // been added.
    if (!child) {
      if (access.isManager) addChild();
      return;
    }
    // A failed request becomes null instead of an error, and `logDenied` decides what that means.
    if (logDenied(await scopeGuard()(getMyAccess().catch(() => null)))) {
      // Set although nothing was written, so that neither `record` nor `skip` starts again while
      // the screen leaves.
      isDone.current = true;
      notify(t.permDeniedLog, { tone: 'info' });
      return leave(quit);
    }
    const { finished, feeling, note } = draft;
    // For a grown-up this is false, and then `writeReading` saves no reaction and no poster is
    // asked for below.
    const isFinished = isChild && finished;
    // If this throws, `isDone` is still false and the next tap can try again.
    const written = await writeReading({
      bookId,
      logId,
      childId: child.id,
      ...session.span,
      minutes: session.minutes,
      page: wholeNumber(draft.page, MAX_PAGE),
      mode: isChild ? 'solo' : session.mode,
      finished: isFinished,
      feeling,
      note: { body: note, childId: draft.noteChildId, share: isChild && draft.shareNote },
    });
    isDone.current = true;
    void clearTimer(bookId);

    // This begins first. Otherwise `afterReading` would celebrate badges that the form has shown.
    inBackground('reading', settleBadges());
    // Only a grown-up's reading hands over the log to ask about; for a child `asksAbout` is false.
    afterReading(child.id, {
      hasPoster: isFinished,
      asksAbout: !isChild && { logId: written, bookId, minutes: session.minutes },
    });
    inBackground('reading', lookUpUnnamed());
    // The reading is stored by now, so a stale screen loses only the shelf question and the way
    // back.
    if (!live()) return;
    // A completed check-in gives the same id twice. A reading without one gives null and the new
    // id.
    await shelf.askThen([logId, written]);
    // A grown-up's note always counts here, a child's only when it is shared. A blank note leaves
    // `noted` out.
    const forFamily = !isChild || draft.shareNote;
    const told = {
      justLogged: String(Date.now()),
      ...(forFamily && note.trim() && { noted: '1' }),
      ...(isFinished && { poster: child.id }),
    };
    await leave(() => returnToBook(navigation as never, [bookId, openedId], told));
  });

  const skip = useAction(async (live) => {
    if (leaving || record.busy || isDone.current) return;
    // Only a typed note is worth a question. A page or a feeling is dropped without one.
    if (draft.note.trim()) {
      const { discardAsk: title, discard: label, goBack: stay } = t.coread;
      if (!(await isSure({ title, label, stay, kind: 'destructive' }))) return;
      // The next step may open a sheet or navigate, so it waits until the system's alert is out of
      // the way.
      await new Promise<void>(afterSystemAlert);
    }
    if (!live()) return;
    // A check-in has left a log even if the form is skipped, so the badges shown for it are
    // settled. Without a `logId` there is no log, and they stay unsettled.
    if (logId && child && preview) inBackground('reading', settleBadges());
    await shelf.askThen([logId]);
    await leave(quit);
  });

  return {
    draft,
    // Merges into the latest draft, so two changes before the next render do not undo each other.
    change: (part: Partial<ClosingDraft>) => setDraft((was) => ({ ...was, ...part })),
    preview,
    startedAt,
    leaving,
    busy: record.busy,
    record: record.run,
    skip: skip.run,
    shelfAsk: shelf.flow,
  };
}

export type Closing = ReturnType<typeof useClosing>;

/** The badges that this reading will bring, as far as the form tells by now. */
function useBadgePreview({ page, finished }: ClosingDraft) {
  const { phase, child, book, mode, access, logId, span } = useSession();
  const { isChild, childPerms } = access;
  // A child sees the preview only with the `badges` permission; a grown-up needs none.
  const isShown = phase === 'after' && child && book && (!isChild || childPerms?.badges);
  const until = { page_no: wholeNumber(page, MAX_PAGE), finished };
  // Holds what the preview depends on, so it loads again when one of these changes. For child
  // `mia`, book `b`, mode `together`, a grown-up, no check-in, page 7 and not finished it is
  // `mia,b,together,false,,7,false`.
  const key = isShown
    ? [child.id, book.id, mode, isChild, logId, until.page_no, finished].join()
    : '';
  const { data } = useLoad(async () => {
    if (!isShown) return null;
    // A failure to tell who signs does not cost the preview; it goes on with `NOBODY`.
    const { userId, userName } = await currentSigner().catch(() => NOBODY);
    const how = { logId, minutes: null, mode: isChild ? ('solo' as const) : mode };
    const reading = { ...how, ...until, userId, userName, at: new Date(span.finishedAt) };
    const earned = await pendingMilestones(child.id, pendingLogFor(book, reading));
    // Null instead of an empty list, so a preview that exists holds at least one new badge. `skip`
    // relies on this.
    return earned.fresh.length > 0 ? earned : null;
  }, key);
  return data ?? null;
}

/**
 * Read only when the preview loads, after the module has run, so it may stand below its use.
 */
const NOBODY = { userId: null, userName: null };

/** Asks, before the page is left, whether the book that was read belongs on the shelf. */
function useShelfAsk() {
  const { bookId, shelveId, book, access } = useSession();
  const { isChild, perms } = access;
  const [request, setRequest] = useState<ShelfAskRequest | null>(null);
  // Counts the questions, so that each request differs from the last even for the same book.
  const turn = useRef(0);
  // The resolver of the open question, kept from `askThen` until `done` calls it.
  const goOn = useRef<() => void>(undefined);

  const askThen = async (logIds: (string | null)[]): Promise<void> => {
    const mayShelve = !isChild || perms.inventory;
    const isDue = shelfAskDue(shelveId ?? bookId, bookId, logIds, mayShelve);
    // A check that fails counts as not due, so it does not hold up the leaving.
    if (!(await isDue.catch(() => false))) return;
    // Only a grown-up who came with a `shelveId` is asked about a set. Otherwise the target is the
    // book itself.
    const set = shelveId && book && !isChild ? await loadSetAsk(book) : null;
    turn.current += 1;
    // Stays pending until the flow reports that it is done, which is what keeps `record` and
    // `skip` from leaving under the question.
    await new Promise<void>((resolve) => {
      goOn.current = resolve;
      setRequest({ n: turn.current, bookId, target: set?.setId ?? bookId, set });
    });
  };
  const done = () => {
    setRequest(null);
    goOn.current?.();
  };
  return { askThen, flow: <ShelfAskFlow request={request} onDone={done} /> };
}
