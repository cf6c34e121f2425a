/*
 * Shows the setup link as a QR code and passes the same link, behind a short message, to the share
 * function. Scanning and sending therefore lead to the same place.
 */
import { View } from 'react-native';

import { childSetupUrl } from '@/lib/share-links';
import { shareText } from '@/platform/share-text';
import { BottomSheet } from '@/ui/bottom-sheet';
import { QrCode } from '@/ui/qr-code';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, WHITE } from '@/ui/theme';
import { useToast } from '@/ui/toast';
import { useStrings } from '@/ui/use-strings';

/** Sends a grown-up the link that leads them to the child's devices, or shows it as a QR code. */
export function SendSheet({ visible, onClose }: { visible: boolean; onClose: () => void }) {
  const { kidEntry: t, familyPage } = useStrings();
  const s = useStyles();
  const toast = useToast();
  const link = childSetupUrl();
  const send = async () => {
    // A failure is treated like a finished share, so no message claims that the text was copied.
    // Only a result of false brings up that toast.
    const shared = await shareText(`${t.sendMessage} ${link}`).catch(() => true);
    if (!shared) toast.show(familyPage.copied, 'success');
  };
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      closeX
      scroll
      action={{ label: t.sendLink, icon: 'share', onPress: () => void send() }}
    >
      <Text accessibilityRole="header" style={s.title}>
        {t.sendTitle}
      </Text>
      <Text style={s.body}>{t.sendBody}</Text>
      <View style={s.code}>
        <QrCode text={link} size={176} label={t.sendTitle} />
      </View>
    </BottomSheet>
  );
}

/**
 * The code stands on white in every theme, because scanners need the contrast and an empty margin
 * around it. With 25 on each side, a code of 176 takes up 226.
 */
const useStyles = themedStyles((c) => ({
  title: { marginBottom: 8, fontFamily: Font.bold, fontSize: 20, lineHeight: 28, color: c.ink },
  body: { fontFamily: Font.regular, fontSize: 15, lineHeight: 23, color: c.ink2 },
  code: {
    alignSelf: 'center',
    marginTop: 20,
    padding: 25,
    borderRadius: Radius.inner,
    overflow: 'hidden',
    backgroundColor: WHITE,
  },
}));
