import { type ReactNode, useState } from 'react';
import { type LayoutChangeEvent, Pressable, View } from 'react-native';

import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { GRID_GAP } from './grid-gap';
import { ListStrip } from './side-scroll';

/** The width of a card in a strip. */
export const STRIP_CARD = 148;
/** Up to this many lists are only shown side by side. With more, the user can unfold them all. */
export const STRIP_LISTS = 2;

/** At least two cards stand side by side, and more where they aren't narrower than in a strip. */
function gridCardWidth(container: number): number {
  const columns = Math.max(2, Math.floor((container + GRID_GAP) / (STRIP_CARD + GRID_GAP)));
  return Math.floor((container + GRID_GAP) / columns) - GRID_GAP;
}

/** The width of a card, 0 until it is known, and the layout handler that measures the container. */
export function useGridCardWidth(): [number, (event: LayoutChangeEvent) => void] {
  const [width, setWidth] = useState(0);
  return [
    width,
    ({ nativeEvent }) => {
      const next = gridCardWidth(nativeEvent.layout.width);
      if (next > 0) setWidth(next);
    },
  ];
}

interface ListGridGroupProps {
  title: string;
  right: { label: string; onPress: () => void } | null;
  children: ReactNode;
}

export const ListGridGroup = ({ title, right, children }: ListGridGroupProps) => (
  <ListSection title={title} right={right}>
    <View style={useStyles().cards}>{children}</View>
  </ListSection>
);

interface FoldingGroupProps {
  title: string;
  /** How many lists there are. */
  count: number;
  expanded: boolean;
  onToggle: () => void;
  /** The width of a card in the grid. */
  cardWidth: number;
  bleed?: number;
  /** Draws the cards in the given width, which isn't the same in the strip and the grid. */
  children: (width: number) => ReactNode;
}

/** Cards in a strip. If there are more than `STRIP_LISTS`, the user can open it into a grid. */
export function FoldingGroup(props: FoldingGroupProps) {
  const { title, count, onToggle, cardWidth, bleed, children } = props;
  const { bookLists: t } = useStrings();
  const folds = count > STRIP_LISTS;
  const isOpen = folds && props.expanded;
  const label = isOpen ? t.pickCollapse : t.groupMore(count);
  const heading = { title, right: folds ? { label, onPress: onToggle } : null };
  return isOpen ? (
    <ListGridGroup {...heading}>{children(cardWidth)}</ListGridGroup>
  ) : (
    <ListSection {...heading}>
      <ListStrip bleed={bleed}>{children(STRIP_CARD)}</ListStrip>
    </ListSection>
  );
}

/** The heading of a group, above a grid or a strip. */
function ListSection({ title, right, children }: ListGridGroupProps) {
  const s = useStyles();
  return (
    <View style={s.group}>
      <View style={s.header}>
        <Text accessibilityRole="header" numberOfLines={1} style={s.title}>
          {title}
        </Text>
        {right && (
          <Pressable accessibilityRole="button" hitSlop={8} onPress={right.onPress}>
            <Text style={s.link}>{`${right.label} ›`}</Text>
          </Pressable>
        )}
      </View>
      {children}
    </View>
  );
}

export function NewListCard({ width, onPress }: { width: number; onPress: () => void }) {
  const s = useStyles();
  const { inkFaint } = useColors();
  return (
    <Pressable accessibilityRole="button" onPress={onPress} style={[s.newList, { width }]}>
      <MIcon name="add" size={26} color={inkFaint} />
      <Text style={s.newListText}>{useStrings().bookLists.newList}</Text>
    </Pressable>
  );
}

const useStyles = themedStyles((c) => ({
  group: { marginTop: 22 },
  header: { flexDirection: 'row', alignItems: 'center', gap: 12, marginBottom: 10 },
  title: { flex: 1, fontFamily: Font.bold, fontSize: 15, lineHeight: 21, color: c.ink },
  link: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.accentText },
  cards: { flexDirection: 'row', flexWrap: 'wrap', gap: GRID_GAP },
  newList: {
    minHeight: 200,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: c.hairline,
    borderRadius: 16,
  },
  newListText: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.inkFaint },
}));
