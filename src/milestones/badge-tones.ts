import { LIGHT } from '@/constants/palette';
import { SHARE_BRAND, SHARE_TONE, type ShareTone } from '@/constants/share-colors';

import { BADGE_ART } from './badge-art';

/** The colours of a badge's card. */
export type CardTone = ShareTone;

const RED: CardTone = {
  bg: '#F5DFDB',
  ink: '#51271F',
  inkSoft: '#7C463C',
  accent: '#BC4832',
  onAccent: '#FFFFFF',
};

/** For a badge that this version has no picture of. */
const FALLBACK_TONE: CardTone = {
  bg: SHARE_BRAND.cream,
  ink: LIGHT.ink,
  inkSoft: SHARE_BRAND.creamInkSoft,
  accent: LIGHT.accent,
  onAccent: LIGHT.onAccent,
};

const FAMILIES: [CardTone, string][] = [
  [SHARE_TONE.brown, 'count reread c_pages first birthday c_founder c_idea c_title_pages'],
  [
    SHARE_TONE.blue,
    'books c_first c_named english genres solo c_guide c_title_first c_title_named',
  ],
  [
    SHARE_TONE.green,
    'plan c_fixes c_reach c_volumes family list relay set six c_allround c_title_fixes c_title_volumes',
  ],
  [RED, 'streak months c_covers c_notes c_safety c_title_covers'],
];

const toneOfKey = new Map(
  FAMILIES.flatMap(([tone, keys]) => keys.split(' ').map((key) => [key, tone] as const)),
);

/** The colours for a badge's card. `art` is the name of the badge's picture. */
export const badgeTone = (art: string): CardTone =>
  (BADGE_ART[art] && toneOfKey.get(art.replace(/-\d+$/, ''))) || FALLBACK_TONE;
