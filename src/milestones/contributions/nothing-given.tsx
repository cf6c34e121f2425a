/*
 * Shown in place of the hero and the list while a family has no contributions. It draws a large
 * zero and then up to three suggestions, leaving out those that depend on something the service
 * doesn't offer.
 */
import { View } from 'react-native';

import { useServiceOffers } from '@/sync/service-offers';
import { type GlyphName, MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/**
 * Matched by position with leads and with the start texts of the strings. Whoever adds or moves a
 * suggestion has to change all three alike, in every language.
 */
const GLYPHS: GlyphName[] = ['barcode', 'image', 'autoStories'];

/** For a family that has given nothing yet: small things to begin with. */
export function NothingGiven() {
  const s = useStyles();
  const { accentText } = useColors();
  const { contrib: t } = useStrings();
  const { evaluates, readsPhotos } = useServiceOffers();
  // The second suggestion needs nothing from the service and is there in any case. If the service
  // reads photos but doesn't evaluate, this is false, true, true, and the last two cards appear. A
  // text beyond the third has no entry here and isn't drawn.
  const leads = [evaluates, true, readsPhotos];
  // The cards use their title as key, so no two suggestions may share one.
  return (
    <View style={s.page}>
      <View style={s.figure}>
        <Text style={s.zero}>0</Text>
        <Text style={s.unit}>{t.heroUnit}</Text>
      </View>
      <Text style={s.sub}>{t.emptySub}</Text>
      <Text accessibilityRole="header" style={s.heading}>
        {t.startTitle}
      </Text>
      {t.start.map(
        ({ title, sub }, at) =>
          leads[at] && (
            <View key={title} style={s.card}>
              <View style={s.icon}>
                <MIcon name={GLYPHS[at]} size={22} color={accentText} />
              </View>
              <View style={s.texts}>
                <Text style={s.title}>{title}</Text>
                <Text style={s.cardSub}>{sub}</Text>
              </View>
            </View>
          ),
      )}
    </View>
  );
}

/**
 * The icon's radius of 21 is half its side of 42, which makes it a circle; change them together.
 */
const useStyles = themedStyles((c, shadows) => ({
  page: { gap: 12, paddingTop: 12 },
  figure: { flexDirection: 'row', alignItems: 'baseline', gap: 8 },
  unit: { fontFamily: Font.semibold, fontSize: 16, lineHeight: 22, color: c.ink2 },
  zero: { fontFamily: Font.bold, fontSize: 52, lineHeight: 62, color: c.hairline },
  sub: { fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink2 },
  heading: { marginTop: 14, fontFamily: Font.bold, fontSize: 16, lineHeight: 22, color: c.ink },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 13,
    padding: 15,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  icon: {
    width: 42,
    height: 42,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 21,
    backgroundColor: c.tint,
  },
  texts: { flex: 1, gap: 2 },
  title: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.ink },
  cardSub: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
}));
