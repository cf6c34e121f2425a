/*
 * Checks texts that are assembled from numbers, names and dates, calling the Chinese and the
 * English builder with matching arguments and comparing both results at once. The cases sit at the
 * edges: zero counts, a missing page, a single name, another year, a range that crosses a month or
 * a year. The language tables are imported directly from their modules, so what is compared is the
 * plain output of each builder.
 */
import { analyticsEn, analyticsZh } from './analytics';
import { contribBadgesEn } from './contrib-badges';
import { coreadEn, coreadZh } from './coread';
import { lanesEn, lanesZh } from './lanes';
import { logsPageEn, logsPageZh } from './logs-page';
import { milestonesEn, milestonesZh } from './milestones';
import { monthReportEn, monthReportZh } from './month-report';
import { planPageEn, planPageZh } from './plan-page';
import { weekShareEn, weekShareZh } from './sharing';

// Columns are case name, Chinese result, English result and the two expected texts. The builders
// run while this table is being made, so one that throws stops the file before any case is
// reported. Some arguments are chosen for a trap: shareRank(5) counts from zero and gives 'Child
// 6', shareTime(90) rounds 1.5 hours up to 2, and 'toString' is a name every plain object
// inherits, so a careless lookup by kind would find a function instead of nothing.
test.each([
  ['no words, no notes', coreadZh.sessionLine(0, 0), coreadEn.sessionLine(0, 0), '', ''],
  [
    'one of each',
    coreadZh.sessionLine(1, 1),
    coreadEn.sessionLine(1, 1),
    '这次记了 1 个词 · 1 条笔记',
    '1 word marked · 1 note',
  ],
  [
    'last read, page unknown',
    coreadZh.lastRead(null, '3月5日'),
    coreadEn.lastRead(null, '3/5'),
    '上次读 · 3月5日',
    'Last read · 3/5',
  ],
  ['reads without minutes', logsPageZh.barTip(3, 0), logsPageEn.barTip(3, 0), '3 次', '3 reads'],
  [
    'a month no better than the last',
    monthReportZh.cardSub(12, 2, 0, 0),
    monthReportEn.cardSub(12, 2, 0, 0),
    '读了 12 天',
    '12 days of reading',
  ],
  [
    'a report of another year',
    monthReportZh.barText(3, 12, 2, 2024),
    monthReportEn.barText(3, 12, 2, 2024),
    '2024年3月 · 读了 12 天 · 2 枚徽章',
    'Mar 2024 · 12 days · 2 badges',
  ],
  [
    'a week without list books',
    lanesZh.weekLine(0),
    lanesEn.weekLine(0),
    '这周没排',
    'None this week',
  ],
  [
    'only wordless books',
    planPageZh.langBiWordless(0, 3).split('：')[0],
    planPageEn.langBiWordless(0, 3).split(':')[0],
    '无字书 3 本',
    'Also 3 wordless books',
  ],
  [
    'names',
    analyticsZh.joinNames(['A', 'B', 'C']),
    analyticsEn.joinNames(['A', 'B', 'C']),
    'A、B、C',
    'A, B & C',
  ],
  ['one name', analyticsZh.joinNames(['A']), analyticsEn.joinNames(['A']), 'A', 'A'],
  ['a sixth child', analyticsZh.shareRank(5), analyticsEn.shareRank(5), '孩子 6', 'Child 6'],
  ['an hour and a half', analyticsZh.shareTime(90), analyticsEn.shareTime(90), '2 小时', '2 hr'],
  [
    'a badge earned again, of a newer kind',
    milestonesZh.manyTimes('toString', 2, '3月'),
    milestonesEn.manyTimes('toString', 2, 'Mar'),
    '2 次 · 3月',
    '2 times · Mar',
  ],
])('%s', (_, zh, en, expectedZh, expectedEn) => {
  // Comparing both languages as one pair shows both texts in the failure message, even when only
  // one is wrong.
  expect([zh, en]).toEqual([expectedZh, expectedEn]);
});

// Parameters<> ties each argument list to the signature of `range`, so the optional pair of years
// in the third case is type-checked. Without that pair no year is printed; with it, each end of
// the range carries its own.
test.each<[Parameters<typeof weekShareZh.range>, string, string]>([
  [[3, 3, 3, 9], '3 月 3 日 — 9 日', 'Mar 3 – 9'],
  [[3, 30, 4, 5], '3 月 30 日 — 4 月 5 日', 'Mar 30 – Apr 5'],
  [[12, 29, 1, 4, [2024, 2025]], '2024年12月29日 — 2025年1月4日', 'Dec 29, 2024 – Jan 4, 2025'],
])('the days of a shared week: %j', (range, zh, en) => {
  expect([weekShareZh.range(...range), weekShareEn.range(...range)]).toEqual([zh, en]);
});

test('English says "yesterday" inside a line and counts one thing as one', () => {
  // The label for yesterday is passed in as the day and has to come out in lower case in the
  // middle of the line, whereas 'Mar 5' below must keep its capital.
  expect(logsPageEn.dayLogTo(logsPageEn.manualYesterday)).toBe('Log for yesterday');
  expect(logsPageEn.dayLogTo('Mar 5')).toBe('Log for Mar 5');
  // A count of 1 takes the singular noun and verb; the zero on the next line takes the plural,
  // 'families'.
  expect(contribBadgesEn.how.c_notes(1)).toBe("1 of your family's content note was adopted");
  expect(contribBadgesEn.title.c_reach(0)).toBe('Helped 0 families');
});
