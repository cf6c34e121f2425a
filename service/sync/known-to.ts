import { isSame, type State } from './merge-row';
import { type Push } from './pushes';
import { type SentRow, withPresentIds } from './read-row';
import { isLost, type Row } from './rows';
import { TABLES } from './tables';
import { sentAs, type Version, versionUpTo, versionsOf } from './versions';

/** What a phone had before its eyes when it changed a row; null of one that it made itself. */
export function knownTo(push: Push, sent: SentRow, row: Row | null): State | null {
  const { service, who, unheard } = push;
  const { tab, id, clientRev } = sent;
  const own = versionsOf(service.db, who.familyId, tab, id);
  const all = row && row.id !== id ? versionsOf(service.db, who.familyId, tab, row.id) : own;
  const present = ({ deleted, values }: Version): State => ({
    deleted,
    values: withPresentIds(service, who, values),
  });
  if (sent.isAgain) {
    // Another phone may have brought the same already, or what came after it.
    const isBack = all.some(({ rev }) => rev >= clientRev && isLost(service.db, rev));
    const before = versionUpTo(own, clientRev);
    return isBack ? sent : before && present(before);
  }

  const heard = unheard.all.get(`${tab}:${id}`);
  const revision = Math.max(clientRev, heard ?? 0);
  // Under a lost revision may stand what another phone has made of the row since.
  const isIt = ({ rev, sentAs: as }: Version) =>
    rev === revision && !(as && isLost(service.db, rev));
  const known = all.find(isIt) ?? versionUpTo(own, revision);
  // After a new sign-in a phone may name no push: word for word what came before is a repetition.
  const earlier = [
    ...own.filter((version) => !version.sentAs),
    ...all.filter((version) => version.sentAs === sentAs(sent)),
  ];
  const isRepeated =
    heard === undefined &&
    earlier
      .filter(({ rev }) => rev > (known?.rev ?? 0))
      .some((version) => isSame(TABLES[tab].columns, sent, present(version)));
  return isRepeated ? sent : known && present(known);
}
