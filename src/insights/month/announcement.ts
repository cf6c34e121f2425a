import { getMyAccess, isGrownUp } from '@/api/access';
import { getCurrentChildId } from '@/api/current-child';
import { isGuestNow } from '@/api/guest';
import { getToken } from '@/api/token';
import { notify } from '@/capsule';
import { onSynced } from '@/jobs/on-synced';
import { localDate } from '@/lib/day';
import { inTurn } from '@/lib/in-turn';
import { scopeGuard } from '@/lib/scope';
import { computeMilestones, loadMilestoneInput } from '@/milestones/milestones';
import { type AnalyticsLog, listLogsForAnalytics } from '@/store/analytics-logs';
import { type Child, listChildren } from '@/store/children';
import { kvGet, kvSet } from '@/store/kv';
import { currentStrings, EN_MONTH } from '@/strings';
import { builtinText } from '@/sync/builtin-copy';

import { type CoverBook } from '../figures/days';
import { booksByFirstRead } from '../figures/week-share';
import {
  ENTRY_DAYS,
  hasReport,
  latestReportMonth,
  logsIn,
  monthOf,
  monthsWithReport,
  moreDaysOf,
  MR_GATE,
  readingDays,
  type ReportMonth,
  shiftMonth,
} from './months';

/** What a child's new report is about, in one line. */
export interface MonthReportRow {
  child: Child;
  days: number;
  badges: number;
  moreDays: number | null;
  covers: CoverBook[];
}

export interface MonthReportEntry {
  month: string;
  rows: MonthReportRow[];
}

const MONTHS_BACK = 24;
const MOST_COVERS = 6;

/** The months of the last two years that have a report, the newest first. */
export const reportMonths = (logs: AnalyticsLog[], today = localDate()): ReportMonth[] =>
  monthsWithReport(logs, latestReportMonth(today), MONTHS_BACK);

async function badgesOf(childId: string, { month, days }: ReportMonth): Promise<number> {
  if (days < MR_GATE.fullDays) return 0;
  const { earned } = computeMilestones(await loadMilestoneInput(childId));
  return earned.filter(({ date }) => monthOf(date) === month).length;
}

async function rowOf(child: Child, month: string): Promise<MonthReportRow[]> {
  const all = await listLogsForAnalytics(child.id);
  const logs = logsIn(all, month);
  if (!hasReport(logs, month)) return [];
  const days = readingDays(logs);
  return [
    {
      child,
      days,
      badges: await badgesOf(child.id, { month, days }),
      moreDays: moreDaysOf(days, readingDays(logsIn(all, shiftMonth(month, -1)))),
      covers: booksByFirstRead(logs).slice(0, MOST_COVERS),
    },
  ];
}

async function reportRows(month: string): Promise<MonthReportRow[]> {
  const children = await listChildren();
  return (await Promise.all(children.map((child) => rowOf(child, month)))).flat();
}

/**
 * The child whose report is shown when the page's address names no child: the current one, or a
 * sibling if the current child has read too little for a report.
 */
export async function childWithReport(month: string): Promise<string | null> {
  const [chosen, rows] = await Promise.all([getCurrentChildId(), reportRows(month)]);
  const ids = rows.map(({ child }) => child.id);
  return ids.find((id) => id === chosen) ?? ids[0] ?? chosen;
}

const isNews = (today: string) => Number(today.slice(8, 10)) <= ENTRY_DAYS;

const seenKey = (childId: string, month: string) => `month_report_seen_${childId}_${month}`;

export const markReportSeen = (childId: string, month: string): Promise<void> =>
  kvSet(seenKey(childId, month), '1');

/**
 * The reports of last month that nobody has opened on this phone. They are offered in the first
 * days of a month, and to guests at any time.
 */
export async function loadReportEntry(today = localDate()): Promise<MonthReportEntry | null> {
  if (!isGuestNow() && !isNews(today)) return null;
  const month = latestReportMonth(today);
  const rows = await reportRows(month);
  const seen = await Promise.all(rows.map(({ child }) => kvGet(seenKey(child.id, month))));
  const unseen = rows.filter((_, at) => !seen[at]);
  return unseen.length > 0 ? { month, rows: unseen } : null;
}

export async function latestReportFor(
  childId: string,
  today = localDate(),
): Promise<(ReportMonth & { badges: number }) | null> {
  const latest = reportMonths(await listLogsForAnalytics(childId), today).at(0);
  return latest ? { ...latest, badges: await badgesOf(childId, latest) } : null;
}

async function announce(today: string, step: ReturnType<typeof scopeGuard>): Promise<void> {
  if (isGuestNow() || !(await step(getToken())) || !isNews(today)) return;
  if (!isGrownUp(await step(getMyAccess()))) return;
  const [userId, familyId] = await step(Promise.all([kvGet('user_id'), kvGet('active_family_id')]));
  if (!userId || !familyId) return;

  const month = latestReportMonth(today);
  const told = `month_report_notified_${userId}_${familyId}_${month}`;
  if (await step(kvGet(told))) return;
  // Older versions of the app kept one mark for everybody who used the phone. If it is there, the
  // reports were announced already.
  if (await step(kvGet(`month_report_notified_${month}`))) return kvSet(told, '1');
  const rows = await step(reportRows(month));
  if (rows.length === 0) return;
  await step(kvSet(told, '1'));
  const text = await step(builtinText('month_report'));
  if (!text.enabled) return;

  const { monthReport, analytics } = currentStrings();
  const number = Number(month.slice(5));
  const names = { '{月份}': number, '{month}': EN_MONTH[number - 1] };
  const children = analytics.joinNames(rows.map(({ child }) => child.name));
  notify(text.get('title', names) ?? monthReport.receipt(number), {
    detail: rows.length > 1 ? children : (text.get('detail') ?? monthReport.receiptLook),
    tone: 'info',
    route: `/month-report/${month}`,
  });
}

const oneByOne = inTurn();

/** Announces once that last month's reports are there. */
export function announceMonthReport(today = localDate()): Promise<void> {
  const step = scopeGuard();
  return oneByOne(() => announce(today, step));
}

/** Checks for new reports after each sync, since readings from other phones may complete one. */
export function startMonthReportWatch(): () => void {
  // If the family has changed meanwhile, or something fails, the next sync checks again.
  return onSynced(() => void announceMonthReport().catch(() => undefined));
}
