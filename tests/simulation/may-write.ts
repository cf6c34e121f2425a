import { type SqlRow } from '@/platform/sqlite-types';

import { type Member } from '../../service/core/callers';
import { getRow } from '../../service/core/rows';
import { type Service } from '../../service/core/service';
import { findSession } from '../../service/core/sessions';
import { writable } from '../../service/sync/may-write';

/**
 * Whether the sender may write this row. Somebody who led a family may be a plain member since it
 * was merged into another one.
 */
export function mayWrite(service: Service, { headers }: RequestInit, tab: string, row: SqlRow) {
  const who = findSession(service, new Headers(headers).get('authorization') ?? '') as Member;
  const target = getRow(service.db, who.familyId, tab, row.id as string);
  return writable(service, who, tab, target, { sent: row, deleted: row.deleted === 1 }) !== null;
}
