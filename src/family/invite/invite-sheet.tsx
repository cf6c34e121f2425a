/*
 * Shows a family's invitation in one of two views: the card with buttons to share or copy it, or a
 * large QR code to scan from this screen. Sharing turns the mounted card into an image and passes
 * it on with the message; if that isn't taken up, the message is copied instead. Both views build
 * their link from the same invite code and share one note of what was copied last.
 */
import { useRef, useState } from 'react';
import { Pressable, View } from 'react-native';

import { type FamilyRecord } from '@/api/wire/family';
import { isCN } from '@/constants/edition';
import { SITE_URL } from '@/constants/site';
import { useAction } from '@/lib/use-action';
import { useOnOpen } from '@/lib/use-on-open';
import { captureFile } from '@/platform/capture';
import { shareFile } from '@/platform/share';
import { BottomSheet } from '@/ui/bottom-sheet';
import { QrCode } from '@/ui/qr-code';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useToast } from '@/ui/toast';
import { useStrings } from '@/ui/use-strings';

import { LetterTile } from '../switch/letter-tile';
import { InviteCardImage } from './invite-card-image';
import { useCopied } from './use-copied';

/**
 * 'main' is the card with sharing and copying, 'qr' the large code for somebody standing next to
 * the user.
 */
export type InviteView = 'main' | 'qr';

interface InviteSheetProps {
  visible: boolean;
  onClose: () => void;
  /** Null hides the sheet, since there is no code to invite with. */
  family: FamilyRecord | null;
  inviterName: string;
  /**
   * Without a name, the card's title is built with an empty string.
   */
  kidName: string | null;
  /**
   * Read again at each opening, so the caller can open the same sheet in either view.
   */
  initialView?: InviteView;
}

/**
 * For the code 'ABCD2345' the link ends in '/?code=ABCD2345'. The code is inserted as it is,
 * without escaping.
 */
const inviteLink = (code: string) => `${SITE_URL}/?code=${code}`;

/** Brings somebody into the family: by an image, a message, or a code to scan. */
export function InviteSheet(props: InviteSheetProps) {
  const { visible, onClose, family, inviterName, kidName, initialView = 'main' } = props;
  const { familyPage: t, common } = useStrings();
  const s = useStyles();
  const toast = useToast();
  // Filled only in the main view, where the card is mounted. The share button exists only there,
  // too.
  const card = useRef<View>(null);
  const [view, setView] = useState<InviteView>(initialView);
  // True from the press on share until the image exists; meanwhile the card is drawn without its
  // copy label.
  const [capturing, setCapturing] = useState(false);
  const { copied, copy } = useCopied();
  // `useState` takes its initial value only once, so a sheet that stays mounted would otherwise
  // reopen in the view it had before.
  useOnOpen(visible, () => setView(initialView));

  // Computed before the check for a missing family, because the share action below is a hook and
  // has to be set up in every render. The empty message belongs to renders that show nothing.
  const message = family ? t.shareText(family.name, family.invite_code) : '';
  const copyMessage = () => copy('text', message);
  const share = useAction(async () => {
    setCapturing(true);
    try {
      // Gives the card time to be drawn once more, without its label for copying the code.
      await new Promise((resolve) => setTimeout(resolve, 60));
      const image = await captureFile(card);
      // Brings the copy label back as soon as the image is made, and not only when sharing has
      // ended.
      setCapturing(false);
      // Nobody can scan the code in a picture that is on their own screen, so the link goes along.
      if (await shareFile(image, 'image/png', { message })) return;
      // This notice looks like a button that copies the message. So the message is copied already.
      toast.show(t.copyText);
      copyMessage();
    } catch (error) {
      // The image could not be made or shared. The message can still be copied.
      console.warn('[invite]', error);
    } finally {
      // Needed if the capture itself fails, since the reset above is skipped then. After a
      // successful capture it changes nothing.
      setCapturing(false);
    }
  });

  // Has to stay below the hooks: React needs the same hooks in each render, whether there is a
  // family or not.
  if (!family) return null;
  const { name, invite_code: code } = family;
  const isQr = view === 'qr';
  const copyCode = () => copy('code', code);
  // The view is set only on opening, so the back button of the QR view closes the whole sheet
  // instead of leading to the card. The card's subtitle counts active members only: with three
  // active and one pending, it says three. Copying the code takes the "copied" note away from the
  // message button and the other way round, as both read the same value.
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      closeX={!isQr}
      scroll
      action={
        isQr
          ? { label: common.back, icon: 'back', onPress: onClose }
          : { label: t.shareBtn, icon: 'wechat', busy: share.busy, onPress: share.run }
      }
    >
      {isQr ? (
        <View style={s.centred}>
          <SheetTitle>{t.qrTitle}</SheetTitle>
          <Text style={[s.sub, s.centredText]}>{t.qrHint}</Text>
          <View style={s.qrCard}>
            <View style={s.qrFrame}>
              <QrCode text={inviteLink(code)} size={184} label={t.qrTitle} />
            </View>
            <View style={s.family}>
              <LetterTile name={name} size={24} lit />
              <Text numberOfLines={1} style={s.familyName}>
                {name}
              </Text>
            </View>
          </View>
          <Text style={s.foot}>{t.qrFallback}</Text>
          <Pressable accessibilityRole="button" accessibilityLabel={code} onPress={copyCode}>
            <Text style={s.code}>{copied === 'code' ? t.copied : code}</Text>
          </Pressable>
        </View>
      ) : (
        <>
          <SheetTitle>{t.inviteTitle(name)}</SheetTitle>
          <Text style={s.sub}>{t.inviteSub}</Text>
          <InviteCardImage
            ref={card}
            title={t.inviteCardTitle(kidName ?? '')}
            sub={t.inviteCardSub(
              inviterName,
              family.members.filter((one) => one.membership_status === 'active').length,
            )}
            code={code}
            link={inviteLink(code)}
            copyLabel={capturing ? null : copied === 'code' ? t.copied : t.copy}
            onCopy={copyCode}
          />
          <Pressable
            accessibilityRole="button"
            onPress={copyMessage}
            style={[s.copy, copied === 'text' && s.copied]}
          >
            <Text style={s.copyLabel}>{copied === 'text' ? t.copied : t.copyText}</Text>
          </Pressable>
          <Text style={s.foot}>
            {`${isCN ? t.inviteFootH5 : t.inviteFootEmail}\n${family.require_approval ? t.inviteFootApproval : t.inviteFootDirect}`}
          </Text>
        </>
      )}
    </BottomSheet>
  );
}

/**
 * The name row is at most 208 wide. The tile takes 24 and the gap 8, so a long name gets 176 and
 * is then cut to one line. The frame around the QR code stays white whatever the theme.
 */
const useStyles = themedStyles((c, shadows) => ({
  sub: {
    marginTop: 6,
    marginBottom: 16,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 21,
    color: c.ink2,
  },
  centred: { alignItems: 'center' },
  centredText: { textAlign: 'center' },
  qrCard: {
    alignItems: 'center',
    gap: 14,
    padding: 18,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  qrFrame: { padding: 26, borderRadius: 12, overflow: 'hidden', backgroundColor: '#fff' },
  family: { maxWidth: 208, flexDirection: 'row', alignItems: 'center', gap: 8 },
  familyName: {
    flexShrink: 1,
    fontFamily: Font.semibold,
    fontSize: 15,
    lineHeight: 21,
    color: c.ink,
  },
  code: {
    minHeight: 44,
    fontFamily: Font.bold,
    fontSize: 24,
    lineHeight: 40,
    letterSpacing: 4,
    color: c.ink,
  },
  copy: {
    minHeight: 46,
    alignItems: 'center',
    justifyContent: 'center',
    marginTop: 14,
    borderRadius: Radius.pill,
    backgroundColor: c.surface,
  },
  copied: { backgroundColor: c.tint },
  copyLabel: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.accentText },
  foot: {
    marginTop: 14,
    textAlign: 'center',
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 19,
    color: c.ink3,
  },
}));
