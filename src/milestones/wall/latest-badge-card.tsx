/*
 * Draws one pressable card from its props alone and keeps no state: the badge's picture on the
 * left, the texts beside it, and a background picture behind both. The background comes first in
 * the tree, so the badge and the texts are painted over it.
 */
import { Pressable, View } from 'react-native';

import { Image } from '@/ui/image';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';

import { HERO_BG } from '../art';
import { BadgeImage } from '../badge-image';

interface LatestBadgeCardProps {
  art: string;
  kicker: string;
  title: string;
  /**
   * May be empty. The text is then not drawn at all, so no gap is left under the title.
   */
  line: string;
  onPress: () => void;
}

/** The newest badge, at the head of a wall. */
export function LatestBadgeCard({ art, kicker, title, line, onPress }: LatestBadgeCardProps) {
  const s = useStyles();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={[title, kicker, line].join(', ')}
      onPress={onPress}
      style={({ pressed }) => [s.card, pressed && s.pressed]}
    >
      <View style={s.ground}>
        <Image source={HERO_BG} contentFit="cover" contentPosition="right" style={s.picture} />
      </View>
      <BadgeImage art={art} size={70} />
      <View style={s.texts}>
        <Text style={s.kicker}>{kicker}</Text>
        <Text numberOfLines={2} style={s.title}>
          {title}
        </Text>
        {!!line && (
          <Text numberOfLines={2} style={s.line}>
            {line}
          </Text>
        )}
      </View>
    </Pressable>
  );
}

/**
 * The card itself doesn't clip, so `ground` repeats its radius and cuts the picture to the rounded
 * corners. On a card 300 wide the picture takes 186, pushed to the right by `alignItems:
 * 'flex-end'`. It is faded to 0.35 in the dark scheme.
 */
const useStyles = themedStyles((c, shadows, scheme) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    padding: 18,
    borderRadius: Radius.cardLg,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  pressed: { opacity: 0.75 },
  ground: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    left: 0,
    alignItems: 'flex-end',
    borderRadius: Radius.cardLg,
    overflow: 'hidden',
    pointerEvents: 'none',
  },
  picture: { width: '62%', height: '100%', opacity: scheme === 'dark' ? 0.35 : 1 },
  texts: { flex: 1, gap: 3 },
  kicker: { fontFamily: Font.semibold, fontSize: 12, lineHeight: 17, color: c.accentText },
  title: { fontFamily: Font.bold, fontSize: 19, lineHeight: 26, color: c.ink },
  line: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink2 },
}));
