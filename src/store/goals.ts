import { parseJson } from '@/lib/json';
import { cleanLangMix, type PlanLangMix } from '@/lib/plan-lang';

import { getDb, newId, type Sql } from './db';
import { inTransaction } from './in-transaction';

/** What a child's plan should be like. */
export interface Goals {
  focuses: string[];
  times_per_week: number;
  minutes_per_session: number;
  /** Percentage of English books: an older setting, which only counts without a `lang_mix`. */
  en_share: number | null;
  lang_mix: PlanLangMix | null;
  /**
   * `school` is the plan for a child that reads alone. `weekly` and null are the week's plan for
   * reading together.
   */
  plan_style: 'weekly' | 'school' | null;
  /** Goals of older versions: the one list that the child follows. */
  list_id: string | null;
  /** How many books a week come from the followed lists; null is the usual number. */
  list_per_week: number | null;
}

interface StoredGoals extends Goals {
  id: string;
  child_id: string;
  rev: number;
  dirty: number;
  deleted: number;
}

export const DEFAULT_GOALS: Goals = {
  focuses: [],
  times_per_week: 7,
  minutes_per_session: 20,
  en_share: null,
  lang_mix: null,
  plan_style: null,
  list_id: null,
  list_per_week: null,
};

const within = (value: unknown, max: number): number | null =>
  typeof value === 'number' && value >= 0 && value <= max ? value : null;

type GoalsRow = Omit<StoredGoals, 'focuses' | 'lang_mix' | 'plan_style'> &
  Record<'focuses' | 'lang_mix' | 'plan_style', string | null>;

export async function getGoalsForChild(childId: string, tx?: Sql): Promise<StoredGoals | null> {
  const db = tx ?? (await getDb());
  const row = await db.getFirst<GoalsRow>(
    `SELECT * FROM goals WHERE child_id = ? AND deleted = 0`,
    [childId],
  );
  if (!row) return null;
  const focuses = parseJson(row.focuses);
  const { plan_style: style } = row;
  return {
    ...row,
    focuses: Array.isArray(focuses) ? focuses : [],
    en_share: within(row.en_share, 100),
    lang_mix: cleanLangMix(row.lang_mix),
    plan_style: style === 'school' || style === 'weekly' ? style : null,
    list_id: row.list_id || null,
    list_per_week: within(row.list_per_week, 14),
  };
}

export async function saveGoalsForChild(childId: string, goals: Goals, tx?: Sql): Promise<void> {
  const db = tx ?? (await getDb());
  await db.run(
    `INSERT INTO goals (id, child_id, focuses, times_per_week, minutes_per_session, en_share,
       lang_mix, plan_style, list_id, list_per_week, dirty)
     VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, 1)
     ON CONFLICT (child_id) DO UPDATE SET focuses = excluded.focuses,
       times_per_week = excluded.times_per_week,
       minutes_per_session = excluded.minutes_per_session, en_share = excluded.en_share,
       lang_mix = excluded.lang_mix, plan_style = excluded.plan_style, list_id = excluded.list_id,
       list_per_week = excluded.list_per_week, deleted = 0, dirty = 1`,
    [
      newId(),
      childId,
      JSON.stringify(goals.focuses),
      goals.times_per_week,
      goals.minutes_per_session,
      goals.en_share,
      goals.lang_mix && JSON.stringify(goals.lang_mix),
      goals.plan_style,
      goals.list_id,
      goals.list_per_week,
    ],
  );
}

/**
 * Changes some of a child's goals. The others are read from the database first, because another
 * phone may have changed them since the screen loaded them.
 */
export const changeGoals = (childId: string, change: Partial<Goals>, tx?: Sql): Promise<void> =>
  inTransaction(tx, async (db) => {
    const goals = await getGoalsForChild(childId, db);
    await saveGoalsForChild(childId, { ...DEFAULT_GOALS, ...goals, ...change }, db);
  });
