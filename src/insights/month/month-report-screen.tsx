/*
 * Shows the report of one child for one month, and lets a permitted user put suggested changes
 * into the plan. The address supplies the month and perhaps the child; the child's data is loaded
 * once for all months, and the report is computed from it on each render. The suggestions still
 * open are offered as cards, and the chosen ones decide whether the page's main button updates the
 * plan or shares the report. After the changes are applied, the choice is cleared and the data
 * reloaded, so that the offers match the new plan.
 */
import { router, useLocalSearchParams } from 'expo-router';
import { useEffect, useState } from 'react';
import { Pressable, ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { type AccessRecord, useMyAccess } from '@/api/access';
import { notify } from '@/capsule';
import { localDate, otherYear } from '@/lib/day';
import { useAction } from '@/lib/use-action';
import { useLoad } from '@/lib/use-load';
import { useNextDay } from '@/lib/use-today';
import { listPlanPicks } from '@/store/plan-picks';
import { waitForFirstSync } from '@/sync/first-sync';
import { leavePageOr } from '@/ui/leave-page';
import { BackButton } from '@/ui/back-button';
import { Card } from '@/ui/card';
import { FitText } from '@/ui/fit-text';
import { FocusFadeIn } from '@/ui/focus-fade-in';
import { IconChevronDown } from '@/ui/icons';
import { useOptionSheet } from '@/ui/option-sheet';
import { PageState } from '@/ui/page-state';
import { Text } from '@/ui/text';
import { Column, Font, Radius, Space, themedStyles, useCapsuleInset, useColors } from '@/ui/theme';
import { usePageAction } from '@/ui/use-page-action';
import { useReloadOnReturn } from '@/ui/use-reload-on-return';
import { useStrings, useUiLang } from '@/ui/use-strings';

import { AdjustCard } from './adjust-card';
import { type MonthAdjustment } from './adjustments';
import { childWithReport, markReportSeen, reportMonths } from './announcement';
import { applyChanges, stillOffered } from './apply-changes';
import { BadgesOfMonth, BooksOfMonth, PastMonths, SectionTitle } from './body-parts';
import { ConfirmSheet } from './confirm-sheet';
import { FindingCard } from './finding-card';
import { Hero } from './hero';
import { MonthShareSheet } from './month-share-sheet';
import { latestReportMonth, monthOf, shiftMonth } from './months';
import { computeMonthReport, type MonthReport } from './report';
import { loadMonthReportInput } from './report-input';

const leave = () => leavePageOr('/(tabs)/logs');
/**
 * Changes only the month in the address and keeps the screen mounted. A child named there stays,
 * and so does the data already loaded.
 */
const openMonth = (month: string) => router.setParams({ month });

/**
 * The month comes from the address, so it can be any text or be absent. "2024-12" passes, while
 * "2024-13" and "2024-1" do not. The code below slices months at fixed positions and needs this
 * exact form.
 */
const isMonth = (text = '') => /^\d{4}-(0[1-9]|1[0-2])$/.test(text);

/**
 * Gives the month without a leading zero: "2024-03" becomes 3.
 */
const numberOf = (month: string) => Number(month.slice(5));

/**
 * Waits for the first sync before reading anything, as a new device could otherwise look as if it
 * had no readings. The child has to be settled next, because both loads need its id; those two
 * then run side by side.
 */
async function loadReport(asked: string | undefined, month: string) {
  await waitForFirstSync();
  const childId = asked ?? (await childWithReport(month));
  const [input, picked] = await Promise.all([
    loadMonthReportInput(childId),
    listPlanPicks(childId),
  ]);
  return { childId, input, picked };
}

/** How a child read in one month, and what that suggests for the next plan. */
export function MonthReportScreen() {
  const s = useStyles();
  const t = useStrings();
  const uiLang = useUiLang();
  const { top } = useSafeAreaInsets();
  const bottom = useCapsuleInset();
  const access = useMyAccess();
  const params = useLocalSearchParams<{ month?: string; child?: string }>();
  // Falls back to the current month when the address has no valid one.
  const month = isMonth(params.month) ? params.month! : monthOf(localDate());
  /**
   * If the address names no child, the month that the page was opened with decides whose report it
   * shows. The other months then are the same child's.
   */
  const [firstMonth] = useState(month);
  // Only the child is the key of the load. Another month needs no new load, as the input is not
  // limited to one month and the report is computed from it below.
  const load = useLoad(() => loadReport(params.child, firstMonth), params.child);
  useReloadOnReturn(load.reload);
  // The latest month with a report depends on the date, so a page left open overnight has to catch
  // up.
  useNextDay(load.reload);
  const { data } = load;
  const childId = data?.childId ?? null;
  // Runs once the child is known, and again for each month that is opened. A failure is ignored
  // because it must not disturb reading the report.
  useEffect(() => {
    if (childId) void markReportSeen(childId, month).catch(() => undefined);
  }, [childId, month]);

  const report = data ? computeMonthReport(data.input, month) : null;
  // Empty while the data loads, when the month has no report, and when the user may not adjust the
  // plan. Otherwise the picks already stored for the child decide which suggestions remain.
  const offered =
    data && report && mayAdjust(access, childId, month)
      ? stillOffered(report.adjustments, data.picked)
      : [];
  // Child and month together identify the choice, so ticks made for one report do not show up in
  // another.
  const { chosen, toggle, clear } = useChosen(`${childId}:${month}`, offered);
  const [sheet, setSheet] = useState<'confirm' | 'share' | null>(null);
  // Closes the sheet before the work starts. The callback touches the screen's state only while
  // `live()` holds, but the notice is sent either way. If applying fails, the error leaves this
  // function before the notice, so no success is reported.
  const apply = useAction(async (live) => {
    if (!childId) return;
    setSheet(null);
    await applyChanges(childId, chosen, () => {
      if (!live()) return;
      clear();
      load.reload();
    });
    notify(t.monthReport.planUpdated, { tone: 'success', route: '/(tabs)/plan' });
  });

  // Shifts the whole month before taking its number, so the year's end works: after 12 comes 1,
  // and before 1 comes 12.
  const nextMonth = numberOf(shiftMonth(month, 1));
  const prevMonth = numberOf(shiftMonth(month, -1));
  // The choice is cleared while the action may still be running. Without the check for `busy`, the
  // button would turn into the share button before the work has ended.
  const update = chosen.length > 0 || apply.busy;
  usePageAction({
    key: 'month-report',
    // Only this button shares the report, or puts the chosen changes into the plan. So no open
    // question of the capsule may take its place.
    urgent: true,
    busy: apply.busy,
    ...(update
      ? {
          label: t.monthReport.updatePlan(nextMonth),
          icon: 'check',
          // Opens the sheet for confirmation only; the plan changes when the user confirms there.
          onPress: () => setSheet('confirm'),
        }
      : {
          label: report ? t.monthReport.shareAction : null,
          icon: 'share',
          // This branch has a null label as long as there is no report, since there is nothing to
          // share then.
          onPress: () => setSheet('share'),
        }),
  });
  return (
    <View style={[s.page, { paddingTop: top + 10 }]}>
      <View style={s.head}>
        <BackButton onPress={leave} />
        <View accessibilityRole="header" style={s.fill}>
          <FitText size={20} least={0.8} style={s.title}>
            {t.monthReport.title(numberOf(month), otherYear(month))}
          </FitText>
        </View>
        {data && <PastPill months={reportMonths(data.input.logs)} month={month} />}
      </View>
      <FocusFadeIn fadeKey={`${childId}:${month}`}>
        {data ? (
          <ScrollView key={month} contentContainerStyle={[s.content, { paddingBottom: bottom }]}>
            {report ? (
              <>
                <Hero report={report} prevMonth={prevMonth} />
                <BooksOfMonth report={report} />
                <Findings report={report} prevMonth={prevMonth} />
                {offered.length > 0 && (
                  <View style={s.section}>
                    <SectionTitle
                      text={t.monthReport.adjust(nextMonth)}
                      note={chosen.length > 0 ? t.monthReport.picked(chosen.length) : null}
                    />
                    {offered.map((adjustment) => (
                      <AdjustCard
                        key={adjustment.id}
                        adjustment={adjustment}
                        month={numberOf(month)}
                        nextMonth={nextMonth}
                        selected={chosen.includes(adjustment)}
                        onToggle={() => toggle(adjustment)}
                      />
                    ))}
                  </View>
                )}
                <BadgesOfMonth badges={report.badges} childId={childId} />
                <PastMonths past={report.past} onOpen={openMonth} />
              </>
            ) : (
              <Card style={s.none}>
                <Text style={s.noneText}>
                  {t.monthReport.none(numberOf(month), otherYear(month))}
                </Text>
              </Card>
            )}
          </ScrollView>
        ) : (
          <PageState of={load} embedded />
        )}
      </FocusFadeIn>
      <ConfirmSheet
        visible={sheet === 'confirm'}
        onClose={() => setSheet(null)}
        chosen={chosen}
        nextMonth={nextMonth}
        onConfirm={apply.run}
      />
      <MonthShareSheet
        visible={sheet === 'share'}
        onClose={() => setSheet(null)}
        report={report}
        uiLang={uiLang}
      />
    </View>
  );
}

/**
 * Whether the user may change the plan from this report. The changes are for the month after the
 * report's, so only the latest report offers them.
 */
const mayAdjust = (
  { pending, isChild, perms }: AccessRecord,
  childId: string | null,
  month: string,
): boolean =>
  !pending && !isChild && perms.plan && childId !== null && month === latestReportMonth();

/** The changes that the user has chosen. For another child or month, none are chosen yet. */
function useChosen(of: string, offered: MonthAdjustment[]) {
  // The ids are stored with the report they belong to. When `of` changes, they are ignored in that
  // same render, so no effect has to reset them and no old tick flashes up. They are replaced at
  // the next toggle or clear, so returning before that brings them back.
  const [state, setState] = useState({ of, ids: [] as string[] });
  const ids = state.of === of ? state.ids : [];
  return {
    chosen: offered.filter(({ id }) => ids.includes(id)),
    // Writes the current `of` along with the ids. The first toggle in another report therefore
    // starts from an empty list and discards the earlier choice.
    toggle: ({ id }: MonthAdjustment) =>
      setState({ of, ids: ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id] }),
    clear: () => setState({ of, ids: [] }),
  };
}

function Findings({ report, prevMonth }: { report: MonthReport; prevMonth: number }) {
  const s = useStyles();
  const { monthReport: t } = useStrings();
  const { findings, child } = report;
  // Leaves out the heading as well, so a month without findings shows no empty section.
  if (findings.length === 0) return null;
  return (
    <View style={s.section}>
      <SectionTitle text={t.findings} note={t.findingsN(findings.length)} />
      {findings.map((finding) => (
        <FindingCard
          key={finding.kind}
          finding={finding}
          prevMonth={prevMonth}
          childName={child?.name ?? null}
        />
      ))}
    </View>
  );
}

/** Leads to the other months that have a report. */
function PastPill({ months, month }: { months: ReturnType<typeof reportMonths>; month: string }) {
  const s = useStyles();
  const { ink3 } = useColors();
  const { monthReport: t } = useStrings();
  const sheet = useOptionSheet();
  // Also true for an empty list, so the pill is hidden both when no month has a report and when
  // the open one is the only one.
  if (months.every((other) => other.month === month)) return null;
  // With several years in the list, each gets a section header and the rows omit the year. With
  // one year there are no headers, and the row receives what `otherYear` returns for its month
  // instead.
  const years = new Set(months.map((other) => other.month.slice(0, 4)));
  const open = () =>
    sheet.show({
      title: t.past,
      maxHeightRatio: 0.6,
      options: months.map((other) => ({
        section: years.size > 1 ? t.yearHeader(Number(other.month.slice(0, 4))) : undefined,
        label: t.pastRow(
          numberOf(other.month),
          other.days,
          years.size > 1 ? null : otherYear(other.month),
        ),
        selected: other.month === month,
        // Choosing a month stays on this screen; the new address value makes it compute that
        // month's report.
        onPress: () => openMonth(other.month),
      })),
    });
  return (
    <>
      <Pressable accessibilityRole="button" hitSlop={6} onPress={open} style={s.past}>
        <Text style={s.pastText}>{t.past}</Text>
        <IconChevronDown size={12} strokeWidth={2.2} color={ink3} />
      </Pressable>
      {sheet.element}
    </>
  );
}

const useStyles = themedStyles((c, shadows) => ({
  page: { flex: 1, backgroundColor: c.ground },
  fill: { flex: 1 },
  head: {
    ...Column,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingBottom: 12,
  },
  title: { fontFamily: Font.bold, lineHeight: 28, color: c.ink },
  past: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    height: 36,
    paddingHorizontal: 13,
    borderRadius: Radius.pill,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  pastText: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.ink },
  content: { ...Column, gap: Space.sectionGap, paddingTop: 2 },
  section: { gap: 12 },
  none: { alignItems: 'center', paddingVertical: 36 },
  noneText: {
    fontFamily: Font.medium,
    fontSize: 15,
    lineHeight: 22,
    color: c.ink2,
    textAlign: 'center',
  },
}));
