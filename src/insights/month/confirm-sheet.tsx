/*
 * Shows what the chosen changes will do to the plan, and asks for a yes. The books and the goal
 * are taken from the choice by the same functions that the saving uses, so the sheet and the saved
 * result can't drift apart. The sheet itself saves nothing: confirming and closing are both left
 * to the callbacks.
 */
import { View } from 'react-native';

import { BottomSheet } from '@/ui/bottom-sheet';
import { Card } from '@/ui/card';
import { CoverThumb } from '@/ui/cover-thumb';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type MonthAdjustment } from './adjustments';
import { goalChange, pickedBooks } from './apply-changes';

interface ConfirmSheetProps {
  visible: boolean;
  onClose: () => void;
  /**
   * May hold picks, a goal or both. Each part of the card appears only if there is something for
   * it.
   */
  chosen: MonthAdjustment[];
  nextMonth: number;
  onConfirm: () => void;
}

/** What will change in the plan, before it does. */
export function ConfirmSheet(props: ConfirmSheetProps) {
  const { visible, onClose, chosen, nextMonth, onConfirm } = props;
  const s = useStyles();
  const { monthReport: t, analytics } = useStrings();
  const books = pickedBooks(chosen);
  const goal = goalChange(chosen);
  // Used for both the old and the new goal, so they are worded alike. Without a goal this falls to
  // timesN, which then isn't called.
  const write = goal?.unit === 'minutes' ? t.minutesN : t.timesN;
  // Three covers at most are drawn, but the number and the titles take in all the books: with five
  // books, three covers stand beside a count of five. A goal going from 2 to 3 shows the 2 struck
  // through, then an arrow and the 3. The divider needs both parts, or it would hang at the edge
  // of the card.
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      closeX
      action={{ label: t.confirmAction, icon: 'check', onPress: onConfirm }}
    >
      <SheetTitle style={s.title}>{t.confirmTitle(nextMonth)}</SheetTitle>
      <Card style={s.card}>
        {books.length > 0 && (
          <View style={s.row}>
            <View style={s.covers}>
              {books.slice(0, 3).map(({ book_id, title, cover_url }) => (
                <CoverThumb key={book_id} uri={cover_url} title={title} width={40} radius={5} />
              ))}
            </View>
            <View style={s.texts}>
              <Text style={s.label}>{t.confirmPicks(books.length)}</Text>
              <Text numberOfLines={2} style={s.text}>
                {analytics.joinNames(books.map(({ title }) => title))}
              </Text>
            </View>
          </View>
        )}
        {books.length > 0 && goal && <View style={s.divider} />}
        {goal && (
          <View style={s.goal}>
            <Text style={s.label}>{goal.unit === 'minutes' ? t.dayGoal : t.weekGoal}</Text>
            <Text style={s.label}>
              <Text style={s.before}>{write(goal.target)}</Text>
              {` → ${write(goal.suggest)}`}
            </Text>
          </View>
        )}
      </Card>
      <Text style={s.note}>{t.confirmNote}</Text>
    </BottomSheet>
  );
}

/**
 * The old goal is a text inside the label's text, so it takes its size from there and changes only
 * the font, the colour and the line through it.
 */
const useStyles = themedStyles((c) => ({
  title: { marginBottom: 16 },
  card: { gap: 14 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  covers: { flexDirection: 'row', gap: 6 },
  texts: { flex: 1, gap: 3 },
  label: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.ink },
  text: { fontFamily: Font.regular, fontSize: 12, lineHeight: 18, color: c.ink3 },
  divider: { height: 1, backgroundColor: c.line },
  goal: { flexDirection: 'row', justifyContent: 'space-between', gap: 12 },
  before: { fontFamily: Font.regular, color: c.ink3, textDecorationLine: 'line-through' },
  note: {
    marginTop: 12,
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 18,
    color: c.ink3,
    textAlign: 'center',
  },
}));
