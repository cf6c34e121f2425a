/*
 * Draws the strip at the foot of a card: tile, brand, slogan, one line about the link, and a QR
 * code. The code holds the whole link, while the line shows only its host or the label given in
 * its place.
 */
import { View } from 'react-native';

import { type ShareTone } from '@/constants/share-colors';
import { strings } from '@/strings';
import { ShareTile } from '../brand';
import { FitText } from '../fit-text';
import { QrCode } from '../qr-code';
import { fixedLightStyles, Font, LIGHT, WHITE } from '../theme';

import { CardText } from './card-text';

/**
 * Drops the scheme and cuts at the first slash, question mark or hash. A port would stay.
 */
const hostOf = (url: string) => url.replace(/^https?:\/\//, '').split(/[/?#]/)[0];

interface ShareFooterProps {
  uiLang: string;
  url: string;
  /**
   * Without a tone the strip is dark with white text and has no line along its top.
   */
  tone?: ShareTone | null;
  /** In place of the address, for a link that leads to a book. */
  scanLabel?: string | null;
}

/** The foot of every card: the app's name, and a code with the link. */
export function ShareFooter({ uiLang, url, tone, scanLabel }: ShareFooterProps) {
  const t = strings(uiLang);
  // The tone is used the other way round here: its `bg` colours the text, and its `ink` fills the
  // strip.
  const color = tone?.bg ?? WHITE;
  return (
    <View style={[styles.footer, { backgroundColor: tone?.ink ?? LIGHT.ink }]}>
      {tone && <View style={[styles.line, { backgroundColor: tone.bg }]} />}
      <ShareTile style={styles.tile} />
      <View style={styles.texts}>
        <CardText style={[styles.brand, { color }]}>{t.planPage.posterBrand}</CardText>
        <FitText size={12} least={0.75} style={[styles.text, styles.slogan, { color }]}>
          {t.brand.slogan}
        </FitText>
        <CardText numberOfLines={1} style={[styles.text, { color, opacity: tone ? 0.66 : 0.62 }]}>
          {scanLabel ?? hostOf(url)}
        </CardText>
      </View>
      <View style={styles.code}>
        <QrCode text={url} size={52} color={LIGHT.ink} background={WHITE} />
      </View>
    </View>
  );
}

/**
 * The code's box is 62 wide with a padding of 5, which leaves exactly the 52 of the QR code. On a
 * poster 340 wide the texts get 340 − 42 − 52 − 23 − 62 = 161.
 */
const styles = fixedLightStyles(() => ({
  footer: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingVertical: 16,
    paddingLeft: 20,
    paddingRight: 22,
  },
  line: { position: 'absolute', top: 0, left: 0, right: 0, height: 1, opacity: 0.16 },
  tile: { width: 52, height: 52, borderRadius: 14 },
  texts: { flex: 1, marginLeft: 11, marginRight: 12 },
  brand: { fontFamily: Font.bold, fontSize: 16, lineHeight: 21 },
  text: { fontFamily: Font.medium, fontSize: 12, lineHeight: 16 },
  slogan: { opacity: 0.86 },
  code: {
    width: 62,
    height: 62,
    padding: 5,
    borderRadius: 10,
    overflow: 'hidden',
    backgroundColor: WHITE,
  },
}));
