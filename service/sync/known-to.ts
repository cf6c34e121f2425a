import { isLost, type Row } from '../core/rows';
import { type State } from './merge-row';
import { type Push, reachedRev } from './pushes';
import { type SentRow } from './read-row';
import { versionAt, versionUpTo } from './versions';

/** The row as the phone had it when it was changed there. Null if the row is new to the service. */
export function knownTo(push: Push, sent: SentRow, row: Row | null): State | null {
  // A phone names the pushes whose answers it has missed, but only a few of them, so there may be
  // more. But if it knows the row's present revision, it has heard of all that came before.
  const isPresent =
    sent.clientRev === row?.rev && !push.unheard.named.has(`${sent.tab}:${sent.id}`);
  const revision = sent.isAgain || isPresent ? sent.clientRev : reachedRev(push, sent);
  // If the row's book has become another one, the phone's row was deleted, and the other book's row
  // counts for both. What the phone knew is then kept under the id of the deleted row.
  const seen = (row && versionAt(push, row, revision)) ?? versionAt(push, sent, revision);
  // Under a lost revision, `keepLost` may have noted a row that another phone had already changed.
  // Compared with that, this phone's old values would look like changes, and undo the other's.
  if (seen && !(seen.sentAs && isLost(push.service.db, revision))) return seen;
  return versionUpTo(push, sent, revision);
}
