/*
 * Draws one child as a pressable card with avatar, name, age and, when known, a reading count. The
 * card keeps no state of its own: selection, width, lifting and the press handlers come from the
 * parent, and the flags mostly switch styles. `solo` turns the stacked card into a row with larger
 * texts and a larger avatar.
 */
import { Pressable, View } from 'react-native';

import { formatAge } from '@/api/current-child';
import { type Child } from '@/store/children';
import { Avatar } from '@/ui/avatar';
import { IconPencil } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings, useUiLang } from '@/ui/use-strings';

interface ChildCardProps {
  child: Child;
  /** How many readings of this child are logged; undefined until that is known. */
  times?: number;
  isCurrent: boolean;
  /**
   * Counts only together with `isCurrent`: the pencil and the accessibility hint about editing
   * appear when both are true.
   */
  isManager: boolean;
  /** The family's only child: a wide card. */
  solo: boolean;
  width: number;
  lifted: boolean;
  /**
   * Passed on to the `Pressable` unchanged. What a tap does, and whether a held card may be
   * lifted, is up to the parent.
   */
  onPress: () => void;
  onLongPress: () => void;
  onPressOut: () => void;
}

export function ChildCard(props: ChildCardProps) {
  const { child, times, isCurrent, isManager, solo, width, lifted } = props;
  const { settingsPage: t } = useStrings();
  const lang = useUiLang();
  const s = useStyles();
  const c = useColors();
  // When `formatAge` gives no value, a fixed text stands in, so neither the facts line nor the
  // accessibility label has a gap.
  const facts = formatAge(child.birthday, lang) ?? t.noBirthday;
  // Later styles win, so the solo size and the colour for the tinted card override the base. Age
  // and count share the list and so look alike.
  const factStyle = [s.fact, solo && s.soloFact, isCurrent && s.factOnTint];
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${child.name} ${facts}`}
      accessibilityHint={isCurrent && isManager ? t.editChild(child.name) : undefined}
      delayLongPress={350}
      onPress={props.onPress}
      onLongPress={props.onLongPress}
      onPressOut={props.onPressOut}
      style={[s.card, { width }, solo && s.solo, isCurrent && s.current, lifted && s.lifted]}
    >
      <Avatar
        name={child.name}
        photo={child.avatar_url}
        size={solo ? 56 : 34}
        selected={isCurrent}
      />
      <View style={solo && s.soloTexts}>
        <Text numberOfLines={1} style={[s.name, solo && s.soloName]}>
          {child.name}
        </Text>
        {/* If both don't fit on one line, the count moves to a second one, which is cut off. */}
        <View style={[s.facts, solo && s.soloFacts]}>
          <Text style={factStyle}>{facts}</Text>
          {times !== undefined && <Text style={factStyle}>{t.readTimes(times)}</Text>}
        </View>
      </View>
      {isCurrent && isManager && (
        <View style={s.badge}>
          <IconPencil size={13} color={c.tintInk} />
        </View>
      )}
    </Pressable>
  );
}

/**
 * The height of `facts` must equal the line height of its text, 15 or 17 when solo, or part of a
 * wrapped second line would show. `soloTexts` keeps the name clear of the badge: the badge reaches
 * 8 + 28 = 36 in from the right edge, the texts end at 14 + 24 = 38.
 */
const useStyles = themedStyles((c, shadows) => ({
  card: {
    minHeight: 103,
    justifyContent: 'center',
    gap: 8,
    padding: 14,
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  solo: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-start', gap: 14 },
  current: { backgroundColor: c.tint },
  lifted: { boxShadow: '0px 8px 14px rgba(0,0,0,0.18)' },
  soloTexts: { flex: 1, paddingRight: 24 },
  name: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.ink },
  soloName: { fontFamily: Font.bold, fontSize: 18, lineHeight: 25 },
  facts: { height: 15, flexDirection: 'row', flexWrap: 'wrap', overflow: 'hidden' },
  soloFacts: { height: 17 },
  fact: { fontFamily: Font.regular, fontSize: 11, lineHeight: 15, color: c.ink3 },
  soloFact: { fontSize: 13, lineHeight: 17 },
  factOnTint: { color: c.inkMid },
  badge: {
    position: 'absolute',
    top: 8,
    right: 8,
    width: 28,
    height: 28,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    pointerEvents: 'none',
    backgroundColor: c.surface,
  },
}));
