/*
 * Draws a switch between sections, a button for the time range and one for sharing. It keeps no
 * state: a press is only reported through a callback, and the highlight and labels change once the
 * owner passes a new `selected` or `range`. One indicator lies behind all section buttons and
 * slides to the chosen one, so no button draws a background of its own.
 */
import { Pressable, View } from 'react-native';
import Animated, { cubicBezier } from 'react-native-reanimated';

import { asChosen } from '@/platform/as-chosen';
import { IconChevronDown, IconShare } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { RANGE_KEYS, type RangeKey } from '../figures/limits';
import { type Section } from './compare-cards';

/**
 * Reanimated plays this whenever the transform differs from the last render: the indicator starts
 * fast and slows down over 220 ms. Only the transform is listed, so a new width, after a change in
 * the number of sections, applies at once.
 */
const GLIDE = {
  transitionProperty: 'transform' as const,
  transitionDuration: 220,
  transitionTimingFunction: cubicBezier(0.215, 0.61, 0.355, 1),
};

interface ControlsProps {
  /**
   * Sets the order of the buttons and the place of the indicator. It must contain `selected`:
   * otherwise `indexOf` gives -1 and the indicator moves out to the left by its own width.
   */
  sections: Section[];
  selected: Section;
  onSelect: (section: Section) => void;
  range: RangeKey;
  /**
   * Carries no value. The owner has to find out the new range and pass it back as `range`.
   */
  onRange: () => void;
  onShare: () => void;
}

export function Controls(props: ControlsProps) {
  const { sections, selected, onSelect, range, onRange, onShare } = props;
  const s = useStyles();
  const c = useColors();
  const { analytics: t } = useStrings();
  // A new `Section` needs an entry here too, or its button has no label.
  const labels = { rhythm: t.tabRhythm, content: t.tabContent, taste: t.tabTaste };
  // A percentage in `translateX` refers to the indicator's own width, which is one section's share
  // of the groove. With three sections it is a third wide, and the last one, at index 2, moves it
  // by 200%, two thirds of the groove. The groove comes before the buttons so that it is painted
  // beneath them.
  return (
    <View style={s.row}>
      <View role="group" aria-label={t.title} style={s.segments}>
        <View style={s.groove}>
          <Animated.View
            style={[
              s.indicator,
              {
                width: `${100 / sections.length}%`,
                transform: [{ translateX: `${sections.indexOf(selected) * 100}%` }],
              },
              GLIDE,
            ]}
          />
        </View>
        {sections.map((section) => (
          <Pressable
            key={section}
            accessibilityRole="button"
            {...asChosen(section === selected)}
            onPress={() => onSelect(section)}
            style={s.segment}
          >
            <Text numberOfLines={1} style={[s.label, section === selected && s.labelSelected]}>
              {labels[section]}
            </Text>
          </Pressable>
        ))}
      </View>
      <View style={s.actions}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${t.rangeTitle} · ${t.ranges[range]}`}
          hitSlop={4}
          onPress={onRange}
          style={s.range}
        >
          <View>
            {/* All labels lie here unseen, so that the button is as wide as the longest and doesn't
                jump. */}
            {RANGE_KEYS.map((key) => (
              <Text key={key} aria-hidden numberOfLines={1} style={[s.rangeLabel, s.measure]}>
                {t.ranges[key]}
              </Text>
            ))}
            <Text numberOfLines={1} style={s.rangeLabel}>
              {t.ranges[range]}
            </Text>
          </View>
          <IconChevronDown size={12} strokeWidth={2.2} color={c.ink3} />
        </Pressable>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t.shareTitle}
          hitSlop={4}
          onPress={onShare}
          style={s.share}
        >
          <IconShare size={17} color={c.ink} />
        </Pressable>
      </View>
    </View>
  );
}

/**
 * Shared by the switch and both buttons, so that they line up in a row. The share button also uses
 * it as its width, which with half of it as the radius makes a circle.
 */
const HEIGHT = 38;

/**
 * The groove's inset of 3 repeats the padding of `segments` and must change with it, as the
 * padding doesn't shrink an absolutely placed child. `measure` takes away the height but not the
 * width, which is what holds the range button open.
 */
const useStyles = themedStyles((c, shadows) => ({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  actions: { flexDirection: 'row', gap: 8 },
  segments: {
    flexBasis: 160,
    flexGrow: 1,
    flexDirection: 'row',
    height: HEIGHT,
    padding: 3,
    borderRadius: Radius.pill,
    backgroundColor: c.chip,
  },
  groove: { position: 'absolute', top: 3, bottom: 3, left: 3, right: 3 },
  indicator: {
    height: '100%',
    borderRadius: Radius.pill,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  segment: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  label: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.inkMid },
  labelSelected: { fontFamily: Font.semibold, color: c.ink },
  range: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    height: HEIGHT,
    paddingHorizontal: 12,
    borderRadius: Radius.pill,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  rangeLabel: {
    fontFamily: Font.medium,
    fontSize: 12,
    lineHeight: 17,
    color: c.ink,
    textAlign: 'center',
  },
  measure: { height: 0, opacity: 0 },
  share: {
    width: HEIGHT,
    height: HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: HEIGHT / 2,
    backgroundColor: c.surface,
    ...shadows.card,
  },
}));
