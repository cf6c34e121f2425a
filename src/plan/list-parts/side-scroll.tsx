import { type ReactNode, useRef, useState } from 'react';
import { Pressable, ScrollView, View } from 'react-native';

import { asChosen } from '@/platform/as-chosen';
import { useRowReach } from '@/ui/row-reach';
import { ScrollFade } from '@/ui/scroll-fade';
import { useKeepSwipe } from '@/ui/swipes';
import { type GlyphName, MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { ChipHeight, Font, Radius, ShadowBleed, Space, themedStyles, useColors } from '@/ui/theme';

import { GRID_GAP } from './grid-gap';

const FADE = 28;

interface Edges {
  offset: number;
  view: number;
  content: number;
}

interface Reach {
  /**
   * The margin that the row reaches across, as in a sheet. Without it, the row stands in a page's
   * column, and runs on beyond it (`row-reach.ts`).
   */
  bleed?: number;
  /** The page's column, if it isn't the usual one. */
  column?: { maxWidth: number };
}

/** How far a row reaches beyond its container on each side. */
function useReach({ bleed, column }: Reach): number {
  const pageReach = useRowReach(column);
  return bleed ?? pageReach;
}

interface SideScrollProps extends Reach {
  gap: number;
  room: number;
  onEdges?: (edges: Edges) => void;
  children: ReactNode;
}

/**
 * A row that scrolls sideways. Until it is at its end, a swipe over it neither changes the tab nor
 * goes back.
 */
function SideScroll({ gap, room, onEdges, children, ...of }: SideScrollProps) {
  const reach = useReach(of);
  const edges = useRef<Edges>({ offset: 0, view: 0, content: 0 });
  const keep = useKeepSwipe({
    atEnd(direction) {
      const { offset, view, content } = edges.current;
      return direction === 'prev' ? offset <= 1 : offset >= content - view - 1;
    },
  });
  const seen = (change: Partial<Edges>) => {
    Object.assign(edges.current, change);
    onEdges?.(edges.current);
  };
  return (
    <View style={{ marginHorizontal: -reach, marginBottom: room - ShadowBleed }} {...keep}>
      <ScrollView
        horizontal
        nestedScrollEnabled
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        scrollEventThrottle={32}
        contentContainerStyle={{
          gap,
          paddingLeft: reach,
          paddingRight: of.bleed ?? Space.page,
          paddingTop: room,
          paddingBottom: ShadowBleed,
        }}
        onScroll={({ nativeEvent }) => seen({ offset: nativeEvent.contentOffset.x })}
        onLayout={({ nativeEvent }) => seen({ view: nativeEvent.layout.width })}
        onContentSizeChange={(content) => seen({ content })}
      >
        {children}
      </ScrollView>
    </View>
  );
}

/** Cards in a row that scrolls sideways. */
export const ListStrip = ({ children, ...of }: Reach & { children: ReactNode }) => (
  <SideScroll {...of} gap={GRID_GAP} room={4}>
    {children}
  </SideScroll>
);

interface FilterChipItem {
  key: string;
  label: string;
  on: boolean;
  onPress: () => void;
  icon?: GlyphName;
  /** Without it the chip is a tab. */
  variant?: 'filter';
  /** Draws a line after the chip. */
  divider?: boolean;
}

interface FilterChipsProps {
  items: readonly FilterChipItem[];
  /** The margin of the sheet that the chips stand in. */
  bleed?: number;
  fadeColor?: string;
}

/** Tabs and filters in one row. It fades out at an edge beyond which there are more. */
export function FilterChips({ items, bleed, fadeColor }: FilterChipsProps) {
  const s = useStyles();
  const { ground } = useColors();
  const [more, setMore] = useState({ left: false, right: false });
  const look = ({ offset, view, content }: Edges) => {
    const left = offset > 2;
    const right = view > 0 && offset < content - view - 2;
    setMore((was) => (was.left === left && was.right === right ? was : { left, right }));
  };
  const reach = useReach({ bleed });
  const fade = { height: FADE, color: fadeColor ?? ground };
  return (
    <View>
      <SideScroll bleed={bleed} gap={8} room={2} onEdges={look}>
        {items.map((item) => (
          <View key={item.key} style={s.place}>
            <Chip item={item} />
            {item.divider && <View style={s.divider} />}
          </View>
        ))}
      </SideScroll>
      <View style={[s.fades, { left: -reach, right: -reach }]}>
        <ScrollFade side="left" visible={more.left} {...fade} />
        <ScrollFade side="right" visible={more.right} {...fade} />
      </View>
    </View>
  );
}

function Chip({ item: { label, on, onPress, icon, variant } }: { item: FilterChipItem }) {
  const s = useStyles();
  const c = useColors();
  const filters = variant === 'filter';
  const look = on ? (filters ? s.filterOn : s.tabOn) : null;
  const labelLook = on ? (filters ? s.filterOnLabel : s.tabOnLabel) : null;
  const glyph = icon ?? (on && filters ? 'check' : null);
  const color = on ? (filters ? c.tintInk : c.onInk) : c.ink2;
  return (
    <Pressable
      accessibilityRole="button"
      {...asChosen(on)}
      hitSlop={{ top: 6, bottom: 6 }}
      onPress={onPress}
      style={[s.chip, look]}
    >
      {glyph && <MIcon name={glyph} size={15} color={color} />}
      <Text numberOfLines={1} style={[s.label, labelLook]}>
        {label}
      </Text>
    </Pressable>
  );
}

const useStyles = themedStyles((c) => ({
  place: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  divider: { width: 1, height: 18, backgroundColor: c.line },
  fades: { position: 'absolute', top: 0, bottom: 0, pointerEvents: 'none' },
  chip: {
    height: ChipHeight,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 13,
    borderRadius: Radius.pill,
    backgroundColor: c.surface,
  },
  tabOn: { backgroundColor: c.ink },
  filterOn: { backgroundColor: c.tint },
  label: { fontFamily: Font.medium, fontSize: 12.5, lineHeight: 17, color: c.ink2 },
  tabOnLabel: { fontFamily: Font.semibold, color: c.onInk },
  filterOnLabel: { fontFamily: Font.semibold, color: c.tintInk },
}));
