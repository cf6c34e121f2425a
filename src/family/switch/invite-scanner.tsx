/*
 * Fills the window with the camera until a QR code with an invite code comes into view, and passes
 * that code on once. Closing is left to the caller, who sets visible to false.
 */
import { useRef } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated, { css } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { Camera } from '@/ui/camera';
import { IconClose } from '@/ui/icons';
import { useOverlayLock } from '@/ui/overlay';
import { Text } from '@/ui/text';
import { blackA, Font, PHOTO_BG, WHITE } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';
import { WindowLayer } from '@/ui/window-layer';

import { inviteCodeIn } from './invite-code';

const QR_CODES = { barcodeTypes: ['qr' as const] };

interface InviteScannerProps {
  visible: boolean;
  onClose: () => void;
  /** The camera can't be opened. */
  onFail: () => void;
  /** Called once. */
  onCode: (code: string) => void;
}

/** Looks for the QR code of an invitation. */
export const InviteScanner = ({ visible, ...ways }: InviteScannerProps) =>
  visible ? <OpenScanner {...ways} /> : null;

/**
 * A component of its own, mounted only while visible, so that each opening starts with taken at
 * false and the overlay lock is held only that long.
 */
function OpenScanner({ onClose, onFail, onCode }: Omit<InviteScannerProps, 'visible'>) {
  const { familyPage: t, common } = useStrings();
  const { top } = useSafeAreaInsets();
  // A ref changes at once. The camera can report the same QR code again before a render, which a
  // state would let through.
  const taken = useRef(false);
  useOverlayLock(true);
  const read = ({ data }: { data: string }) => {
    // A QR code without an invite code leaves taken as it is, so the search goes on.
    const code = taken.current ? null : inviteCodeIn(data);
    if (!code) return;
    taken.current = true;
    onCode(code);
  };
  // The bar comes after the camera, so it is drawn on top of it. An inset of 47 gives it 59 points
  // of padding above.
  return (
    <WindowLayer open onBack={onClose}>
      <Animated.View style={[StyleSheet.absoluteFill, s.page, rising]}>
        <Camera onFail={onFail} barcodeScannerSettings={QR_CODES} onBarcodeScanned={read} />
        <View style={[s.bar, { paddingTop: top + 12 }]}>
          <Text accessibilityRole="header" style={s.title}>
            {t.scanQrTitle}
          </Text>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={common.cancel}
            hitSlop={12}
            onPress={onClose}
          >
            <IconClose size={22} color={WHITE} />
          </Pressable>
        </View>
      </Animated.View>
    </WindowLayer>
  );
}

/**
 * Describes only the way in, from below the window up to its place.
 */
const rising = {
  animationName: css.keyframes({
    from: { transform: [{ translateY: '100%' }] },
    to: { transform: [{ translateY: 0 }] },
  }),
  animationDuration: 260,
  animationTimingFunction: 'ease-out',
} as const;

const s = StyleSheet.create({
  page: { backgroundColor: PHOTO_BG },
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 20,
    paddingBottom: 12,
    backgroundColor: blackA(0.36),
  },
  title: { flex: 1, fontFamily: Font.semibold, fontSize: 17, lineHeight: 24, color: WHITE },
});
