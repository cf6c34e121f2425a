import { type SqlValue } from '@/platform/sqlite-types';

/** Whether the book was read together. Older logs have no `mode`, and say it in their note. */
export const READ_TOGETHER = `(mode = 'together' OR (mode IS NULL AND note = 'coread'))`;
export const READ_SOLO = `mode = 'solo'`;

interface LogFilter {
  sql: string;
  params: SqlValue[];
}

const ALL: LogFilter = { sql: 'deleted = 0', params: [] };

/** The live logs of one child; without a child, everybody's. */
export const logsOf = (childId?: string | null): LogFilter =>
  childId ? { sql: 'child_id = ? AND deleted = 0', params: [childId] } : ALL;

/** The same, including the logs of no particular child, which count for every child. */
export const logsWith = (childId?: string | null): LogFilter =>
  childId ? { sql: '(child_id = ? OR child_id IS NULL) AND deleted = 0', params: [childId] } : ALL;
