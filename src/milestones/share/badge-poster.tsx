/*
 * Shows freshly earned badges in a poster frame, with the share card inside and its switches
 * below. The frame's props pass through to the shell, and the celebration supplies badges and
 * child.
 */
import { type PosterFrame, PosterShell } from '@/ui/share/poster-shell';
import { POSTER_WIDTH } from '@/ui/share/share-card';
import { useSharePrefs } from '@/ui/share/share-prefs';

import { POSTER_SWITCHES } from '../posters/poster-body';
import { type BadgeCelebration } from '../settling';
import { BadgeShareCard, BadgeShareToggles } from './badge-share-card';
import { badgeCardTone } from './card-copy';

interface BadgePosterProps extends PosterFrame {
  celebration: BadgeCelebration;
}

/** The badges that a reading has just earned. */
export function BadgePoster({ celebration: { badges, child }, ...frame }: BadgePosterProps) {
  const { visible, uiLang } = frame;
  const { prefs, toggle } = useSharePrefs(visible);
  // Card and switches get the same `prefs`, so a flipped switch shows on the card at once.
  const card = { badges, child, prefs, uiLang };
  return (
    <PosterShell
      {...frame}
      footerTone={badgeCardTone(badges)}
      below={<BadgeShareToggles {...card} toggle={toggle} style={POSTER_SWITCHES} />}
    >
      <BadgeShareCard {...card} width={POSTER_WIDTH} />
    </PosterShell>
  );
}
