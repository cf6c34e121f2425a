import { type Member } from '../core/callers';
import { type Service } from '../core/service';
import { isAllowed } from '../family/rights';
import { EVERYBODY, getRow, type Row, type Values, valuesOf } from './rows';
import { TABLES } from './tables';

export const isEverybodys = ({ db }: Service, tab: string, id: unknown): boolean =>
  typeof id === 'string' && Boolean(getRow(db, EVERYBODY, tab, id));

export function mayWrite(
  service: Service,
  who: Member,
  tab: string,
  existing: Row | undefined,
  sent: Values,
): boolean {
  const table = TABLES[tab];
  if (tab === 'book_list_items' && isEverybodys(service, 'book_lists', sent.list_id)) return false;
  if (!who.childId) return table.grownUp(who);
  if (table.child === 'never') return false;
  if (table.child !== 'always' && !isAllowed(service, who, table.child)) return false;
  if (table.perChild && existing?.child_id && existing.child_id !== who.childId) return false;
  return !(tab === 'family_notes' && existing && valuesOf(existing).user_id !== who.userId);
}
