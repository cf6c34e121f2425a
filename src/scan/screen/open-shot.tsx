/*
 * Decides what a tap on a shot's card leads to. openShot goes through the statuses in order and
 * ends in a sheet, a message or the removal of a finished card; a status without a branch does
 * nothing. Shots that belong to a lookup branch off to openLookup before the statuses they share
 * with other shots are tried. As all this runs on a tap and not while rendering, texts and offers
 * come from plain functions instead of hooks.
 */
import { dropCoverTask } from '@/jobs/cover-jobs';
import { currentStrings } from '@/strings';
import { serviceOffers } from '@/sync/service-offers';
import { IconCamera } from '@/ui/icons';
import { type Option } from '@/ui/option-sheet';

import { shootCoverFor, typeTitle } from '../barcode/unknown-scan';
import { openMatches } from '../lookup/look-up-cover';
import { clearDone } from '../shots/clear-done';
import { retryShot } from '../shots/cover-queue';
import { placeholderOf, removeShot } from '../visit/queue';
import { openSheet } from '../visit/sheets';
import { type ScanShot } from '../visit/shot';
import { askGuarded } from '../visit/tell';
import { type Visit } from '../visit/visit';

/** The option to type the title, which children leave to their parents. */
function byHand(visit: Visit, shot: ScanShot): Option[] {
  // An empty list lets the callers spread the result without a check of their own.
  if (visit.get().access.isChild) return [];
  // Ties the typed title to this shot and to its placeholder, if it has one.
  const of = { shotId: shot.id, placeholderId: placeholderOf(shot) };
  const label = currentStrings().scan.unresolvedManual;
  return [{ label, onPress: () => typeTitle(visit, of) }];
}

function askAboutUnknown(visit: Visit, shot: ScanShot): void {
  const { scan: t, byHand: says } = currentStrings();
  const typed = byHand(visit, shot);
  const byCover = {
    label: t.unresolvedShoot,
    icon: <IconCamera />,
    onPress: () => shootCoverFor(visit, placeholderOf(shot)),
  };
  // A child whose shot no service can read gets no options, and then the text changes to the one
  // for children. An adult has at least the typed title.
  const options = [...(serviceOffers(shot).readsPhotos ? [byCover] : []), ...typed];
  const body = options.length > 0 ? t.unresolvedBody : says.unknownForChild;
  // Filtering drops a missing ISBN, so the text does not begin with an empty line.
  openSheet(visit, 'options', {
    title: t.unresolvedTitle,
    intro: [shot.isbn && `ISBN ${shot.isbn}`, body].filter(Boolean).join('\n'),
    cancelLabel: t.unresolvedLater,
    options,
  });
}

function askAboutFailed(visit: Visit, shot: ScanShot): void {
  const { scan: t } = currentStrings();
  const { id, error, quotaBlocked } = shot;
  // The old cover task is dropped first, since the retry runs under the same id.
  const retry = () => {
    void dropCoverTask(id);
    retryShot(visit, id);
  };
  // A shot without an error text of its own gets the default one. Typing the title stands between
  // retry and removal, and is missing for children.
  openSheet(visit, 'options', {
    title: quotaBlocked ? t.quotaTitle : t.failedTitle,
    intro: error || t.failedDefault,
    options: [
      { label: t.retry, onPress: retry },
      ...byHand(visit, shot),
      { label: t.remove, tone: 'danger', onPress: () => removeShot(visit, id) },
    ],
  });
}

/** Opens the sheet with what a lookup has found, or why it has failed. */
function openLookup(visit: Visit, shot: ScanShot): void {
  const { id: taskId, jobId, uri: photoUri, status, identified, lookupBookId: bookId } = shot;
  // A lookup waiting for confirmation opens only if it has identified something; without that the
  // tap does nothing.
  if (status === 'confirm_match') openMatches(visit, shot);
  else if (status === 'confirm_lookup' && identified) {
    openSheet(visit, 'found', { taskId, jobId, photoUri, identified, bookId });
  } else if (status === 'failed') {
    // A failure uses the same sheet as a find, with nothing identified. The error counts as quota
    // if the quota blocked it, and as unsent if the shot never got a job id. One without a job
    // that was blocked fills both; one with a job that failed otherwise leaves both null.
    const quota = shot.quotaBlocked ? shot.error : null;
    const unsent = jobId ? null : shot.error;
    const nothing = { identified: null, bookId: null, quota, unsent };
    openSheet(visit, 'found', { taskId, jobId, photoUri, ...nothing });
  }
}

/** A tap on a shot's card. */
export function openShot(visit: Visit, shot: ScanShot): void {
  const { id: shotId, status, extracted, candidates, createTitle: typedTitle } = shot;
  // The order matters from here on: lookup shots can also be confirm_match or failed, so they must
  // be caught before the general branches for those two.
  if (status === 'done') clearDone(visit, shotId);
  else if (status === 'unresolved') askAboutUnknown(visit, shot);
  else if (status === 'handed') {
    const { scan: t } = currentStrings();
    void askGuarded(visit, t.handedTitle, t.handedBody);
  } else if (shot.lookup) openLookup(visit, shot);
  else if (status === 'confirm_match') {
    openSheet(visit, 'matches', { shotId, extracted, candidates, typedTitle });
  } else if (status === 'confirm_deep' && shot.deepBook) {
    // The sheet needs the book, so the branch is skipped while deepBook is missing.
    const { deepBook: book, deepConfidence: confidence, proposal } = shot;
    openSheet(visit, 'candidate', { shotId, book, confidence, proposal });
  } else if (status === 'failed') askAboutFailed(visit, shot);
}
