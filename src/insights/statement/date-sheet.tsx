/*
 * Lets the user set both ends of a period in one bottom sheet, with a single date wheel that
 * serves whichever end is chosen. The dates stay with the caller: each turn of the wheel goes out
 * through `onEdge`, and the day shown changes once a new `period` comes in. The wheel is keyed by
 * the edge, so a switch mounts it anew, starting at the other day.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { parseDay } from '@/lib/day';
import { useOnOpen } from '@/lib/use-on-open';
import { asChosen } from '@/platform/as-chosen';
import { BottomSheet } from '@/ui/bottom-sheet';
import { DateWheel } from '@/ui/date-wheel';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings, useUiLang } from '@/ui/use-strings';

import { dotted, type Period } from './periods';
import { type Edge } from './use-statement-form';

/**
 * Months count from 0, so this is 1 January 2020. The wheel has the same bounds for both edges, so
 * keeping `from` and `to` in order is up to whoever takes `onEdge`.
 */
const FIRST_DAY = new Date(2020, 0, 1);

/**
 * There is no cancel: a day is handed over as soon as it is picked, and the button only closes the
 * sheet.
 */
interface DateSheetProps {
  visible: boolean;
  onClose: () => void;
  period: Period;
  onEdge: (edge: Edge, day: Date) => void;
}

/** The first and the last day of a period, one at a time. */
export function DateSheet({ visible, onClose, period, onEdge }: DateSheetProps) {
  const s = useStyles();
  const { common, statement: t } = useStrings();
  const lang = useUiLang();
  const [edge, setEdge] = useState<Edge>('from');
  // The sheet stays mounted while it is hidden, so without this it would open again at the edge
  // that was chosen last.
  useOnOpen(visible, () => setEdge('from'));
  const edges = [
    { key: 'from', label: t.pickFrom },
    { key: 'to', label: t.pickTo },
  ] as const;
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      action={{ label: common.done, icon: 'check', onPress: onClose }}
    >
      <View style={s.edges}>
        {edges.map(({ key, label }) => (
          <Pressable
            key={key}
            accessibilityRole="button"
            {...asChosen(key === edge)}
            onPress={() => setEdge(key)}
            style={[s.edge, key === edge && s.chosen]}
          >
            <Text style={s.label}>{label}</Text>
            <Text style={s.day}>{dotted(period[key])}</Text>
          </Pressable>
        ))}
      </View>
      <DateWheel
        key={edge}
        initial={parseDay(period[edge])}
        min={FIRST_DAY}
        max={new Date()}
        lang={lang}
        onChange={(day) => onEdge(edge, day)}
      />
    </BottomSheet>
  );
}

const useStyles = themedStyles((c) => ({
  edges: { flexDirection: 'row', gap: 10, marginBottom: 16 },
  edge: {
    flex: 1,
    gap: 2,
    paddingVertical: 11,
    paddingHorizontal: 15,
    borderWidth: 1.5,
    borderColor: 'transparent',
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
  },
  chosen: { borderColor: c.accent },
  label: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  day: { fontFamily: Font.semibold, fontSize: 16, lineHeight: 22, color: c.ink },
}));
