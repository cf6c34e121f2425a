/*
 * Supplies the shared pieces of the followed lists' display: the section with its heading, the
 * title row of a list and a small pill-shaped button. The section wraps whatever rows it is given,
 * and a title row opens the page of its list by itself, whereas the pill leaves the action to its
 * caller. They hold no state; texts and colours come from hooks at each render.
 */
import { type ReactNode } from 'react';
import { Pressable, View } from 'react-native';

import { type ListSummary } from '@/store/book-lists';
import { openRoute } from '@/ui/open-route';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { OfficialTag } from '../list-parts/list-header';

interface BlockProps {
  /**
   * With null, the heading stands alone, without the button beside it.
   */
  onManage: (() => void) | null;
  children: ReactNode;
}

/** The lists that a child follows, under their heading. */
export function FollowedBlock({ onManage, children }: BlockProps) {
  const s = useStyles();
  const { lanes: t } = useStrings();
  return (
    <View style={s.block}>
      <View style={s.header}>
        <Text accessibilityRole="header" style={s.heading}>
          {t.section}
        </Text>
        {onManage && (
          <Pressable accessibilityRole="button" hitSlop={10} onPress={onManage}>
            <Text style={s.manage}>{t.manage}</Text>
          </Pressable>
        )}
      </View>
      {children}
    </View>
  );
}

/** A list's title, which leads to its page. */
export function LaneTitle({ list, after }: { list: ListSummary; after?: string }) {
  // The empty view between title and `after` grows, which keeps `after` and the chevron at the
  // right edge even when the title is short. The tag for official lists stays next to the title.
  const s = useStyles();
  const { chevron } = useColors();
  return (
    <Pressable
      accessibilityRole="link"
      hitSlop={6}
      onPress={() => openRoute(`/list/${list.id}`)}
      style={s.titleRow}
    >
      <Text numberOfLines={1} style={s.title}>
        {list.title}
      </Text>
      {list.kind === 'official' && <OfficialTag />}
      <View style={s.space} />
      {!!after && (
        <Text numberOfLines={1} style={s.after}>
          {after}
        </Text>
      )}
      <MIcon name="chevronRight" size={18} color={chevron} />
    </Pressable>
  );
}

interface PillLinkProps {
  label: string;
  /**
   * Shown unless this is false, for pills that don't lead to another page.
   */
  chevron?: boolean;
  onPress: () => void;
}

/**
 * The label keeps to one line and may shrink, and the pill is never wider than its parent, so a
 * long label is cut off while the chevron stays visible.
 */
export function PillLink({ label, chevron = true, onPress }: PillLinkProps) {
  const s = useStyles();
  const { tintInk } = useColors();
  return (
    <Pressable accessibilityRole="button" hitSlop={8} onPress={onPress} style={s.pill}>
      <Text numberOfLines={1} style={s.pillText}>
        {label}
      </Text>
      {chevron && <MIcon name="chevronRight" size={15} color={tintInk} />}
    </Pressable>
  );
}

/**
 * In the title row only `title` may shrink. When space runs out, the title is cut and `after`,
 * such as a count of books read, stays whole.
 */
const useStyles = themedStyles((c) => ({
  block: { gap: 10 },
  header: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  heading: { fontFamily: Font.bold, fontSize: 17, lineHeight: 24, color: c.ink },
  manage: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.accentText },
  titleRow: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  title: { flexShrink: 1, fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  space: { flexGrow: 1 },
  after: { flexShrink: 0, fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
  pill: {
    alignSelf: 'flex-start',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 2,
    maxWidth: '100%',
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  pillText: {
    flexShrink: 1,
    fontFamily: Font.semibold,
    fontSize: 12.5,
    lineHeight: 18,
    color: c.tintInk,
  },
}));
