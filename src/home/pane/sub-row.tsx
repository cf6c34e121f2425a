/*
 * Draws three one-line bars that share a frame and a set of styles: one for a running selection,
 * one for borrowed books and one for a shuffled shelf. They keep no state of their own. Two of
 * them get their numbers and callbacks from the caller, while the shuffle bar takes no props and
 * calls `reshuffle` itself.
 */
import { type ReactNode } from 'react';
import { Pressable, View } from 'react-native';

import { feelSelection } from '@/platform/haptics';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { reshuffle } from '@/shelf/view-settings';

/**
 * The row style takes its fixed height from here, so code that reserves room for a row stays in
 * step with it by using this constant.
 */
export const SUB_ROW_HEIGHT = 42;

/**
 * Lays its children out in one line. An empty view with `s.space` takes up the free width and
 * pushes what follows it to the far end.
 */
const Row = ({ children }: { children: ReactNode }) => (
  <View style={useStyles().row}>{children}</View>
);

function Link({ label, onPress, icon }: { label: string; onPress: () => void; icon?: ReactNode }) {
  const s = useStyles();
  return (
    <Pressable accessibilityRole="button" hitSlop={10} onPress={onPress} style={s.link}>
      {icon}
      <Text style={s.linkText}>{label}</Text>
    </Pressable>
  );
}

interface SelectionRowProps {
  picked: number;
  allPicked: boolean;
  onAll: () => void;
  onCancel: () => void;
}

/**
 * `allPicked` changes nothing but the chip's label. A tap calls the same `onAll` either way, so
 * the caller has to decide whether that picks all or none.
 */
export function SelectionRow({ picked, allPicked, onAll, onCancel }: SelectionRowProps) {
  const { awayBatch, common } = useStrings();
  const s = useStyles();
  const toggleAll = () => {
    feelSelection();
    onAll();
  };
  return (
    <Row>
      <Text accessibilityLiveRegion="polite" style={s.text}>
        {awayBatch.picked(picked)}
      </Text>
      <Pressable accessibilityRole="button" hitSlop={6} onPress={toggleAll} style={s.chip}>
        <Text style={s.chipText}>{allPicked ? awayBatch.pickNoneAll : awayBatch.pickAll}</Text>
      </Pressable>
      <View style={s.space} />
      <Link label={common.cancel} onPress={onCancel} />
    </Row>
  );
}

interface BorrowedRowProps {
  count: number;
  /** Null when no book is listed. */
  onSelect: (() => void) | null;
}

/** Says how many borrowed books are at home, and lets the user select some to give back. */
export function BorrowedRow({ count, onSelect }: BorrowedRowProps) {
  const { awayBatch } = useStrings();
  const s = useStyles();
  return (
    <Row>
      <Text style={s.text}>{awayBatch.borrowedHome(count)}</Text>
      <View style={s.space} />
      {onSelect && <Link label={awayBatch.tidy} onPress={onSelect} />}
    </Row>
  );
}

export function ShuffleRow() {
  const { shelfView } = useStrings();
  const c = useColors();
  const s = useStyles();
  // The haptic call comes first, so the tap is felt before the work of reordering begins.
  const again = () => {
    feelSelection();
    reshuffle();
  };
  return (
    <Row>
      <MIcon name="shuffle" size={15} color={c.ink3} />
      <Text style={s.text}>{shelfView.shuffled}</Text>
      <View style={s.space} />
      <Link
        label={shelfView.reshuffle}
        onPress={again}
        icon={<MIcon name="refresh" size={15} color={c.accentText} />}
      />
    </Row>
  );
}

const useStyles = themedStyles((c) => ({
  row: { height: SUB_ROW_HEIGHT, flexDirection: 'row', alignItems: 'center', gap: 8 },
  text: { fontFamily: Font.medium, fontSize: 13, color: c.ink2 },
  space: { flex: 1 },
  chip: {
    height: 26,
    justifyContent: 'center',
    paddingHorizontal: 11,
    borderRadius: 13,
    backgroundColor: c.surface,
  },
  chipText: { fontFamily: Font.medium, fontSize: 12, color: c.ink2 },
  link: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  linkText: { fontFamily: Font.semibold, fontSize: 13, color: c.accentText },
}));
