/*
 * Lists all volumes of a set in a bottom sheet, with chips that filter them by reading state and
 * by whether they are away. The counts on the chips and the rows come from the same `matches`
 * table, so they agree. Rows, the header's action and the main button go through `leave`, which
 * queues the step and closes the sheet; the queued step runs from `onClosed`. Shelving a single
 * volume bypasses this and leaves the sheet open.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { type CapsuleGlyphName } from '@/capsule';
import { useOnOpen } from '@/lib/use-on-open';
import { BottomSheet } from '@/ui/bottom-sheet';
import { ChipScroll } from '@/ui/chip-scroll';
import { FilterChip } from '@/ui/filter-chip';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useAfterSheet } from '@/ui/use-after-sheet';
import { useStrings } from '@/ui/use-strings';

import { planSetVolumes, type VolumeItem, type VolumeStats } from './plan-volumes';
import { VolRow } from './vol-row';

/**
 * The order of the chips. `Filter` is derived from this list, so a new entry makes the compiler
 * ask for its test in `matches`.
 */
const FILTERS = ['all', 'unread', 'read', 'away'] as const;
type Filter = (typeof FILTERS)[number];

const SHEET_SIDE = 24;

interface SetVolumesSheetProps {
  visible: boolean;
  onClose: () => void;
  /**
   * In the order of the set, which the filters keep.
   */
  items: VolumeItem[];
  stats: VolumeStats;
  onOpen: (id: string) => void;
  /**
   * Without it, the rows get no shelving tap.
   */
  onShelve?: (id: string) => void;
  /** The sheet's main button. Without it, the button opens a volume picked at random. */
  primary?: { label: string; icon: CapsuleGlyphName; run: () => void };
  headAction?: { label: string; run: () => void };
}

/** All volumes of a set. A tap that leads elsewhere takes effect once the sheet has closed. */
export function SetVolumesSheet(props: SetVolumesSheetProps) {
  const { visible, onClose, items, stats, onOpen, onShelve, primary, headAction } = props;
  const s = useStyles();
  const { sheet } = useColors();
  const t = useStrings();
  const [filter, setFilter] = useState<Filter>('all');
  // The sheet's state outlives its closing, because the component stays mounted with `visible`
  // false. Without the reset, the last filter would still hide volumes the next time.
  useOnOpen(visible, () => setFilter('all'));
  const after = useAfterSheet();
  const leave = (then: () => void) => {
    // Queued before `onClose`, so that the step is already there when the sheet reports that it
    // has closed.
    after.then(then);
    onClose();
  };

  const plan = planSetVolumes(items, stats);
  // The groups aren't a partition. A missing volume that was read counts under both 'read' and
  // 'away', and a missing one that wasn't read counts under 'away' but not 'unread'. The counts of
  // those three may therefore add up to more than 'all'.
  const matches: Record<Filter, (item: VolumeItem) => boolean> = {
    all: () => true,
    unread: ({ id, missing }) => !missing && !stats.has(id),
    read: ({ id }) => stats.has(id),
    away: ({ missing }) => missing,
  };
  const shown = items.filter(matches[filter]);
  // Draws from the whole set, whatever filter is active. The pick is null if no volume qualifies,
  // and then the sheet stays open.
  const pickOne = () => {
    const id = plan.randomPick();
    if (id) leave(() => onOpen(id));
  };
  const random = { label: t.setVolumesRandom, icon: 'book', onPress: pickOne } as const;
  // Matches the rule in `randomPick`, which never returns a placeholder. With nothing but
  // placeholders, the sheet has no main button unless `primary` is given.
  const canPick = items.some(({ placeholder }) => !placeholder);
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      onClosed={after.onClosed}
      scroll
      header={
        <View style={s.top}>
          <View style={s.head}>
            <SheetTitle style={s.title}>{t.setVolumesSheetTitle(items.length)}</SheetTitle>
            {headAction && (
              <Pressable
                accessibilityRole="button"
                hitSlop={8}
                onPress={() => leave(headAction.run)}
              >
                <Text style={s.link}>{headAction.label}</Text>
              </Pressable>
            )}
          </View>
          <ChipScroll inset={SHEET_SIDE} fadeColor={sheet}>
            {FILTERS.map((one) => {
              const count = items.filter(matches[one]).length;
              // Hides filters that would show nothing. 'all' stays in any case, and so does the
              // active one: if shelving the last missing volume empties 'away', its chip remains,
              // with a count of 0, and the list shows the text for an empty filter.
              if (one !== 'all' && one !== filter && count === 0) return null;
              return (
                <FilterChip
                  key={one}
                  label={`${t.setVolFilters[one]} ${count}`}
                  active={one === filter}
                  onPress={() => setFilter(one)}
                />
              );
            })}
          </ChipScroll>
        </View>
      }
      action={
        primary
          ? { label: primary.label, icon: primary.icon, onPress: () => leave(primary.run) }
          : canPick
            ? random
            : null
      }
      dismiss={{ label: t.common.cancel, onPress: onClose }}
    >
      {shown.map((item, at) => (
        <VolRow
          key={item.id}
          it={item}
          first={at === 0}
          stats={stats}
          isNext={false}
          inProgress={plan.inProgress(item)}
          onPress={() => leave(() => onOpen(item.id))}
          onShelve={onShelve && (() => onShelve(item.id))}
        />
      ))}
      {shown.length === 0 && <Text style={s.empty}>{t.setVolumesFilterEmpty}</Text>}
    </BottomSheet>
  );
}

const useStyles = themedStyles((c) => ({
  top: { gap: 12, marginBottom: 6 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  title: { flex: 1 },
  link: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.accentText },
  empty: {
    marginVertical: 32,
    textAlign: 'center',
    fontFamily: Font.regular,
    fontSize: 14,
    color: c.ink3,
  },
}));
