import { type SqlRow } from '@/platform/sqlite-types';

import { type Member } from '../../service/core/callers';
import { getRow } from '../../service/core/rows';
import { type Service } from '../../service/core/service';
import { findSession } from '../../service/core/sessions';
import { writable } from '../../service/sync/may-write';

/** Whether who sends a row may do so: a merge may have made a plain member of somebody who led a family. */
export function mayWrite(service: Service, { headers }: RequestInit, tab: string, row: SqlRow) {
  const who = findSession(service, new Headers(headers).get('authorization') ?? '') as Member;
  const target = getRow(service.db, who.familyId, tab, row.id as string);
  return writable(service, who, tab, target, { sent: row, deleted: row.deleted === 1 }) !== null;
}
