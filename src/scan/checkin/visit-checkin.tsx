/*
 * Connects the check-in sheet to a visit. Values come from `state`, and choices go back into the
 * visit through `patchForm` and `visit.put`, so the only state kept here is whether the prompt for
 * minutes is open. The opened book passes through two steps: `shown` swaps in the stored record,
 * and `confirm` drops the scanned ISBN while the book has no name. Logging, correcting and opening
 * the book all start from `confirm`, which is empty when no sheet is open.
 */
import { router } from 'expo-router';
import { useState } from 'react';

import { isUnidentified } from '@/lib/book-title';
import { toggled } from '@/lib/toggled';
import { wholeNumber } from '@/lib/whole-number';
import { MAX_MINUTES } from '@/log/entry/log-draft';
import { getBook } from '@/store/books';
import { useLocalLoad } from '@/store/use-local-load';
import { serviceOffers } from '@/sync/service-offers';
import { PromptModal } from '@/ui/prompt-modal';
import { useStrings } from '@/ui/use-strings';

import { shootCoverFor, typeTitle } from '../barcode/unknown-scan';
import { hideBanner } from '../camera/tell';
import { startNotThis } from '../correct/not-this';
import { setCapture } from '../visit/capture';
import { closeSheet } from '../visit/sheets';
import { type VisitState } from '../visit/state';
import { inVisit, type Visit } from '../visit/visit';
import { CheckinSheet } from './checkin-sheet';
import { patchForm } from './find-volume';
import { type CheckinHow, reactionTarget, submitCheckin } from './submit-checkin';
import { useReactionDue } from './use-reaction-due';

interface VisitCheckinProps {
  visit: Visit;
  /**
   * The state as of this render. Handlers that go on after an await ask `visit.get()` instead,
   * because this value may be old by then.
   */
  state: VisitState;
  /** The page is in front. */
  active: boolean;
}

/** The check-in sheet of a visit, and the prompt for minutes that the sheet doesn't offer. */
export function VisitCheckin({ visit, state, active }: VisitCheckinProps) {
  const { scan: t } = useStrings();
  const [asksMinutes, setAsksMinutes] = useState(false);
  const { sheets, form, children, childId, access, capture } = state;
  const opened = sheets.checkin;
  const bookId = opened?.book.id;
  // The book may get its name while the sheet is open.
  const { data: book } = useLocalLoad(
    async () => (bookId ? getBook(visit.idNow(bookId)) : null),
    bookId,
  );
  // The record from the store wins. Until it is loaded, or if there is none, the book that the
  // sheet was opened with stands in.
  const shown = opened && { ...opened, book: book ?? opened.book };
  // As long as the book has no name, nobody can tell that it is the wrong one. Without `scanIsbn`,
  // the sheet leaves out the link "Not this book?".
  const confirm = shown && isUnidentified(shown.book) ? { ...shown, scanIsbn: null } : shown;
  // With a child's access there is no target, so the question about the book is never asked.
  const target = access.isChild ? null : reactionTarget(confirm, form);
  // The hook stands on the left because it has to run in every render; behind a false `target !==
  // null` it would be skipped. The check itself is needed because the hook keeps its old answer
  // for a moment after the target has become null.
  const asksReaction = useReactionDue(target, childId) && target !== null;
  const childName = children.find(({ id }) => id === childId)?.name ?? null;

  const submit = (how: CheckinHow) => inVisit(visit, submitCheckin(visit, how, asksReaction));
  // The sheet is only suspended while `capture` is 'volume'. It stays open in the visit's state,
  // and the form with it.
  const shootVolume = () => {
    hideBanner(visit);
    setCapture(visit, 'volume');
  };
  // Logs the reading of a book without a name, then sees to the name. Where the service reads
  // photos, the camera opens without waiting for the log. Otherwise the title is asked for only
  // after the log has ended, since a failed one brings the sheet back.
  const logThenName = () => {
    if (!confirm) return;
    const placeholderId = confirm.book.id;
    const logged = submit('stay');
    if (serviceOffers(confirm.book).readsPhotos) return shootCoverFor(visit, placeholderId);
    void logged.then(() => {
      // If the reading could not be logged, its sheet has come back and goes first.
      const isFree = visit.live() && !visit.closing && !visit.get().sheets.checkin;
      if (isFree) typeTitle(visit, { placeholderId });
    });
  };
  const correct = async () => {
    // There is no scanned ISBN if the book has no name yet or wasn't opened by a scan, and then
    // there is nothing to correct.
    if (!confirm?.scanIsbn) return;
    const { book, isNew: wasNew, scanIsbn: isbn } = confirm;
    // The sheet goes first because `startNotThis` may open one of its own.
    await closeSheet(visit, 'checkin');
    // No draft is involved, as the book comes from the sheet and not from a question in the inbox.
    const notThis = { bookId: book.id, isbn, mode: 'checkin' as const, draftId: null };
    await startNotThis(visit, notThis, { taken: { bookId: book.id, wasNew }, place: null });
  };
  // The prompt closes whatever was typed. If the text gives no number, or 0, the duration stays as
  // it was.
  const setMinutes = (text: string) => {
    setAsksMinutes(false);
    const minutes = wholeNumber(text, MAX_MINUTES);
    if (minutes) patchForm(visit, { duration: minutes });
  };
  return (
    <>
      <CheckinSheet
        confirm={confirm}
        suspended={capture === 'volume'}
        covered={!active}
        onClose={() => void closeSheet(visit, 'checkin')}
        onOpenBook={() =>
          confirm && router.push({ pathname: '/book/[id]', params: { id: confirm.book.id } })
        }
        volPicks={form.picks}
        onToggleVolume={(id) => patchForm(visit, { picks: [...toggled(form.picks, id)] })}
        onShootVolume={shootVolume}
        recognizedId={form.recognizedId}
        childrenList={children}
        childId={childId}
        onPickChild={(id) => visit.put({ childId: id })}
        duration={form.duration}
        onPickDuration={(duration) => patchForm(visit, { duration })}
        onAskDuration={() => setAsksMinutes(true)}
        mode={form.mode}
        onPickMode={(mode) => patchForm(visit, { mode })}
        onLogThenName={logThenName}
        reaction={asksReaction ? { value: form.reaction, tags: form.tags, childName } : null}
        onReact={(reaction, tags) => patchForm(visit, { reaction, tags })}
        onNotThis={access.isChild ? undefined : () => void correct()}
        onSubmit={(how) => void submit(how)}
      />
      <PromptModal
        visible={asksMinutes}
        title={t.durationTitle}
        placeholder={t.durationPh}
        keyboardType="number-pad"
        onSubmit={setMinutes}
        onCancel={() => setAsksMinutes(false)}
      />
    </>
  );
}
