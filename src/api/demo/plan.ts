/*
 * Builds a week's plan from a child's books. Each planned day gets a book and that book's
 * strongest ability; these abilities are then counted to find the theme, and the seven days are
 * written out, the unplanned ones empty.
 */
import { ABILITY_KEYS, type AbilityKey } from '@/constants/abilities';
import { type PlanContent } from '@/store/plans';

import { type DemoChild, type SampleBook } from './children';
import { type DemoTexts } from './texts';

export type AbilityLabels = Record<AbilityKey, string>;

/** The days of the week that have a book. */
export const PLAN_DAYS = [1, 2, 3, 5, 7];

/** What a book supports most; the order of the abilities breaks ties. */
function topAbility({ insight }: SampleBook) {
  // Stays null without an insight or with no score above 0; an equal score later in the order
  // doesn't replace it.
  let top: { key: AbilityKey; score: number; evidence: string } | null = null;
  for (const key of ABILITY_KEYS) {
    const ability = insight?.abilities.find((one) => one.key === key);
    if (ability && ability.score > (top?.score ?? 0)) top = { ...ability, key };
  }
  return top;
}

/** A week of the child's first books, under the ability that most of them support. */
export function demoPlan(
  { books, older }: DemoChild,
  texts: DemoTexts,
  labels: AbilityLabels,
): PlanContent {
  const planned = PLAN_DAYS.map((day, at) => {
    // Fewer than five books repeat: two books alternate over days 1, 2, 3, 5 and 7. The list must
    // not be empty.
    const book = books[at % books.length]!;
    return { day, book, top: topAbility(book) };
  });
  const keys = planned.flatMap(({ top }) => top?.key ?? []);
  const count = (key: AbilityKey) => keys.filter((one) => one === key).length;
  // On a tie the earlier day wins: two days of A and two of B give A if A comes first. Without
  // keys there is no theme.
  const theme = keys.find((key) => count(key) === Math.max(...keys.map(count)));
  return {
    weekly_theme: theme ? texts.planTheme(labels[theme]) : texts.planEndTheme,
    tips: theme ? texts.planTips : texts.schoolPlanTips,
    days: [1, 2, 3, 4, 5, 6, 7].map((day) => {
      const found = planned.find((one) => one.day === day);
      if (!found) return { day: String(day), duration_min: 0, books: [] };
      const { book, top } = found;
      const reason = top?.evidence || book.insight?.summary || '';
      const focus = top ? labels[top.key] : '';
      return {
        day: String(day),
        duration_min: older ? 30 : 15,
        books: [{ book_id: book.id, title: book.title, reason, focus }],
      };
    }),
  };
}
