/*
 * Presents one finding of the month as a card: its category and title on top, a chart in the
 * middle, and a comparison with the month before at the foot. The words come from findingText and
 * the picture from FindingChart, both fed with the same finding.
 */
import { View } from 'react-native';

import { Card } from '@/ui/card';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { FindingChart } from './finding-charts';
import { findingText } from './finding-text';
import { type MonthFinding } from './findings';

interface FindingCardProps {
  finding: MonthFinding;
  /** The month before, from 1 to 12. */
  prevMonth: number;
  /**
   * Only handed on to the chart, where the picture about ages uses it.
   */
  childName: string | null;
}

export function FindingCard({ finding, prevMonth, childName }: FindingCardProps) {
  const s = useStyles();
  const t = useStrings();
  // compared is null when there is nothing to set against the month before. The foot then goes as
  // a whole, with its line.
  const { title, compared } = findingText(finding, t, prevMonth);
  return (
    <Card style={s.card}>
      <View style={s.head}>
        <View style={s.chip}>
          <Text style={s.chipText}>{t.monthReport.cats[finding.cat]}</Text>
        </View>
        <Text style={s.title}>{title}</Text>
      </View>
      <FindingChart finding={finding} prevMonth={prevMonth} childName={childName} />
      {compared !== null && (
        <View style={s.foot}>
          <Text style={s.text}>{t.monthReport.cmpWith(prevMonth)}</Text>
          <Text style={[s.text, s.compared]}>{compared}</Text>
        </View>
      )}
    </Card>
  );
}

/**
 * The head aligns its children to the start, or the chip would stretch over the full width. The
 * comparison may shrink, so a long one wraps beside its label.
 */
const useStyles = themedStyles((c) => ({
  card: { gap: 14 },
  head: { alignItems: 'flex-start', gap: 8 },
  chip: {
    paddingHorizontal: 9,
    paddingVertical: 2,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  chipText: { fontFamily: Font.semibold, fontSize: 11, lineHeight: 17, color: c.tintInk },
  title: { fontFamily: Font.bold, fontSize: 16, lineHeight: 23, color: c.ink },
  foot: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    gap: 12,
    paddingTop: 12,
    borderTopWidth: 1,
    borderTopColor: c.line,
  },
  text: { fontFamily: Font.regular, fontSize: 12, lineHeight: 18, color: c.ink3 },
  compared: { flexShrink: 1, fontFamily: Font.medium, color: c.ink2, textAlign: 'right' },
}));
