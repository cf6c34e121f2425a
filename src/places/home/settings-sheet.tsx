/*
 * Shows a single switch in a sheet and keeps it in step with a setting stored on the device. The
 * setting is read when visible changes and written as soon as the switch is moved, so there is no
 * separate step for saving.
 */
import { useEffect, useState } from 'react';
import { View } from 'react-native';

import { BottomSheet } from '@/ui/bottom-sheet';
import { Switch } from '@/ui/switch';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { getAskLocation, setAskLocation } from '../ask-location';

interface SettingsSheetProps {
  /**
   * Also triggers the reading of the setting, since the parent keeps this component mounted while
   * it is hidden.
   */
  visible: boolean;
  onClose: () => void;
}

/** Lets the user choose whether cataloguing begins with the question where the books go. */
export function SettingsSheet({ visible, onClose }: SettingsSheetProps) {
  const s = useStyles();
  const { locationsPage: t, common } = useStrings();
  // Starts as true, so the switch shows on until the first read has finished.
  const [asks, setAsks] = useState(true);
  // Runs on mounting and whenever the sheet opens or closes, so a value that wasn't stored is
  // replaced by the stored one. The void matters: an effect may return nothing but a cleanup
  // function, and the arrow would otherwise return a promise.
  useEffect(() => void getAskLocation().then(setAsks), [visible]);
  return (
    <BottomSheet
      inline
      overlayLock
      visible={visible}
      onClose={onClose}
      action={{ label: common.back, icon: 'back', onPress: onClose }}
    >
      <SheetTitle style={s.title}>{t.settings}</SheetTitle>
      <View style={s.card}>
        <View style={s.texts}>
          <Text style={s.label}>{t.askLabel}</Text>
          <Text style={s.sub}>{asks ? t.askOnSub : t.askOffSub}</Text>
        </View>
        <Switch
          accessibilityLabel={t.askLabel}
          value={asks}
          onValueChange={(on) => {
            // The state changes first, so the switch and the line below its label respond at once
            // without waiting for the write.
            setAsks(on);
            // A failure needs no notice: the old setting stays, and the user can change it again.
            setAskLocation(on).catch(() => undefined);
          }}
        />
      </View>
      <Text style={s.note}>{t.deviceOnly}</Text>
    </BottomSheet>
  );
}

/**
 * The texts take all the width that the switch leaves, so a long explanation wraps instead of
 * pushing the switch out of the card.
 */
const useStyles = themedStyles((c) => ({
  title: { marginBottom: 16 },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    padding: 16,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
  },
  texts: { flex: 1, gap: 4 },
  label: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  sub: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  note: {
    marginTop: 10,
    paddingHorizontal: 16,
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 17,
    color: c.ink3,
  },
}));
