/*
 * Shows one suggested change to the plan with a button to take or leave it. The kind of suggestion
 * decides the wording and the middle part, which is either a row of covers or the old and new goal
 * side by side. Whether it is taken is held by the caller, so a press only reports back.
 */
import { Pressable, View } from 'react-native';

import { asChosen } from '@/platform/as-chosen';
import { type UiStrings } from '@/strings';
import { Card } from '@/ui/card';
import { IconCheck } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type AdjustmentOf, type MonthAdjustment } from './adjustments';
import { Cover } from './cover';
import { rate } from './finding-text';

interface AdjustText {
  title: string;
  /**
   * May be empty; its Text is drawn all the same.
   */
  note: string;
  toggle: string;
}

/** What a suggestion says. `month` is the month of the report, and `next` the one to plan for. */
function adjustText(of: MonthAdjustment, t: UiStrings, month: number, next: number): AdjustText {
  const { monthReport: m, abilityLabels } = t;
  // The label for suggestions that pick books. The goal case replaces it with one that names the
  // new goal.
  const toggle = m.toggleNext(next);
  // Each case returns, so with strict null checks a new `id` without a case here fails to compile.
  switch (of.id) {
    case 'gap':
      return {
        title: m.adjGap(of.books.length, abilityLabels[of.ability]),
        note: of.allFit ? m.adjAllFit : '',
        toggle,
      };
    // `times` counts the readings of the book in `title`, while `books.length` counts the books
    // offered. The author's name goes into the note.
    case 'author':
      return {
        title: m.adjAuthor(of.title, of.times, of.books.length),
        note: of.author,
        toggle,
      };
    case 'top':
      return { title: m.adjTop, note: m.adjOnShelf, toggle };
    // The unit picks the wording, as minutes are a goal for each day and times one for each week.
    // For a target of 20 minutes and weekly values of 12, 16, 15 and 17, the title gets the
    // average of 15, and the note gets 4 weeks, 3 of them met, and the suggested 15.
    case 'goal': {
      const { target, avg, suggest, weeks, hitWeeks } = of;
      return of.unit === 'minutes'
        ? {
            title: m.adjGoalMin(target, month, rate(avg)),
            note: m.adjGoalMinFoot(weeks, hitWeeks, suggest),
            toggle: m.toggleGoalMin(suggest),
          }
        : {
            title: m.adjGoal(target, month, rate(avg)),
            note: m.adjGoalFoot(weeks, hitWeeks, suggest),
            toggle: m.toggleGoal(suggest),
          };
    }
  }
}

interface AdjustCardProps {
  adjustment: MonthAdjustment;
  month: number;
  nextMonth: number;
  /**
   * Drives the check mark, the colours and the accessibility state alike.
   */
  selected: boolean;
  onToggle: () => void;
}

/** A change to the plan, to be taken or left. */
export function AdjustCard(props: AdjustCardProps) {
  // The test on `lever` also narrows the type: only the goal variant lacks `books`, so the other
  // branch can map them. That row doesn't wrap; the four books a suggestion holds at most need 4 *
  // 52 + 3 * 12 = 244 points.
  const { adjustment, month, nextMonth, selected, onToggle } = props;
  const s = useStyles();
  const c = useColors();
  const { title, note, toggle } = adjustText(adjustment, useStrings(), month, nextMonth);
  return (
    <Card style={s.card}>
      <Text style={s.title}>{title}</Text>
      {adjustment.lever === 'goal' ? (
        <GoalChange goal={adjustment} />
      ) : (
        <View style={s.covers}>
          {adjustment.books.map((book) => (
            <Cover key={book.book_id} book={book} width={52} />
          ))}
        </View>
      )}
      <View style={s.foot}>
        <Text numberOfLines={2} style={s.note}>
          {note}
        </Text>
        <Pressable
          accessibilityRole="button"
          {...asChosen(selected)}
          hitSlop={6}
          onPress={onToggle}
          style={[s.toggle, selected && s.toggleOn]}
        >
          {selected && <IconCheck size={13} strokeWidth={2.6} color={c.onAccent} />}
          <Text style={[s.toggleText, selected && s.toggleTextOn]}>{toggle}</Text>
        </Pressable>
      </View>
    </Card>
  );
}

function GoalChange({ goal }: { goal: AdjustmentOf<'goal'> }) {
  const s = useStyles();
  const { monthReport: t } = useStrings();
  const inMinutes = goal.unit === 'minutes';
  // The chosen function is called without its object, so neither of the two may rely on `this`.
  const write = inMinutes ? t.minutesN : t.timesN;
  return (
    <View style={s.goal}>
      <Text style={s.goalPill}>{write(goal.target)}</Text>
      <Text style={s.note}>→</Text>
      <Text style={[s.goalPill, s.goalNew]}>{write(goal.suggest)}</Text>
      <Text style={s.note}>{inMinutes ? t.everyDay : t.perWeek}</Text>
    </View>
  );
}

/**
 * `goalPill` styles a Text directly, and `overflow: 'hidden'` is what makes iOS clip its
 * background to the round corners. `marginLeft: 'auto'` holds the toggle at the right even beside
 * an empty note.
 */
const useStyles = themedStyles((c) => ({
  card: { gap: 14 },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 22, color: c.ink },
  covers: { flexDirection: 'row', gap: 12 },
  foot: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  note: { flexShrink: 1, fontFamily: Font.regular, fontSize: 12, lineHeight: 18, color: c.ink3 },
  toggle: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    minHeight: 34,
    marginLeft: 'auto',
    paddingHorizontal: 14,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  toggleOn: { backgroundColor: c.accent },
  toggleText: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.tintInk },
  toggleTextOn: { color: c.onAccent },
  goal: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  goalPill: {
    paddingHorizontal: 14,
    paddingVertical: 6,
    borderRadius: Radius.pill,
    overflow: 'hidden',
    backgroundColor: c.chip,
    fontFamily: Font.semibold,
    fontSize: 14,
    lineHeight: 20,
    color: c.ink2,
  },
  goalNew: { backgroundColor: c.accent, color: c.onAccent },
}));
