import { writeRow } from '../core/rows';
import { newId, type Service } from '../core/service';

/** Keeps, once, what a family knows of its own copy. */
export function noteFact(
  service: Service,
  familyId: string,
  fact: { book_id: string; field: string; value: string },
): void {
  const known = service.db.get(
    `SELECT 1 FROM rows
     WHERE family_id = ? AND book_id = ? AND tab = 'family_book_facts' AND deleted = 0
       AND data ->> 'field' = ? AND data ->> 'value' = ?`,
    ...[familyId, fact.book_id, fact.field, fact.value],
  );
  if (!known) writeRow(service, familyId, 'family_book_facts', newId(service), fact);
}
