import { localDateTime } from '@/lib/day';
import { parseJson } from '@/lib/json';

import { getDb, newId, type Sql } from './db';

/** Why the service chose a book. */
export interface PlanWhy {
  code: string;
  n?: number;
  days?: number | null;
  loved?: boolean;
  goal?: string;
  list_id?: string;
}

export interface PlanBook {
  book_id: string;
  title?: string;
  reason?: string;
  focus?: string;
  why?: PlanWhy | null;
}

/** A plan as the service made it. The first of its `days` is the day on which it was made. */
export interface PlanContent {
  weekly_theme?: string;
  theme?: { code?: string; goal?: string };
  tips?: string;
  days?: { day?: string; duration_min?: number; books?: PlanBook[] }[];
  /** The ids of books that were swapped for others. */
  swapped_out?: string[];
}

export interface StoredPlan {
  id: string;
  /** Null for a plan that was made with no child chosen. */
  child_id: string | null;
  content: string;
  created_at: string;
  rev: number;
  dirty: number;
  deleted: number;
  plan: PlanContent;
}

/** Passes over a plan whose text is damaged, so that an older one can still be shown. */
const READABLE = `CASE WHEN json_valid(content) THEN json_type(content) END = 'object'`;

/** The newest plan of the child; with no child given, of any child. */
export async function getLatestPlan(childId?: string | null): Promise<StoredPlan | null> {
  const db = await getDb();
  const row = await db.getFirst<Omit<StoredPlan, 'plan'>>(
    `SELECT * FROM plans WHERE deleted = 0 ${childId ? 'AND child_id = ?' : ''} AND ${READABLE}
     ORDER BY created_at DESC, rev DESC, rowid DESC LIMIT 1`,
    childId ? [childId] : [],
  );
  return row && { ...row, plan: JSON.parse(row.content) };
}

/**
 * Whether a plan that the service has just answered with is out of date: a sync has brought it
 * before the answer, and it has been deleted since, or followed by a later plan.
 */
const isOvertaken = async (planId: string, db: Sql): Promise<boolean> =>
  (await db.getFirst(
    `SELECT 1 FROM plans own WHERE own.id = ? AND own.rev > 0 AND (own.deleted = 1 OR EXISTS
       (SELECT 1 FROM plans later WHERE later.deleted = 0 AND later.child_id IS own.child_id
          AND later.rev > own.rev))`,
    [planId],
  )) !== null;

/**
 * Stores a plan of the service as the child's only live one; the earlier ones become history.
 * `createdAt` comes from the service, so that all phones show the same plan when both parents have
 * made one.
 */
export async function savePlanLocal(
  childId: string | null,
  plan: PlanContent,
  planId?: string | null,
  createdAt = localDateTime(),
): Promise<void> {
  const id = planId ?? newId();
  const db = await getDb();
  await db.withTransaction(async (tx) => {
    if (await isOvertaken(id, tx)) return;
    await tx.run(
      `UPDATE plans SET deleted = 1, dirty = 1
       WHERE deleted = 0 AND id <> ? AND COALESCE(child_id, '') = ?`,
      [id, childId ?? ''],
    );
    // Not dirty, because the service has the plan already. If a sync has brought it before this
    // answer, the stored plan stays: the family may have swapped a book in it since.
    await tx.run(
      `INSERT INTO plans (id, child_id, content, created_at) VALUES (?, ?, ?, ?)
       ON CONFLICT (id) DO UPDATE SET content = excluded.content WHERE rev = 0`,
      [id, childId || null, JSON.stringify(plan), createdAt],
    );
  });
}

/**
 * Takes over a change that the service made, such as a swapped book, in the plan that had the
 * revision `rev` before. A newer revision that a sync has brought stays: it may know more than `plan`.
 */
export async function updatePlanContentLocal(
  planId: string,
  plan: PlanContent,
  rev: number,
): Promise<void> {
  const db = await getDb();
  await db.run(`UPDATE plans SET content = ?, dirty = 0 WHERE id = ? AND rev = ?`, [
    JSON.stringify(plan),
    planId,
    rev,
  ]);
}

export type PlanHistoryEntry = Pick<StoredPlan, 'id' | 'child_id' | 'created_at'> & {
  plan: PlanContent & Required<Pick<PlanContent, 'days'>>;
};

/** Every plan the child ever had, oldest first. */
export async function listPlanHistory(childId: string): Promise<PlanHistoryEntry[]> {
  const db = await getDb();
  const rows = await db.getAll<Omit<StoredPlan, 'plan'>>(
    `SELECT id, child_id, created_at, content FROM plans WHERE child_id = ?
     ORDER BY created_at, rowid`,
    [childId],
  );
  return rows.flatMap(({ content, ...row }) => {
    const plan = parseJson(content) as PlanHistoryEntry['plan'] | null;
    return Array.isArray(plan?.days) ? [{ ...row, plan: plan! }] : [];
  });
}

/**
 * Whether a reading counts for a plan: it does from the beginning of the plan's first day until the
 * next plan is made. Of two plans of one day only the later one counts.
 */
export function isReadFor(
  { created_at: made }: Pick<PlanHistoryEntry, 'created_at'>,
  next: Pick<PlanHistoryEntry, 'created_at'> | undefined,
  readAt: string,
): boolean {
  const firstDay = made.slice(0, 10);
  if (readAt < firstDay) return false;
  return !next || (readAt < next.created_at && firstDay < next.created_at.slice(0, 10));
}
