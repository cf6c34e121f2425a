import { type ReactNode } from 'react';
import { View } from 'react-native';

import { SHARE_TONE } from '@/constants/share-colors';
import { ShareHexBackdrop } from '@/ui/share/hex-backdrop';
import { CARD_DESIGN_WIDTH, POSTER_WIDTH } from '@/ui/share/share-card';
import { type SharePrefs, type TogglePref } from '@/ui/share/share-prefs';
import { ShareToggles } from '@/ui/share/share-toggles';
import { ShareWho, shownWho, whoToneOf } from '@/ui/share/share-who';
import { fixedLightStyles, Font } from '@/ui/theme';

import { type Celebration } from '../celebration';

const TONE = SHARE_TONE.brown;
const WHO_SIZE = 32;
const TOP = 24;

interface PosterBodyProps {
  payload: Celebration;
  childAge: string | null;
  prefs: SharePrefs;
  uiLang: string;
  /** The distance from the row that names the child down to the middle of the picture. */
  middle: number;
  children: ReactNode;
}

/** The brown ground of a poster: who has read, and the picture's backdrop. */
export function PosterBody({
  payload: { childName, childAvatar },
  childAge,
  prefs,
  uiLang,
  middle,
  children,
}: PosterBodyProps) {
  const child = { name: childName, avatar: childAvatar, age: childAge };
  const who = shownWho(uiLang, child, prefs);
  return (
    <View style={styles.body}>
      <ShareHexBackdrop
        color={TONE.bg}
        k={POSTER_WIDTH / CARD_DESIGN_WIDTH}
        cx={POSTER_WIDTH / 2}
        cy={TOP + (who.text ? WHO_SIZE : 0) + middle}
      />
      {!!who.text && (
        <View style={styles.who}>
          <ShareWho {...who} tone={whoToneOf(TONE)} size={WHO_SIZE} />
        </View>
      )}
      {children}
    </View>
  );
}

/** The switches are as wide as the poster. Beside it, in a low window, there may be less room. */
export const POSTER_SWITCHES = { width: POSTER_WIDTH, maxWidth: '100%' } as const;

interface PosterTogglesProps {
  payload: Celebration;
  childAge: string | null;
  prefs: SharePrefs;
  toggle: TogglePref;
  uiLang: string;
  coversSub?: null;
}

export const PosterToggles = ({ payload, childAge, ...rest }: PosterTogglesProps) => (
  <ShareToggles
    {...rest}
    hasChild={!!payload.childName}
    hasBirthday={!!childAge}
    style={POSTER_SWITCHES}
  />
);

/** Text styles that `BookPoster` and `SharePoster` share. */
export const posterText = {
  soft: { color: TONE.bg, opacity: 0.74, textAlign: 'center', fontFamily: Font.medium },
  title: { color: TONE.bg, textAlign: 'center', fontFamily: Font.bold },
} as const;

const styles = fixedLightStyles(() => ({
  body: {
    alignItems: 'center',
    paddingTop: TOP,
    paddingBottom: 20,
    paddingHorizontal: 22,
    overflow: 'hidden',
    backgroundColor: TONE.ink,
  },
  who: { minHeight: WHO_SIZE, alignItems: 'center', justifyContent: 'center' },
}));
