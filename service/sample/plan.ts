/*
 * Writes goals and preferences, then the present plans of the two younger children. `makePlan`
 * receives only the service and two ids, so whatever it should take into account must be in the
 * database before the last loop.
 */
import { makePlan } from '../plans/plan';
import { childId } from './cast';
import { type Filler } from './filler';

const GOALS = [
  ['doubao', ['追完一个系列', '科学探索兴趣'], 5, 30, 'school'],
  ['guoguo', ['睡前安抚', '情绪管理'], 8, 15, 'weekly'],
  ['tuanzi', ['识字与词汇积累'], 4, 10, null],
] as const;

export function fillPlan({ service, familyId, lang, add, ago, bookId }: Filler): void {
  for (const [key, focuses, times_per_week, minutes_per_session, plan_style] of GOALS) {
    const settings = { focuses, times_per_week, minutes_per_session, plan_style };
    const lang_mix = lang === 'en' ? { only: ['en'] } : null;
    add('goals', { child_id: childId(key), ...settings, lang_mix, list_per_week: 2 });
  }
  add('plan_picks', { child_id: childId('guoguo'), book_id: bookId('tooth') });
  add('content_prefs', { child_id: null, tag: 'scary', level: 'notify' });
  for (const key of ['guoguo', 'tuanzi'] as const) {
    const content = makePlan(service, familyId, childId(key));
    // Newer than the plans in `year.ts`, the latest of which is 9 days old.
    add('plans', { child_id: childId(key), content, created_at: ago(2, '08:00:00') });
  }
}
