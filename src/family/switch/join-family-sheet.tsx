/*
 * Lets the user type an invite code into a field or read it from a QR code, and hands the result
 * to `onSubmit`. Both ways share the `code` state: typing goes through `typedInvite` into it,
 * while a scanned code fills the field and is submitted at once. The scanner needs two things
 * together, the wish to scan and granted camera access. Camera trouble is told as an alert under
 * the field, so typing stays possible. Closing the sheet and showing progress are up to the
 * parent, through `onClose`, `visible` and `busy`.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { useCameraAccess } from '@/platform/camera-access';
import { BottomSheet } from '@/ui/bottom-sheet';
import { cameraTrouble } from '@/ui/camera';
import { IconQrFrame } from '@/ui/icons';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { plainInvite, typedInvite } from './invite-code';
import { InviteScanner } from './invite-scanner';

interface JoinFamilySheetProps {
  visible: boolean;
  busy: boolean;
  /** The code that stands in the field at first. */
  invite?: string;
  onClose: () => void;
  onSubmit: (code: string) => void;
}

/** Takes another family's invite code, typed or from its QR code. */
export function JoinFamilySheet(props: JoinFamilySheetProps) {
  const { visible, busy, invite = '', onClose, onSubmit } = props;
  const { familyPage: t, scan: scanTexts } = useStrings();
  const s = useStyles();
  const { ink } = useColors();
  // `invite` counts at the first render alone. If the prop changes while the sheet stays mounted,
  // the field keeps what it has.
  const [code, setCode] = useState(invite);
  const [scanning, setScanning] = useState(false);
  const [failed, setFailed] = useState(false);
  const camera = useCameraAccess();
  const { access, ask } = camera;
  // The form that is submitted, worked out anew on each render. When nothing is left of the input,
  // this is empty and the submit button is disabled.
  const typed = plainInvite(code).toUpperCase();
  const scan = () => {
    // Each press judges the camera afresh, so an earlier failure vanishes here unless there is no
    // camera to use.
    setFailed(access === 'none');
    if (access === 'askable') ask();
    // With 'askable' this is set before the user has answered. The scanner stays hidden until
    // `access` becomes 'granted', and then opens without a second press.
    setScanning(access !== 'blocked');
  };
  return (
    <>
      <BottomSheet
        visible={visible}
        onClose={onClose}
        closeX
        scroll
        avoidKeyboard
        action={{
          label: t.joinSubmit,
          icon: 'check',
          busy,
          disabled: !typed || busy,
          onPress: () => onSubmit(typed),
        }}
      >
        <SheetTitle>{t.joinSheetTitle}</SheetTitle>
        <Text style={s.sub}>{t.joinSheetSub}</Text>
        <View style={s.row}>
          <TextField
            label={t.joinCodePh}
            placeholder={t.joinCodePh}
            autoCapitalize="characters"
            autoCorrect={false}
            value={code}
            onChangeText={(text) => setCode(typedInvite(text))}
            style={s.field}
          />
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t.scanQrTitle}
            onPress={scan}
            style={s.scan}
          >
            <IconQrFrame size={22} color={ink} />
          </Pressable>
        </View>
        {(access === 'blocked' || failed) && (
          <Text accessibilityRole="alert" style={s.blocked}>
            {cameraTrouble(camera, scanTexts) ?? (failed ? scanTexts.cameraFailed : t.cameraNeed)}
          </Text>
        )}
      </BottomSheet>
      <InviteScanner
        visible={scanning && access === 'granted'}
        onClose={() => setScanning(false)}
        onFail={() => {
          setScanning(false);
          // Brings up the alert below the field, which is visible again once the scanner has
          // closed.
          setFailed(true);
        }}
        onCode={(found) => {
          setScanning(false);
          setCode(found);
          // Passes `found` itself, because `code` and `typed` still hold the values of the earlier
          // render at this point.
          onSubmit(found);
        }}
      />
    </>
  );
}

const useStyles = themedStyles((c) => ({
  sub: { marginTop: 6, fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink2 },
  row: { flexDirection: 'row', gap: 10, marginTop: 16 },
  field: { flex: 1, letterSpacing: 1 },
  scan: {
    width: 52,
    height: 52,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: Radius.inner,
    backgroundColor: c.tint,
  },
  blocked: {
    marginTop: 10,
    fontFamily: Font.medium,
    fontSize: 13,
    lineHeight: 19,
    color: c.danger,
  },
}));
