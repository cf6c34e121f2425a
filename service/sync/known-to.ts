import { isLost, type Row } from '../core/rows';
import { type State } from './merge-row';
import { type Push, reachedRev } from './pushes';
import { type SentRow } from './read-row';
import { versionAt, versionUpTo } from './versions';

/** What a phone had before its eyes when it changed a row; null of a row that is new here. */
export function knownTo(push: Push, sent: SentRow, row: Row | null): State | null {
  // Of pushes that it may only have had no room to name, a phone has heard that has the row as it stands.
  const isPresent =
    sent.clientRev === row?.rev && !push.unheard.named.has(`${sent.tab}:${sent.id}`);
  const revision = sent.isAgain || isPresent ? sent.clientRev : reachedRev(push, sent);
  // What came before its book turned out to be another one is kept with the row that ended.
  const seen = (row && versionAt(push, row, revision)) ?? versionAt(push, sent, revision);
  // Under a lost revision `keepLost` may have noted a row with what its phone had changed since.
  if (seen && !(seen.sentAs && isLost(push.service.db, revision))) return seen;
  return versionUpTo(push, sent, revision);
}
