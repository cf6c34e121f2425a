/*
 * Turns one finding into the words that are shown for it: a title, and a line that sets the figure
 * against the month before. The finding's kind selects the branch, flags or a comparison with the
 * month before choose between wordings, and the strings object supplies the sentence in the user's
 * language. Averages and shares stay exact in the finding and are rounded or formatted at this
 * point. Without an earlier figure the comparison is null.
 */
import { type UiStrings } from '@/strings';

import { pct } from '../kit/colors';
import { type MonthFinding } from './findings';

/** Rounds to one decimal place. */
export const rate = (value: number): number => Math.round(value * 10) / 10;

interface FindingText {
  title: string;
  /** The same figure in the month before and in this one; null without anything to compare. */
  compared: string | null;
}

/** What a finding says; `prevMonth` is the number of the month before. */
export function findingText(finding: MonthFinding, t: UiStrings, prevMonth: number): FindingText {
  const { monthReport: m } = t;
  switch (finding.kind) {
    case 'slot': {
      // `prev` is null or an object, so `prev &&` yields null or the comparison. Figures of 0 do
      // not hide it: 0 of 8 readings before is still compared.
      const { top, counts, total, habit, prev } = finding;
      const slot = t.analytics.slots[top];
      return {
        title: habit ? m.slotHabit(slot) : m.slotMost(slot),
        compared: prev && m.cmpSlot(slot, prev.n, prev.total, counts[top], total),
      };
    }
    case 'weekend': {
      const { prevWeekend: before, weekendMore } = finding;
      const [weekday, weekend] = [rate(finding.weekday), rate(finding.weekend)];
      return {
        title: weekendMore ? m.weekendMore(weekend, weekday) : m.weekdayMore(weekday, weekend),
        compared: before === null ? null : m.cmpWeekend(rate(before), weekend),
      };
    }
    case 'duration': {
      const minutes = Math.round(finding.avg);
      const before = finding.prev === null ? null : Math.round(finding.prev);
      // Compares the rounded minutes, so the title agrees with the numbers shown. 12.1 before and
      // 12.4 now are both 12, which does not count as longer.
      const isLonger = before !== null && minutes > before;
      return {
        title: isLonger ? m.durationUp(minutes) : m.durationAvg(minutes),
        compared: before === null ? null : m.cmpMinutes(before, minutes),
      };
    }
    case 'ability': {
      const { rows, low, twice } = finding;
      // The row exists because `low` is the key of one of the shares that the rows are built from.
      const { share, prev } = rows.find(({ key }) => key === low)!;
      const area = t.abilityLabels[low];
      return {
        title: twice ? m.abilityTwice(area) : m.abilityLow(area),
        compared: prev === null ? null : m.cmpPct(area, `${pct(prev)}%`, `${pct(share)}%`),
      };
    }
    case 'fresh': {
      const { fresh, reread, prev } = finding;
      // "Double" covers twice up to just under three times: after 3 fresh books, 6 to 8 count as
      // doubled, while 9 gets the plain line.
      const hasDoubled =
        !!prev && prev.fresh > 0 && fresh >= 2 * prev.fresh && fresh < 3 * prev.fresh;
      return {
        title: hasDoubled ? m.freshDouble(prevMonth) : m.freshLine(fresh, reread),
        compared: prev && m.cmpBooks(prev.fresh, fresh),
      };
    }
    case 'english': {
      const { en, prev } = finding;
      return {
        title: prev && prev.en !== en ? m.englishFromTo(prev.en, en) : m.englishN(en),
        compared: prev && m.cmpBooks(prev.en, en),
      };
    }
    case 'genre': {
      const { key, books, loved, prev } = finding;
      const genre = t.genres[key];
      return {
        title: m.genreLoved(genre, books, loved),
        compared: prev && m.cmpGenre(genre, prev.loved, prev.books, loved, books),
      };
    }
    case 'age': {
      const { min, max, fit, prev } = finding;
      const range = m.ageRange(min, max);
      return {
        title: fit ? m.ageFit(range) : m.ageAt(range),
        compared: prev && m.cmpRange(m.ageRange(prev.min, prev.max), range),
      };
    }
    case 'readers': {
      // `star` is the label of one of these rows, so the lookup finds it.
      const { count, prev } = finding.rows.find(({ label }) => label === finding.star)!;
      return {
        title: m.readerStar(finding.star, count),
        compared: prev === null ? null : m.cmpReader(finding.star, prev, count),
      };
    }
  }
}
