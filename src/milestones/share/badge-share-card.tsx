/*
 * Turns earned badges, a child and the share settings into the props of `BadgeHero`, and builds
 * the switches that go with such a card. Both parts take the same badges, so the switch for book
 * titles depends on whether this card can show one. Badges come in with the newest last, while the
 * pictures go out with the newest first.
 */
import { type StyleProp, type ViewStyle } from 'react-native';

import { formatAge } from '@/api/current-child';
import { parseDay } from '@/lib/day';
import { type SharePrefs, type TogglePref } from '@/ui/share/share-prefs';
import { ShareToggles } from '@/ui/share/share-toggles';
import { ShareWho, shownWho, whoToneOf } from '@/ui/share/share-who';
import { type Child } from '@/store/children';
import { strings } from '@/strings';

import { artKey, type EarnedBadge } from '../badge';
import { BadgeHero, MOST_ON_CARD } from './badge-hero';
import { badgeCardCopy, badgeCardShowsTitle, badgeCardTone, distinctBadges } from './card-copy';

interface BadgeShareCardProps {
  /** The newest last. */
  badges: EarnedBadge[];
  child: Child | null;
  prefs: SharePrefs;
  width: number;
  uiLang: string;
}

export function BadgeShareCard({ badges, child, prefs, width, uiLang }: BadgeShareCardProps) {
  const tone = badgeCardTone(badges);
  const newest = badges.at(-1);
  // The age is that on the day of the newest badge; without a badge no day is passed.
  const who = shownWho(
    uiLang,
    {
      name: child?.name ?? null,
      avatar: child?.avatar_url ?? null,
      age: formatAge(child?.birthday, uiLang, newest && parseDay(newest.date)),
    },
    prefs,
  );
  // Pictures are made distinct before the cut, so repeats take no cell. The title still counts
  // every badge, even those without a picture here.
  return (
    <BadgeHero
      {...badgeCardCopy(badges, prefs, uiLang)}
      arts={distinctBadges(badges)
        .slice(0, MOST_ON_CARD)
        .map(({ key, tier }) => artKey(key, tier))}
      tone={tone}
      who={who.text ? <ShareWho {...who} tone={whoToneOf(tone)} /> : null}
      width={width}
      uiLang={uiLang}
    />
  );
}

interface BadgeShareTogglesProps extends Omit<BadgeShareCardProps, 'width'> {
  toggle: TogglePref;
  style?: StyleProp<ViewStyle>;
}

export const BadgeShareToggles = ({ badges, child, uiLang, ...rest }: BadgeShareTogglesProps) => (
  <ShareToggles
    {...rest}
    uiLang={uiLang}
    hasChild={!!child}
    hasBirthday={!!child?.birthday}
    hasCovers={badgeCardShowsTitle(badges)}
    coversLabel={strings(uiLang).weekShare.showBookTitle}
    coversSub={null}
  />
);
