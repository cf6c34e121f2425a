import { type PlanBook, type PlanContent } from '@/store/plans';
import { type UiStrings } from '@/strings';

/** What the week is about: the plan's own text if it has one, or else a text about its theme. */
export function planTheme({ weekly_theme, theme }: PlanContent, t: UiStrings): string {
  if (weekly_theme) return weekly_theme;
  return theme ? t.planPage.theme({ code: '', ...theme }, t.goalLabel) : '';
}

/** Why a book is in the plan. */
export const planReason = ({ reason, why }: PlanBook, t: UiStrings): string =>
  reason || (why ? t.planPage.why(why, t.goalLabel) : '');
