import { type AbilityKey } from '@/constants/abilities';
import { localDate } from '@/lib/day';
import { type AnalyticsLog, listLogsForAnalytics } from '@/store/analytics-logs';

import { allLogs, compareAvailable, loadMembers } from './compare';
import { abilityCard } from './content';
import {
  analyticsUnlocked,
  countByDay,
  type HeatLevel,
  inWindow,
  recentLevels,
  windowOf,
} from './days';
import { GATE } from './limits';

/** Figures that should make parents curious about a child's insights. */
interface InsightsTeaser {
  windowDays: number;
  daysRead: number;
  /** The ability that came short, if there is one. */
  gap: AbilityKey | null;
  /** The last 15 days, today last. */
  recent: HeatLevel[];
}

export type InsightsEntry =
  | { kind: 'child'; teaser: InsightsTeaser }
  | {
      kind: 'compare';
      windowDays: number;
      rows: { name: string; daysRead: number }[];
      recent: HeatLevel[];
    };

export function teaserOf(logs: AnalyticsLog[], today = localDate()): InsightsTeaser | null {
  const window = analyticsUnlocked(logs) ? windowOf('d90', logs, today) : null;
  if (!window) return null;
  const own = inWindow(logs, window);
  return {
    windowDays: window.days,
    daysRead: countByDay(own).size,
    gap: abilityCard(own)?.gap?.key ?? null,
    recent: recentLevels(logs, today),
  };
}

/**
 * What leads to the insights: some figures of the child, or of all children if this one has read
 * too little. Null if there is too little for either.
 */
export async function loadEntry(
  childId: string | null,
  today = localDate(),
): Promise<InsightsEntry | null> {
  const teaser = teaserOf(await listLogsForAnalytics(childId), today);
  if (teaser) return { kind: 'child', teaser };
  if (!childId) return null;
  const members = (await loadMembers(childId, false)).filter(({ logs }) => logs.length > 0);
  const all = allLogs(members);
  const window = compareAvailable(members) ? windowOf('d90', all, today) : null;
  if (!window) return null;
  return {
    kind: 'compare',
    windowDays: window.days,
    rows: members.slice(0, GATE.compareMax).map(({ child, logs }) => ({
      name: child.name,
      daysRead: countByDay(inWindow(logs, window)).size,
    })),
    recent: recentLevels(all, today),
  };
}
