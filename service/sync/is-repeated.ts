import { type Row } from '../core/rows';
import { isSame } from './merge-row';
import { type Push, unheardRev } from './pushes';
import { type SentRow } from './read-row';
import { TABLES } from './tables';
import { isTold, stateOf, versionsBeforeSignIn } from './versions';

/** Whether a phone only says what was said before, so that what others have made of it since stays. */
export function isRepeated(push: Push, sent: SentRow, row: Row | null): boolean {
  const { columns } = TABLES[sent.tab];
  if (row && isSame(columns, sent, stateOf(row))) return true;
  // Another phone may have brought the lost row already, or what came after it.
  if (sent.isAgain) return row !== null && isTold(push, row, sent.clientRev);
  // What came of an unheard push counts as known, so that only changes since are left to merge. Among them
  // may be that something is again as it was.
  if (unheardRev(push, sent) !== undefined) return false;
  // After a new sign-in a phone may no longer know which of its pushes were never answered.
  return versionsBeforeSignIn(push, sent, row).some((earlier) => isSame(columns, sent, earlier));
}
