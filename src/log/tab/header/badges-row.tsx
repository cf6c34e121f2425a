/*
 * Draws a pressable row that overlaps the newest badge images beside a title and a line of counts,
 * and opens the milestones page. Permission and milestone state are checked first; if either is
 * lacking, nothing is rendered. The images have two sources, the child's own badges and the
 * family's contribution badges, merged into one list of art keys before drawing.
 */
import { Pressable, View } from 'react-native';

import { type AccessRecord } from '@/api/access';
import { artKey } from '@/milestones/badge';
import { BadgeImage } from '@/milestones/badge-image';
import { teaserLine } from '@/milestones/badge-texts';
import { contribArtKey, recentContrib } from '@/milestones/contribution-badges/rules';
import { recentEarned } from '@/milestones/milestones';
import { openRoute } from '@/ui/open-route';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type LogData } from '../load-log';

const MOST_SHOWN = 3;

interface BadgesRowProps {
  data: LogData;
  access: AccessRecord;
}

/** The newest badges. A child sees them on its own device only if its parents allow it. */
export function BadgesRow({ data, access }: BadgesRowProps) {
  const s = useStyles();
  const c = useColors();
  const t = useStrings();
  const { milestones: state, familyBadges, child } = data;
  // A missing state leaves the teaser empty, so the check below also ensures that there is a state
  // where its earned list is read.
  const teaser = state && teaserLine(t, state);
  // Pending access counts as not allowed, so the row cannot flash up before the permission is
  // known. For a child, missing permissions count as a no.
  const isAllowed = !access.pending && (!access.isChild || access.childPerms?.badges);
  if (!isAllowed || !teaser) return null;

  const newest = familyBadges && recentContrib(familyBadges)[0];
  // A family badge takes one of the three places, so only two of the child's own are asked for
  // then.
  const own = recentEarned(state, newest ? MOST_SHOWN - 1 : MOST_SHOWN);
  const art = own.map(({ key, tier }) => artKey(key, tier));
  // Added last, so it sits at the right end and overlaps its neighbour.
  if (newest) art.push(contribArtKey(newest.key, newest.tier));

  // Zero if the family badges are missing, which selects the teaser text below.
  const contributed = familyBadges?.badges.length ?? 0;
  const { rowTitleChild, rowTitleMine, rowCounts, rowCountsTeaser } = t.milestones;
  return (
    <Pressable accessibilityRole="button" onPress={() => openRoute('/milestones')} style={s.row}>
      <View style={s.badges}>
        {art.map((key, at) => (
          <BadgeImage key={at} art={key} size={40} ring={c.surface} style={at > 0 && s.over} />
        ))}
      </View>
      <View style={s.texts}>
        <Text style={s.title}>{access.isChild ? rowTitleChild : rowTitleMine}</Text>
        <Text numberOfLines={1} style={s.sub}>
          {contributed > 0 && child
            ? rowCounts(child.name, state.earned.length, contributed)
            : rowCountsTeaser(state.earned.length, teaser)}
        </Text>
      </View>
      <MIcon name="chevronRight" size={20} color={c.chevron} />
    </Pressable>
  );
}

const useStyles = themedStyles((c) => ({
  row: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingTop: 14,
    borderTopWidth: 1,
    borderTopColor: c.line,
  },
  badges: { flexDirection: 'row' },
  over: { marginLeft: -14 },
  texts: { flex: 1, gap: 2 },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  sub: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
}));
