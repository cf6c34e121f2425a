/*
 * Draws the chips that choose between all readings, those read together and those read alone. It
 * keeps no state: the active mode comes in with the data, and a press on another chip goes out
 * through `onChoose`, while one on the active chip does nothing.
 */
import { View } from 'react-native';

import { FilterChip } from '@/ui/filter-chip';
import { themedStyles } from '@/ui/theme';
import { useColumn } from '@/ui/use-column';
import { useStrings } from '@/ui/use-strings';

import { type LogData, type LogMode } from './load-log';

interface ModeChipsProps {
  data: LogData;
  /** On a child's own device, the chip for what it read alone comes first. */
  isChild: boolean;
  onChoose: (mode: LogMode) => void;
}

export function ModeChips({ data: { mode: active, figures }, isChild, onChoose }: ModeChipsProps) {
  const s = useStyles();
  const { logsPage: t } = useStrings();
  const { beside } = useColumn();
  const chips: { mode: LogMode; label: string; count?: number }[] = [
    { mode: 'all', label: t.filterAll },
    { mode: 'together', label: t.filterTogether, count: figures.together },
    { mode: 'solo', label: t.filterSolo, count: figures.solo },
  ];
  if (isChild) chips.reverse();
  // The negative margin widens the strip by `beside` on either side, and the padding puts the
  // chips back in place. So the background also covers the edges of rows that scroll beneath the
  // stuck strip.
  return (
    <View style={[s.chips, { marginHorizontal: -beside, paddingHorizontal: beside }]}>
      {chips.map(({ mode, label, count }) => (
        <FilterChip
          key={mode}
          label={label}
          count={count}
          active={mode === active}
          onPress={() => mode !== active && onChoose(mode)}
        />
      ))}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  chips: { flexDirection: 'row', gap: 8, paddingVertical: 8, backgroundColor: c.ground },
}));
