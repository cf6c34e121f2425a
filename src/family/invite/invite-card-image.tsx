/*
 * Draws the invitation card: a title, the code in a box that copies it when pressed, and the link
 * as a QR code beside it. The same view serves as a live control in the invite sheet and as the
 * source of the shared picture, so it holds no state of its own. Texts, code and the copy label
 * come from the caller, and a press is handed back to it.
 */
import { type Ref } from 'react';
import { Pressable, View } from 'react-native';

import { CardText } from '@/ui/share/card-text';
import { IconBookOpen } from '@/ui/icons';
import { QrCode } from '@/ui/qr-code';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

interface InviteCardImageProps {
  /**
   * Goes to the outermost view, which the caller captures. That view is marked as not collapsable,
   * since Android may otherwise flatten it away and leave nothing to capture.
   */
  ref: Ref<View>;
  title: string;
  sub: string;
  /**
   * Drawn with a zero-width space after the fourth character, so an eight-character code may wrap
   * as 4 + 4. The accessibility label gets the code without it.
   */
  code: string;
  /**
   * Appears only as the QR code; the card doesn't print it as text.
   */
  link: string;
  /** Null while the card is turned into an image. */
  copyLabel: string | null;
  /**
   * Gets no argument, so the caller copies its own code and not the drawn one with the invisible
   * space.
   */
  onCopy: () => void;
}

/**
 * Lets the code break in the middle, since wide letters may not fit into one line on a narrow
 * phone.
 */
const inHalves = (code: string) => `${code.slice(0, 4)}\u200b${code.slice(4)}`;

/** What the invited person gets to see. */
export function InviteCardImage(props: InviteCardImageProps) {
  const { ref, title, sub, code, link, copyLabel, onCopy } = props;
  const { familyPage: t } = useStrings();
  const s = useStyles();
  const { onAccent } = useColors();
  return (
    <View ref={ref} collapsable={false} style={s.card}>
      <View style={s.head}>
        <View style={s.mark}>
          <IconBookOpen size={24} color={onAccent} />
        </View>
        <View style={s.texts}>
          <CardText style={s.title}>{title}</CardText>
          <CardText style={s.sub}>{sub}</CardText>
        </View>
      </View>
      <View style={s.row}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${t.inviteCodeLabel} ${code}`}
          accessibilityHint={t.copy}
          onPress={onCopy}
          style={s.codeBox}
        >
          <CardText style={s.label}>{t.inviteCodeLabel}</CardText>
          <CardText style={s.code}>{inHalves(code)}</CardText>
          {!!copyLabel && <CardText style={s.copy}>{copyLabel}</CardText>}
        </Pressable>
        <View style={s.qr}>
          <QrCode text={link} size={92} />
        </View>
      </View>
      <CardText style={s.foot}>{t.imageFoot}</CardText>
    </View>
  );
}

/**
 * The QR box stays white in every theme, so the code keeps a light margin for scanners. The code
 * box takes the width that the QR box leaves over.
 */
const useStyles = themedStyles((c) => ({
  card: { gap: 16, padding: 18, borderRadius: Radius.card, backgroundColor: c.surface },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  mark: {
    width: 46,
    height: 46,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 13,
    backgroundColor: c.accent,
  },
  texts: { flex: 1, gap: 3 },
  title: { fontFamily: Font.bold, fontSize: 17, lineHeight: 24, color: c.ink },
  sub: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  row: { flexDirection: 'row', alignItems: 'stretch', gap: 10 },
  codeBox: {
    flex: 1,
    justifyContent: 'center',
    gap: 4,
    paddingVertical: 8,
    paddingHorizontal: 10,
    borderRadius: Radius.inner,
    backgroundColor: c.tint,
  },
  label: { fontFamily: Font.semibold, fontSize: 10, lineHeight: 14, color: c.ink3 },
  code: {
    fontFamily: Font.bold,
    fontSize: 20,
    lineHeight: 30,
    letterSpacing: 1.5,
    color: c.tintInk,
  },
  copy: { fontFamily: Font.medium, fontSize: 12, lineHeight: 17, color: c.accentText },
  qr: {
    justifyContent: 'center',
    padding: 13,
    borderRadius: 12,
    overflow: 'hidden',
    backgroundColor: '#fff',
  },
  foot: { fontFamily: Font.regular, fontSize: 11, lineHeight: 16, color: c.ink3 },
}));
