/*
 * Turns the ability scores of an evaluation into rows with a bar, a label and a reason that
 * unfolds. abilityRows makes one row per known key with a whole score from 0 to 3, and AbilityList
 * uses that score as an index into its widths, colours and labels. Only the key of the open row is
 * kept as state.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';

import { ABILITY_KEYS } from '@/constants/abilities';
import { clamp } from '@/lib/clamp';
import { abilityMap, type BookInsight } from '@/lib/insight';
import { strings } from '@/strings';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';

/**
 * Bar widths by score, 0 to 3. The steps are uneven: a score of 1 gives 38% and not a third.
 */
const FILLS = ['0%', '38%', '72%', '100%'] as const;

/** What a book does for the six areas of a child's development, the strongest first. */
function abilityRows(insight: BookInsight) {
  const abilities = abilityMap(insight);
  // The rows come from the fixed keys, so an area the evaluation leaves out still gets a row, with
  // score 0 and no evidence. A missing or unreadable score becomes 0, 2.6 is rounded to 3 and 7 is
  // cut to 3. Without this the lookups by score could fall outside their tables.
  const rows = ABILITY_KEYS.map((key) => {
    const ability = abilities.get(key);
    const score = clamp(Math.round(Number(ability?.score) || 0), 0, 3);
    return { key, score, evidence: ability?.evidence ?? '' };
  });
  // map has made a new array, so sorting in place changes nothing outside. The sort is stable, so
  // areas with equal scores stay in the order of ABILITY_KEYS.
  return rows.sort((a, b) => b.score - a.score);
}

export function AbilityList({ insight, lang }: { insight: BookInsight; lang: string }) {
  const s = useStyles();
  const c = useColors();
  const t = strings(lang);
  // Holds a single key, so opening one row closes the other.
  const [open, setOpen] = useState<string | null>(null);
  // Both colour lists are indexed by score like FILLS, so they need four entries each.
  const fills = ['transparent', c.ability1, c.ability2, c.ability3];
  const tags = [c.ink3, c.inkMid, c.ink2, c.accentText];
  return abilityRows(insight).map(({ key, score, evidence }, at) => {
    const isOpen = key === open;
    // A score of 0 gets the fixed sentence, even if the evaluation holds evidence for it.
    const reason = score === 0 ? t.abilityNoEvidence : evidence;
    return (
      <View key={key} style={[at > 0 && s.line, score === 0 && s.none]}>
        <Pressable
          accessibilityRole="button"
          aria-expanded={isOpen}
          onPress={() => setOpen(isOpen ? null : key)}
          style={s.row}
        >
          <Text numberOfLines={1} style={s.name}>
            {t.abilityLabels[key]}
          </Text>
          <View style={s.track}>
            <View style={[s.fill, { width: FILLS[score], backgroundColor: fills[score] }]} />
          </View>
          <Text numberOfLines={1} style={[s.tag, { color: tags[score] }]}>
            {t.scoreLabels[score]}
          </Text>
          <MIcon name={isOpen ? 'expandLess' : 'expandMore'} size={18} color={c.chevron} />
        </Pressable>
        {isOpen && !!reason && (
          <Animated.View entering={FadeIn.duration(220)}>
            <Text style={s.reason}>{reason}</Text>
          </Animated.View>
        )}
      </View>
    );
  });
}

/**
 * Shared by the name column and the indent of the reason: 62 plus the row's gap of 10 puts the
 * reason under the left edge of the bar.
 */
const NAME_WIDTH = 62;

const useStyles = themedStyles((c) => ({
  line: { borderTopWidth: 1, borderTopColor: c.line },
  none: { opacity: 0.62 },
  row: { minHeight: 42, flexDirection: 'row', alignItems: 'center', gap: 10 },
  name: {
    width: NAME_WIDTH,
    fontFamily: Font.medium,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink,
  },
  track: { flex: 1, height: 6, borderRadius: 3, overflow: 'hidden', backgroundColor: c.track },
  fill: { height: 6, borderRadius: 3 },
  tag: { width: 92, textAlign: 'right', fontFamily: Font.medium, fontSize: 11, lineHeight: 16 },
  reason: {
    marginLeft: NAME_WIDTH + 10,
    marginBottom: 12,
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 20,
    color: c.ink2,
  },
}));
