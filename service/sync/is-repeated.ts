import { type Row } from '../core/rows';
import { isSame } from './merge-row';
import { type Push, unheardRev } from './pushes';
import { type SentRow } from './read-row';
import { TABLES } from './tables';
import { isTold, stateOf, versionsBeforeSignIn } from './versions';

/**
 * Whether a phone only repeats what it, or somebody else, has sent before. Then the row isn't
 * written, so that later changes by others stay.
 */
export function isRepeated(push: Push, sent: SentRow, row: Row | null): boolean {
  const { columns } = TABLES[sent.tab];
  if (row && isSame(columns, sent, stateOf(row))) return true;
  // The service had lost this version of the row. Another phone may have brought it back already,
  // or a newer one.
  if (sent.isAgain) return row !== null && isTold(push, row, sent.clientRev);
  // This row was in a push whose answer the phone may never have got. `knownTo` returns the row as
  // it was in that push, so the merge finds only later changes. They may lead back to an earlier
  // state, which isn't a repetition.
  if (unheardRev(push, sent) !== undefined) return false;
  // After a new sign-in, a phone may no longer know which of its pushes were never answered. So the
  // row is compared with what the phone may have sent before.
  return versionsBeforeSignIn(push, sent, row).some((earlier) => isSame(columns, sent, earlier));
}
