/*
 * Draws a horizontal scale of ages from 0 to 15 years, with coloured lanes above it for ranges of
 * ages and an upright mark for one child. Positions are percentages of the width, all computed by
 * atYear, so lanes, mark and ticks line up on a screen of whatever size. Ruler takes the lanes as
 * children and the mark as a finished position, such as markOf returns.
 */
import { type ReactNode } from 'react';
import { type DimensionValue, View } from 'react-native';

import { clamp } from '@/lib/clamp';
import { type AgeRange } from '@/lib/insight';
import { type UiStrings } from '@/strings';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';

export const RULER_YEARS = 15;
/** A range also fits children who are half a year too young or too old for it. */
const SLACK = 0.5;

/**
 * Turns an age into a share of the ruler's width: 6 years give 40%. Ages beyond the ruler stop at
 * its ends.
 */
export const atYear = (years: number): DimensionValue =>
  `${clamp((years / RULER_YEARS) * 100, 0, 100)}%`;

/**
 * A range of 3 to 6 becomes 2.5 to 6.5 with the slack, so its band starts at about 16.7% and is 4
 * years, or about 26.7%, wide.
 */
function bandOf({ min, max }: AgeRange) {
  const start = Math.max(0, min - SLACK);
  const end = Math.min(RULER_YEARS, max + SLACK);
  // For a range that begins beyond the ruler, end is less than start; the maximum turns that into
  // a width of 0.
  return { left: atYear(start), width: atYear(Math.max(0, end - start)) };
}

/** Where the child stands on the ruler; a child that has outgrown it has no mark. */
export const markOf = (years: number | null): DimensionValue | null =>
  years === null || years > RULER_YEARS + SLACK ? null : atYear(Math.min(years, RULER_YEARS));

/**
 * The six ticks stand three years apart, so the last, at 5 * 3 = 15, has to agree with
 * RULER_YEARS. The outer two align to the edges instead of centring, which keeps their text within
 * the ruler.
 */
export function RulerScale({ t }: { t: UiStrings }) {
  const s = useStyles();
  return (
    <View style={s.scale}>
      {['0', '3', '6', '9', '12', t.ageMaxTick].map((tick, at) => (
        <View
          key={tick}
          style={[s.tick, { left: atYear(at * 3) }, at === 0 && s.first, at === 5 && s.last]}
        >
          <Text numberOfLines={1} style={s.tickText}>
            {tick}
          </Text>
        </View>
      ))}
    </View>
  );
}

interface LaneProps {
  label?: string;
  range: AgeRange;
  color: string;
  thin?: boolean;
}

export function Lane({ label, range, color, thin = false }: LaneProps) {
  const s = useStyles();
  const height = thin ? 7 : 10;
  return (
    <View style={s.lane}>
      {label && <Text style={s.laneLabel}>{label}</Text>}
      <View style={[s.track, { height, borderRadius: height / 2 }]}>
        <View
          style={[s.band, bandOf(range), { borderRadius: height / 2, backgroundColor: color }]}
        />
      </View>
    </View>
  );
}

interface RulerProps {
  /** The lanes have labels, which need room on the left. */
  labelled: boolean;
  /**
   * Null draws no mark.
   */
  mark: DimensionValue | null;
  t: UiStrings;
  children: ReactNode;
}

export function Ruler({ labelled, mark, t, children }: RulerProps) {
  const s = useStyles();
  // Mark and scale must begin where the tracks do, to the right of the labels, or the same
  // percentage would mean another age in each of them.
  const inset = labelled ? LABEL : 0;
  return (
    <View style={s.ruler}>
      <View style={s.lanes}>
        {children}
        {mark !== null && (
          <View style={[s.marks, { left: inset }]}>
            <View style={[s.mark, { left: mark }]} />
          </View>
        )}
      </View>
      <View style={{ marginLeft: inset }}>
        <RulerScale t={t} />
      </View>
    </View>
  );
}

const LABEL = 44;

const useStyles = themedStyles((c) => ({
  ruler: { gap: 8 },
  lanes: { gap: 10, paddingVertical: 6 },
  lane: { flexDirection: 'row', alignItems: 'center' },
  laneLabel: {
    width: LABEL,
    fontFamily: Font.medium,
    fontSize: 11,
    lineHeight: 15,
    color: c.ink3,
  },
  track: { flex: 1, overflow: 'hidden', backgroundColor: c.track },
  band: { position: 'absolute', top: 0, bottom: 0 },
  marks: { position: 'absolute', top: 0, right: 0, bottom: 0, pointerEvents: 'none' },
  mark: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    width: 3,
    marginLeft: -1.5,
    borderRadius: 2,
    backgroundColor: c.ink,
  },
  scale: { height: 15 },
  tick: { position: 'absolute', width: 60, marginLeft: -30, alignItems: 'center' },
  first: { marginLeft: 0, alignItems: 'flex-start' },
  last: { marginLeft: -60, alignItems: 'flex-end' },
  tickText: {
    fontFamily: Font.regular,
    fontSize: 10.5,
    lineHeight: 15,
    fontVariant: ['tabular-nums'],
    color: c.ink3,
  },
}));
