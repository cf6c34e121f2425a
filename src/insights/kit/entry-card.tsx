/*
 * Draws a pressable card with a title, a subtitle and a small grid of day squares, and below it an
 * optional second row with a tag and a press handler of its own. That second row can also stand
 * alone in a card of the same look. Levels, texts and handlers all come from the caller, and
 * nothing is kept between renders.
 */
import { Pressable, View } from 'react-native';

import { FitText } from '@/ui/fit-text';
import { IconChevronRight } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, ON_DARK, Radius, themedStyles, useColors } from '@/ui/theme';

import { type HeatLevel } from '../figures/days';
import { entryHeatFill } from './colors';

/**
 * The tag and the text are also joined into one accessibility label, so both should read well one
 * after the other.
 */
interface EntryFooter {
  tag: string;
  text: string;
  onPress: () => void;
}

interface AnalyticsEntryCardProps {
  title: string;
  subtitle: string;
  /** 15 days, the oldest first. */
  recent: HeatLevel[];
  onPress: () => void;
  /**
   * When this is null or left out, neither the thin rule nor the second row is drawn.
   */
  footer?: EntryFooter | null;
}

/** The way into the insights, with the last days at a glance. */
export function AnalyticsEntryCard(props: AnalyticsEntryCardProps) {
  // The card itself is a plain View around two sibling Pressables, so a press on the footer calls
  // only the footer's handler and not `onPress`.
  const { title, subtitle, recent, onPress, footer } = props;
  const s = useStyles();
  return (
    <View style={s.card}>
      <Pressable
        accessibilityRole="button"
        onPress={onPress}
        style={({ pressed }) => [s.main, pressed && s.pressed]}
      >
        <View style={s.texts}>
          <Text style={s.title}>{title}</Text>
          <Text numberOfLines={2} style={s.subtitle}>
            {subtitle}
          </Text>
        </View>
        <RecentDays levels={recent} />
        <IconChevronRight size={16} color={ON_DARK.ink3} />
      </Pressable>
      {footer && (
        <>
          <View style={s.rule} />
          <FooterRow {...footer} />
        </>
      )}
    </View>
  );
}

export const EntryFooterCard = ({ footer }: { footer: EntryFooter }) => (
  <View style={useStyles().card}>
    <FooterRow {...footer} />
  </View>
);

/** A small square for each day, down each column and then to the right. */
function RecentDays({ levels }: { levels: HeatLevel[] }) {
  const s = useStyles();
  const c = useColors();
  return (
    <View style={s.days}>
      {levels.map((level, at) => (
        <View key={at} style={[s.day, { backgroundColor: entryHeatFill(c, level) }]} />
      ))}
    </View>
  );
}

/**
 * The text sits in a wrapper with `flex: 1`, which gives it the width left between the tag and the
 * chevron.
 */
function FooterRow({ tag, text, onPress }: EntryFooter) {
  const s = useStyles();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${tag} ${text}`}
      onPress={onPress}
      style={({ pressed }) => [s.footer, pressed && s.pressed]}
    >
      <View style={s.tag}>
        <Text style={s.tagText}>{tag}</Text>
      </View>
      <View style={s.line}>
        <FitText size={13} least={0.85} style={s.footerText}>
          {text}
        </FitText>
      </View>
      <IconChevronRight size={15} color={ON_DARK.ink3} />
    </Pressable>
  );
}

/**
 * The grid's box is computed from these two: 5 * (7 + 3) - 3 = 47 wide and 3 * (7 + 3) - 3 = 27
 * high. Three squares with two gaps fill a column exactly, so the fourth wraps into the next one,
 * and 15 levels fill five columns. A 16th would begin a sixth column outside the width.
 */
const DAY = 7;
const GAP = 3;

const useStyles = themedStyles((c, shadows) => ({
  card: {
    borderRadius: Radius.card,
    overflow: 'hidden',
    backgroundColor: c.feature,
    ...shadows.card,
    ...shadows.feature,
  },
  main: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 18 },
  pressed: { backgroundColor: ON_DARK.fill },
  texts: { flex: 1, gap: 3 },
  title: { fontFamily: Font.bold, fontSize: 16, lineHeight: 22, color: ON_DARK.ink },
  subtitle: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: ON_DARK.ink2 },
  days: {
    flexWrap: 'wrap',
    width: 5 * (DAY + GAP) - GAP,
    height: 3 * (DAY + GAP) - GAP,
    columnGap: GAP,
    rowGap: GAP,
  },
  day: { width: DAY, height: DAY, borderRadius: 2 },
  rule: { height: 1, marginHorizontal: 18, backgroundColor: ON_DARK.fill },
  footer: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 18,
    paddingVertical: 13,
  },
  tag: {
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: Radius.pill,
    backgroundColor: c.accent,
  },
  tagText: { fontFamily: Font.semibold, fontSize: 11, lineHeight: 16, color: c.onAccent },
  line: { flex: 1 },
  footerText: { fontFamily: Font.medium, lineHeight: 18, color: ON_DARK.ink },
}));
