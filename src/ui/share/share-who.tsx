import { View } from 'react-native';

import { avatarSource } from '@/api/images';
import { SHARE_BRAND, type ShareTone } from '@/constants/share-colors';
import { usePhoto } from '@/platform/photo-source';
import { strings } from '@/strings';
import { Image } from '../image';
import { useShareImageReady } from '../share-ready';
import { fixedLightStyles, Font, LIGHT } from '../theme';

import { CardText } from './card-text';

type WhoTone = Pick<ShareTone, 'ink' | 'inkSoft' | 'accent' | 'onAccent'>;

const ON_LIGHT: WhoTone = {
  ink: SHARE_BRAND.creamInk,
  inkSoft: SHARE_BRAND.creamInkSoft,
  accent: LIGHT.accent,
  onAccent: LIGHT.ink,
};

/** The colours of the child's row on a card that has the tone's dark `ink` as its background. */
export const whoToneOf = ({ bg, accent, onAccent }: ShareTone): WhoTone => ({
  ink: bg,
  inkSoft: bg,
  accent,
  onAccent,
});

/** Says who has read. A hidden name or age is null; if both are, the text is empty. */
export function shareWhoText(uiLang: string, name: string | null, age: string | null): string {
  if (name) return age ? `${name} · ${age}` : name;
  return age ? strings(uiLang).planPage.posterAnonWho(age) : '';
}

/** What a card tells of the child, as far as its switches allow. */
export function shownWho(
  uiLang: string,
  child: { name: string | null; avatar: string | null; age: string | null },
  prefs: { name: boolean; age: boolean },
): Pick<ShareWhoProps, 'initial' | 'photo'> & { text: string } {
  const name = (prefs.name && child.name) || null;
  return {
    initial: name && [...name][0].toUpperCase(),
    photo: name && child.avatar,
    text: shareWhoText(uiLang, name, prefs.age ? child.age : null),
  };
}

interface ShareWhoProps {
  /** Null: no circle is drawn, not even for a photo. */
  initial: string | null;
  photo: string | null;
  text: string | null;
  after?: string | null;
  tone?: WhoTone | null;
  size?: number;
}

/** The child's photo or initial, its name and age, and perhaps something more about it. */
export function ShareWho({ initial, photo, text, after, tone, size = 28 }: ShareWhoProps) {
  const { ink, inkSoft, accent, onAccent } = tone ?? ON_LIGHT;
  return (
    <View style={styles.row}>
      {!!initial && (
        <View
          style={[
            styles.circle,
            { width: size, height: size, borderRadius: size / 2, backgroundColor: accent },
          ]}
        >
          {avatarSource(photo) ? (
            <WhoPhoto key={photo} photo={photo} size={size} />
          ) : (
            <CardText style={[styles.initial, { color: onAccent }]}>{initial}</CardText>
          )}
        </View>
      )}
      {!!text && <CardText style={[styles.text, { color: ink }]}>{text}</CardText>}
      {!!text && !!after && <CardText style={[styles.after, { color: inkSoft }]}>·</CardText>}
      {!!after && <CardText style={[styles.after, { color: inkSoft }]}>{after}</CardText>}
    </View>
  );
}

function WhoPhoto({ photo, size }: { photo: string | null; size: number }) {
  const source = usePhoto(avatarSource(photo));
  const ready = useShareImageReady(source === null ? null : photo);
  if (!source) return null;
  return (
    <Image
      source={source}
      contentFit="cover"
      cachePolicy="memory-disk"
      onLoad={ready}
      onError={ready}
      style={{ width: size, height: size }}
    />
  );
}

const styles = fixedLightStyles(() => ({
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: 8,
    rowGap: 4,
  },
  circle: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  initial: { fontFamily: Font.bold, fontSize: 12, lineHeight: 16 },
  text: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18 },
  after: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18 },
}));
