import { type SqlRow } from '@/platform/sqlite-types';

import { findSession } from '../../service/account/sessions';
import { type Member } from '../../service/core/callers';
import { type Service } from '../../service/core/service';
import { writable } from '../../service/sync/may-write';
import { getRow } from '../../service/sync/rows';

/** Whether who sends a row may do so: a merge may have made a plain member of somebody who led a family. */
export function mayWrite(service: Service, { headers }: RequestInit, tab: string, row: SqlRow) {
  const who = findSession(service, new Headers(headers).get('authorization') ?? '') as Member;
  const target = getRow(service.db, who.familyId, tab, row.id as string);
  return writable(service, who, tab, target, { sent: row, deleted: row.deleted === 1 }) !== null;
}
