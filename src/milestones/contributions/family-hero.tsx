/*
 * Shows what the family has given, as a hero card and a grid of counts below it. Both derive their
 * counts through countsOf and split the work by how many there are: a single count stands inside
 * the hero, two or more go to the grid, and with none neither shows any. The limits and the gap at
 * the top apply to both the calculation and the layout.
 */
import { View } from 'react-native';

import { CONTRIB_COUNT_ORDER, type ContributionKind } from '@/api/contributions';
import { type ContributionsPage } from '@/api/wire/contributions';
import { Avatar } from '@/ui/avatar';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, Space, themedStyles, useColors } from '@/ui/theme';
import { useColumn } from '@/ui/use-column';
import { useStrings } from '@/ui/use-strings';

import { giverOf, type People } from './people';
import { GLYPHS } from './rows';

/**
 * Six counts fill two full rows of three in the grid.
 */
const MOST_COUNTS = 6;
const MOST_MEMBERS = 6;
/**
 * Used in the width calculation and in the grid style alike. If the two differed, the tiles would
 * no longer fill the row, or the last one would wrap.
 */
const GAP = 10;

type Family = ContributionsPage['family'];

/**
 * How much the family has given of each kind, in a fixed order. Kinds without anything are left
 * out, and so are those beyond the first six.
 */
const countsOf = ({ counts }: Family): [ContributionKind, number][] =>
  CONTRIB_COUNT_ORDER.flatMap((kind): [ContributionKind, number][] =>
    counts[kind] > 0 ? [[kind, counts[kind]]] : [],
  ).slice(0, MOST_COUNTS);

/** How many other families the family has helped, and who has done it. */
export function FamilyHero({ family, people }: { family: Family; people: Partial<People> }) {
  const s = useStyles();
  const t = useStrings();
  const counts = countsOf(family);
  // Destructuring an empty array gives undefined, so this is set for exactly one count and the
  // hero leaves the place free otherwise.
  const [only] = counts.length === 1 ? counts : [];
  // Zero or negative for up to six members, which hides the last pill. With nine members, six are
  // shown and the pill tells of three more.
  const more = family.members.length - MOST_MEMBERS;
  return (
    <View style={s.card}>
      <Text style={s.kicker}>{t.contrib.familySection}</Text>
      <View style={s.top}>
        <View style={s.fill}>
          <View style={s.figure}>
            <Text style={s.reach}>{family.reach}</Text>
            <Text style={s.unit}>{t.contrib.heroUnit}</Text>
          </View>
          <Text style={s.sub}>{t.contrib.heroSub}</Text>
        </View>
        {only && <Count kind={only[0]} count={only[1]} />}
      </View>
      {family.members.length > 0 && (
        <View style={s.members}>
          {family.members.slice(0, MOST_MEMBERS).map((giver, at) => {
            const { name, photo } = giverOf(t, people, giver);
            // The position stands in as the key for a giver without a user id.
            return (
              <View key={giver.user_id ?? at} style={s.member}>
                <Avatar name={name} photo={photo} size={26} />
                <Text style={s.memberText}>
                  {name} <Text style={s.strong}>{giver.n}</Text> {t.contrib.memberUnit(giver.n)}
                </Text>
              </View>
            );
          })}
          {more > 0 && (
            <View style={[s.member, s.more]}>
              <Text style={s.memberText}>{t.contrib.heroMore(more)}</Text>
            </View>
          )}
        </View>
      )}
    </View>
  );
}

/**
 * Serves both places. With a width it is a tile of the grid; without one it takes the side style,
 * which limits it to 130 and tints it so that it stands out from the card around it.
 */
function Count({ kind, count, width }: { kind: ContributionKind; count: number; width?: number }) {
  const s = useStyles();
  const { accentText } = useColors();
  const { contrib: t } = useStrings();
  return (
    <View style={[s.count, width ? { width } : s.side]}>
      <MIcon name={GLYPHS[kind]} size={20} color={accentText} />
      <Text style={s.number}>{count}</Text>
      <Text style={s.label}>{t.stat[kind]}</Text>
    </View>
  );
}

/** The counts below the hero. If there is only one, the hero shows it itself. */
export function CountGrid({ family }: { family: Family }) {
  const s = useStyles();
  // The column less the page padding on both sides, which is the width the tiles have to share.
  const room = useColumn().width - 2 * Space.page;
  const counts = countsOf(family);
  // A single count is already in the hero and would appear twice here.
  if (counts.length < 2) return null;
  // Four tiles in three columns would leave one alone in the second row, so two and four go in
  // pairs. Three fill one row, five make three and two, and six make two rows of three.
  const columns = counts.length === 2 || counts.length === 4 ? 2 : 3;
  // Rounded down so that the tiles and gaps never exceed the room, which would wrap the last tile
  // of a row. With a room of 352 and three columns, 332 / 3 gives 110, and the row takes 350.
  const width = Math.floor((room - GAP * (columns - 1)) / columns);
  return (
    <View style={s.grid}>
      {counts.map(([kind, count]) => (
        <Count key={kind} kind={kind} count={count} width={width} />
      ))}
    </View>
  );
}

/**
 * A member pill has little padding on the left, where the round avatar sits. The pill for the rest
 * has no avatar, so its style comes after member and restores the 12.
 */
const useStyles = themedStyles((c, shadows) => ({
  card: { padding: 18, borderRadius: Radius.cardLg, backgroundColor: c.surface, ...shadows.card },
  kicker: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.accentText },
  top: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  fill: { flex: 1 },
  figure: { flexDirection: 'row', alignItems: 'baseline', gap: 7 },
  unit: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  reach: { fontFamily: Font.bold, fontSize: 38, lineHeight: 48, color: c.ink },
  sub: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink2 },
  members: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: 8,
    marginTop: 14,
    paddingTop: 14,
    borderTopWidth: 1,
    borderTopColor: c.line,
  },
  member: {
    minHeight: 34,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 7,
    paddingLeft: 4,
    paddingRight: 12,
    borderRadius: Radius.pill,
    backgroundColor: c.chipSoft,
  },
  more: { paddingLeft: 12 },
  memberText: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink2 },
  strong: { fontFamily: Font.bold, color: c.ink },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: GAP },
  count: { gap: 3, padding: 13, borderRadius: Radius.card, backgroundColor: c.surface },
  side: { maxWidth: 130, backgroundColor: c.tintSoft },
  number: { fontFamily: Font.bold, fontSize: 20, lineHeight: 26, color: c.ink },
  label: { fontFamily: Font.regular, fontSize: 12, lineHeight: 16, color: c.ink2 },
}));
