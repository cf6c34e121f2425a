/*
 * Draws the three filters as tabs. It keeps no choice of its own: the caller passes the chosen
 * filter in and hears of each press through onChoose, also when the chosen tab is pressed again.
 */
import { Pressable, View } from 'react-native';

import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useColumn } from '@/ui/use-column';
import { useStrings } from '@/ui/use-strings';

import { type Filter } from './use-pages';

interface FilterBarProps {
  filter: Filter;
  pending: number;
  onChoose: (filter: Filter) => void;
}

/** Stays at the top while the list scrolls. */
export function FilterBar({ filter, pending, onChoose }: FilterBarProps) {
  const s = useStyles();
  const { contrib: t } = useStrings();
  // Taken off as a negative margin and put back as padding. The background thus reaches past the
  // column on both sides and covers the rows that scroll beneath, while the tabs stay in line with
  // them.
  const { margin } = useColumn();
  // The Record type makes a new filter fail to compile until it has a label. A count of 0 is
  // passed as null.
  const labels: Record<Filter, string> = {
    all: t.filterAll,
    pending: t.filterPending(pending || null),
    effective: t.filterEffective,
  };
  return (
    <View
      accessibilityRole="tablist"
      style={[s.bar, { marginHorizontal: -margin, paddingHorizontal: margin }]}
    >
      {(['all', 'pending', 'effective'] as const).map((one) => (
        <Pressable
          key={one}
          accessibilityRole="tab"
          aria-selected={one === filter}
          onPress={() => onChoose(one)}
          style={[s.tab, one === filter && s.chosen]}
        >
          <Text style={[s.label, one === filter && s.chosenLabel]}>{labels[one]}</Text>
        </Pressable>
      ))}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  bar: {
    flexDirection: 'row',
    gap: 8,
    paddingVertical: 10,
    backgroundColor: c.ground,
  },
  tab: {
    minHeight: 34,
    justifyContent: 'center',
    paddingHorizontal: 15,
    borderRadius: Radius.pill,
    backgroundColor: c.surface,
  },
  chosen: { backgroundColor: c.ink },
  label: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.ink2 },
  chosenLabel: { fontFamily: Font.semibold, color: c.onInk },
}));
