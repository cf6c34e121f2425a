/*
 * Checks how the language edits, the cleaning of a mix and the one-line summary agree. Each row of
 * the table builds a setting with one edit, turns it into goals with `planLangToGoals`, and
 * compares the English summary of those goals. The numbers show steps of ten percent.
 */
import { cleanLangMix, planLangOf, type PlanLangSetting, planLangToGoals } from '@/lib/plan-lang';
import { strings } from '@/strings';

import {
  canGive,
  planLangSummary,
  withAdded,
  withChecked,
  withMode,
  withShare,
} from './lang-setting';

const EN = strings('en');
const mix = (en: number) => planLangOf(en, null);
/**
 * Chinese 60, English 30, French 10: the new language takes its step from the first one.
 */
const three = withAdded(mix(30), 'fr');

// An old 35 rounds to 40 before the edit, so one step more gives 50, not 45.
test.each<[string, PlanLangSetting, string]>([
  ['more English', withShare(mix(30), 'en', 1), 'Chinese 60% · English 40%'],
  ['an old share, in steps', withShare(mix(35), 'en', 1), 'Chinese 50% · English 50%'],
  [
    'an old share and a third language',
    withAdded(mix(35), 'fr'),
    'Chinese 50% · English 40% · French 10%',
  ],
  ['the last step out of a mix of two', withShare(mix(10), 'en', -1), 'Only Chinese'],
  ['the last step out of three', withShare(three, 'fr', -1), 'Chinese 70% · English 30%'],
  ['nothing left to give', withShare(mix(90), 'en', 1), 'Chinese 10% · English 90%'],
  ['a mix of one', withMode(planLangOf(null, { only: ['fr'] }), 'mix'), 'Chinese 50% · French 50%'],
  [
    'a mix of three',
    withMode(planLangOf(null, { only: ['zh', 'en', 'fr'] }), 'mix'),
    'Chinese 40% · English 30% · French 30%',
  ],
  ['the last one unchecked', withChecked(planLangOf(0, null), 'zh'), 'Any'],
])('book languages: %s', (_, setting, summary) => {
  const goals = planLangToGoals(setting);
  // `cleanLangMix` runs each time the goals are loaded, so it must leave the new mix as it is.
  expect(cleanLangMix(goals.lang_mix)).toEqual(goals.lang_mix);
  expect(planLangSummary(goals, EN)).toBe(summary);
});

// With English at 90 Chinese holds 10, its last step; at 80 it holds 20 and can spare one.
test('a first language of ten percent gives nothing', () =>
  expect([mix(90), mix(80)].map(canGive)).toEqual([false, true]));
