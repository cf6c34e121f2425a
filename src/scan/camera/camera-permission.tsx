/*
 * Says why there is no camera picture and offers the step that can help, if there is one. Text and
 * button both follow from the camera's state: 'askable' leads to the request for access, 'blocked'
 * to the settings. What the caller passes as children stands between that button and the way back,
 * which is there in every state.
 */
import { type ReactNode } from 'react';
import { Pressable, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { type CameraAsk } from '@/platform/camera-access';
import { cameraTrouble } from '@/ui/camera';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, WHITE, whiteA } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { pageInsets } from './sizes';

interface CameraPermissionProps {
  camera: CameraAsk;
  onBack: () => void;
  /** What the user can do without the camera. */
  children?: ReactNode;
}

/** Stands in place of the camera as long as the app may not use it. */
export function CameraPermission({ camera, onBack, children }: CameraPermissionProps) {
  const { scan: t } = useStrings();
  const s = useStyles();
  const insets = pageInsets(useSafeAreaInsets());
  const { access, ask, openSettings } = camera;
  // A text from `cameraTrouble` goes first; the two about permission are used only when it gives
  // none.
  const reason =
    cameraTrouble(camera, t) ?? (access === 'blocked' ? t.needCameraBlocked : t.needCamera);
  // Comes out falsy when there is nothing to press: in any state but these two, and when access is
  // blocked but `openSettings` is missing. The page then draws no button here.
  const button =
    access === 'blocked'
      ? openSettings && { label: t.openCameraSettings, onPress: openSettings }
      : access === 'askable' && { label: t.grantCamera, onPress: ask };
  return (
    <View style={[s.page, { paddingTop: insets.top, paddingBottom: insets.bottom }]}>
      <Text style={s.text}>{reason}</Text>
      {button && (
        <Pressable accessibilityRole="button" onPress={button.onPress} style={s.button}>
          <Text style={s.label}>{button.label}</Text>
        </Pressable>
      )}
      {children}
      <Pressable accessibilityRole="button" hitSlop={12} onPress={onBack}>
        <Text style={s.back}>{t.back}</Text>
      </Pressable>
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 20, paddingHorizontal: 36 },
  text: {
    fontFamily: Font.medium,
    fontSize: 16,
    lineHeight: 24,
    color: WHITE,
    textAlign: 'center',
  },
  button: {
    minHeight: 48,
    justifyContent: 'center',
    paddingHorizontal: 28,
    borderRadius: Radius.pill,
    backgroundColor: c.accent,
  },
  label: { fontFamily: Font.semibold, fontSize: 16, lineHeight: 22, color: c.onAccent },
  back: { fontFamily: Font.medium, fontSize: 15, lineHeight: 21, color: whiteA(0.75) },
}));
