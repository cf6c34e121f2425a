/*
 * Draws one list as a row in one of two shapes. For a book without a set to choose, the whole row
 * is a single button that ends in a round mark; for a volume, the row is a plain view with pills
 * for the volume and its set. What the list contains comes in through the props, and a press only
 * calls back, so a row changes its look when the caller passes new values.
 */
import { Pressable, View } from 'react-native';

import { asChosen } from '@/platform/as-chosen';
import { type ListSummary } from '@/store/book-lists';
import { IconCheck, IconPlus } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

interface ListChoiceRowProps {
  list: ListSummary;
  holds: boolean;
  /** The list holds the book's whole set. */
  covers: boolean;
  /** The book is a volume: its set can be added in its place. */
  ofSet: boolean;
  onToggle: () => void;
  onToggleSet: () => void;
}

/** One of the family's lists, with buttons that add the book to it or take it out. */
export function ListChoiceRow(props: ListChoiceRowProps) {
  const { list, holds, covers, ofSet, onToggle, onToggleSet } = props;
  const s = useStyles();
  const { bookLists: t } = useStrings();
  // The book is in the list only through its set, so there is no entry of its own to take out. The
  // row then looks chosen but can't be pressed. With `holds` also true it stays a working button.
  const isFixed = covers && !holds && !ofSet;
  // Both shapes share these texts. For a volume, `covers` alone replaces the counts with the line
  // about the set, even if the volume is held as well.
  const texts = (
    <View style={s.texts}>
      <Text numberOfLines={1} style={s.title}>
        {list.title}
      </Text>
      <Text style={s.meta}>
        {isFixed || (ofSet && covers)
          ? t.coveredBySet
          : t.meta(list.item_count, list.on_shelf_count)}
      </Text>
    </View>
  );
  if (!ofSet) {
    return (
      <Pressable
        accessibilityRole="button"
        {...asChosen(holds || isFixed)}
        disabled={isFixed}
        onPress={onToggle}
        style={({ pressed }) => [s.row, pressed && s.pressed]}
      >
        {texts}
        <Mark on={holds || isFixed} />
      </Pressable>
    );
  }
  // Once the set is in the list, its pill stands alone and the volume's own pill is gone, whatever
  // `holds` says.
  return (
    <View style={[s.row, s.wraps]}>
      {texts}
      {covers ? (
        <Pill label={t.setInList} list={list.title} on muted onPress={onToggleSet} />
      ) : (
        <View style={s.pills}>
          <Pill label={t.addVolume} list={list.title} on={holds} onPress={onToggle} />
          <Pill label={t.addSet} list={list.title} on={false} onPress={onToggleSet} />
        </View>
      )}
    </View>
  );
}

/**
 * Only shows the state; the press and the state for screen readers belong to the row around it.
 */
function Mark({ on }: { on: boolean }) {
  const s = useStyles();
  const c = useColors();
  return (
    <View style={[s.mark, on && s.markOn]}>
      {on ? (
        <IconCheck size={15} strokeWidth={2.6} color={c.onAccent} />
      ) : (
        <IconPlus size={15} strokeWidth={2.2} color={c.ink3} />
      )}
    </View>
  );
}

interface PillProps {
  label: string;
  /** The list's title, which screen readers say with each button. */
  list: string;
  on: boolean;
  muted?: boolean;
  onPress: () => void;
}

/**
 * The pill is 32 high and `hitSlop` adds 6 above and below, which makes 44 to touch.
 */
function Pill({ label, list, on, muted = false, onPress }: PillProps) {
  const s = useStyles();
  const c = useColors();
  // `muted` wins over `on`: the pill of a set already in the list has the check mark, but neither
  // the accent background nor its text colour.
  const color = muted ? c.ink3 : on ? c.onAccent : c.ink2;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${label}, ${list}`}
      {...asChosen(on)}
      hitSlop={{ top: 6, bottom: 6 }}
      onPress={onPress}
      style={[s.pill, on && !muted && s.pillOn, muted && s.pillMuted]}
    >
      {on ? (
        <IconCheck size={13} strokeWidth={2.6} color={color} />
      ) : (
        <IconPlus size={13} strokeWidth={2.2} color={color} />
      )}
      <Text style={[s.pillText, { color }]}>{label}</Text>
    </Pressable>
  );
}

const useStyles = themedStyles((c) => ({
  row: {
    minHeight: 62,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingVertical: 10,
    paddingHorizontal: 16,
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
  },
  pressed: { backgroundColor: c.surfaceAlt },
  // Buttons that don't fit beside the list's name move below it.
  wraps: { flexWrap: 'wrap' },
  pills: { flexDirection: 'row', gap: 8 },
  texts: { flexGrow: 1, flexBasis: 130, gap: 2 },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  meta: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  mark: {
    width: 28,
    height: 28,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    backgroundColor: c.chipSoft,
  },
  markOn: { backgroundColor: c.accent },
  pill: {
    height: 32,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 10,
    borderRadius: Radius.pill,
    backgroundColor: c.chipSoft,
  },
  pillOn: { backgroundColor: c.accent },
  pillMuted: { backgroundColor: c.track },
  pillText: { fontFamily: Font.medium, fontSize: 12, lineHeight: 16 },
}));
