/*
 * Checks the sentences that explain why a book is planned or offered, in both languages at once.
 * Each row of a table gives a reason and the two texts expected for it, including reasons with
 * missing details and a code that the functions do not know.
 */
import {
  candidateWhyLongEn,
  candidateWhyLongZh,
  planThemeEn,
  planWhyEn,
  planWhyZh,
  type CandidateReason,
  type PlanReason,
} from './plan-reasons';

/**
 * The brackets show in the expected text that a code went through the label function and was not
 * printed raw.
 */
const label = (code: string) => `<${code}>`;

// The rows with 0 days matter: 0 is a real count and must not be taken for a missing one. An
// unknown code gives no text at all.
test.each<[PlanReason, string, string]>([
  [{ code: 'must' }, '你加进计划的书', 'You added this book to the plan'],
  [{ code: 'volume', n: 1 }, '从这套的第 1 册读起', 'Start the set from book 1'],
  [{ code: 'volume', n: 2 }, '套装第 2 册，接着往下读', 'Book 2 of the set — next up'],
  [{ code: 'repeat' }, '读过，正好再读一遍', 'Read before — a good time to reread'],
  [
    { code: 'repeat', days: 1, loved: true },
    '上次读是 1 天前，孩子很喜欢，正好再读一遍',
    'Last read 1 day ago and loved — a good time to reread',
  ],
  [
    { code: 'favorite', days: 0 },
    '孩子很喜欢这本，上次读是 0 天前',
    'A favorite — last read 0 days ago',
  ],
  [{ code: 'favorite', days: null }, '孩子很喜欢这本', 'A favorite'],
  [{ code: 'unfinished' }, '还没读完，接着往下读', 'Not finished yet — read on'],
  [{ code: 'goal', goal: 'x' }, '对应这周的目标「<x>」', "Fits this week's focus: <x>"],
  [{ code: 'goal' }, '', ''],
  [{ code: 'something newer' }, '', ''],
])('why a book is planned: %j', (reason, zh, en) => {
  // Comparing both languages as one pair shows both results when either fails.
  expect([planWhyZh(reason, label), planWhyEn(reason, label)]).toEqual([zh, en]);
});

// Here an unknown code still gets a general text, unlike in the plan.
test.each<[CandidateReason, string, string]>([
  [{ code: 'series_next', prev: '《小熊》' }, '接着《小熊》往下读', 'Picks up after “《小熊》”'],
  [{ code: 'series_next' }, '接着系列往下读', 'Next in the series'],
  [{ code: 'goal', goal: 'x' }, '对应「<x>」', 'For “<x>”'],
  [{ code: 'new_genre', genre: 'x' }, '换个口味：<x>', 'Something different: <x>'],
  [{ code: 'something newer' }, '书架上还没打过卡的', 'Not logged yet'],
])('why a book is offered next: %j', (reason, zh, en) => {
  const built = [candidateWhyLongZh, candidateWhyLongEn].map((why) => why(reason, label, label));
  expect(built).toEqual([zh, en]);
});

test('a theme around a goal that is not there stays general', () => {
  expect(planThemeEn({ code: 'goal' }, label)).toBe('New books and old favorites');
});
