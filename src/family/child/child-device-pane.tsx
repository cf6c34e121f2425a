/*
 * Lets a parent pair a child's device by a code that runs out, see and revoke the paired devices,
 * and switch what the child may do on them. `usePairCode` supplies the code and its clock,
 * `useChildDevices` the list and the permissions. The two meet in the pane, which renews the code
 * when a new device appears, so the pairing has to be set up before the list. `CodeCard` and
 * `DeviceRow` draw what they are handed and pass presses back up.
 */
import { ActivityIndicator, Pressable, View } from 'react-native';

import { errorText } from '@/api/errors';
import { revokeChildDevice } from '@/api/family';
import { type ChildDeviceList, type ChildDevicePerm } from '@/api/wire/family';
import { diffDays, localDate } from '@/lib/day';
import { type UiStrings } from '@/strings';
import { RowGroup } from '@/ui/rows/group-card';
import { SettingRow } from '@/ui/rows/setting-row';
import { IconTablet } from '@/ui/icons';
import { isSure } from '@/ui/questions';
import { Switch } from '@/ui/switch';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors, wash } from '@/ui/theme';
import { useToast } from '@/ui/toast';
import { useStrings } from '@/ui/use-strings';

import { CountdownPie } from './countdown-pie';
import { secondsLeft, useChildDevices } from './use-child-devices';
import { type PairCodeState, usePairCode } from './use-pair-code';

/**
 * Sets which permissions get a switch, and in which order. Each one needs its texts in
 * `childPermRows`.
 */
const PERMS: ChildDevicePerm[] = ['inventory', 'plan', 'badges', 'manual_log'];

interface ChildDevicePaneProps {
  childId: string;
  childName: string;
  onDevicesChange?: (count: number) => void;
  /** Called when a guardian has yet to agree to the child's device. */
  onConsentRequired?: () => void;
}

/** Gives a child a device of its own, takes it away, and says what the child may do on it. */
export function ChildDevicePane(props: ChildDevicePaneProps) {
  const { childId, childName, onDevicesChange, onConsentRequired } = props;
  const { settingsPage: t } = useStrings();
  const s = useStyles();
  const toast = useToast();
  // The consent callback goes to this hook, since it is the request for a code that needs the
  // agreement.
  const pairing = usePairCode(childId, onConsentRequired);
  const { devices, perms, reload, togglePerm } = useChildDevices(childId, {
    onCount: onDevicesChange,
    // The new device has used up the code on the screen, so a fresh one takes its place.
    onNewDevice: pairing.renew,
  });

  const revoke = async (device: ChildDeviceList['devices'][number]) => {
    // The question names the device, else its platform, else the child. `||` also passes over
    // empty names.
    const sure = await isSure({
      title: t.childDevicesRevokeAsk(device.device || device.platform || childName),
      text: t.childDevicesRevokeBody,
      label: t.childDevicesRevoke,
      kind: 'destructive',
    });
    if (!sure) return;
    // The error is caught on the spot, so the list is loaded again after a failure too and shows
    // what the service holds now.
    await revokeChildDevice(childId, device.id).catch((error) =>
      toast.show(errorText(error), 'error'),
    );
    reload();
  };

  // A missing list is not the same as an empty one: until it has come, a blank line keeps the
  // place, and only an empty list is said to have no devices. The switches likewise wait for the
  // permissions, so that none shows a made-up state.
  return (
    <View>
      <SheetTitle style={s.title}>{t.childDevicesTitle(childName)}</SheetTitle>
      {t.childDevicesSteps.map((step, at) => (
        <View key={step} style={s.step}>
          <Text style={s.number}>{at + 1}</Text>
          <Text style={s.stepText}>{step}</Text>
        </View>
      ))}
      <CodeCard pairing={pairing} />
      <Text style={s.label}>{t.childDevicesList}</Text>
      {devices?.length === 0 && <Text style={s.none}>{t.childDevicesNone}</Text>}
      {!devices && <Text style={s.none}> </Text>}
      {!!devices?.length && (
        <RowGroup>
          {devices.map((device) => (
            <DeviceRow key={device.id} device={device} onRevoke={() => void revoke(device)} />
          ))}
        </RowGroup>
      )}
      {perms && (
        <>
          <Text style={s.label}>{t.childPermsLabel(childName)}</Text>
          <RowGroup>
            {PERMS.map((perm) => {
              // A permission that the service leaves out counts as off, in the text below the
              // title as well as in the switch.
              const { title, on, off } = t.childPermRows[perm];
              return (
                <SettingRow
                  key={perm}
                  title={title}
                  sub={perms[perm] ? on : off}
                  right={
                    <Switch
                      accessibilityLabel={title}
                      value={!!perms[perm]}
                      onValueChange={(allowed) => void togglePerm(perm, allowed)}
                    />
                  }
                />
              );
            })}
          </RowGroup>
        </>
      )}
    </View>
  );
}

/**
 * Shows the pairing code with its remaining time. An error appears only while there is no code; a
 * code that ran out stays, struck through, until it is renewed.
 */
function CodeCard({ pairing: { code, error, now, renew } }: { pairing: PairCodeState }) {
  const { settingsPage: t } = useStrings();
  const s = useStyles();
  const c = useColors();
  if (!code) {
    return (
      <View style={[s.card, s.waiting]}>
        {error ? <Text style={s.error}>{error}</Text> : <ActivityIndicator color={c.accent} />}
      </View>
    );
  }
  // Worked out anew from the hook's `now` at each drawing. The test for 0 below relies on
  // `secondsLeft` stopping there and not going negative.
  const left = secondsLeft(code.expiresAt, now);
  const gone = left === 0;
  // 125 seconds give 2 minutes and 5 seconds, shown as `2:05`; without the padding it would read
  // `2:5`.
  const time = `${Math.floor(left / 60)}:${String(left % 60).padStart(2, '0')}`;
  // Also the pie's fill once the code has run out, so that no slice stands out any more.
  const track = wash(c, 0.12);
  // The code is split after its third character for the eye alone: `482913` shows as 482 and 913,
  // while a screen reader gets the whole code as one label. The pie's fraction needs `lifetime` in
  // seconds, like `left`: 150 of 600 fills a quarter.
  return (
    <View style={s.card}>
      <View accessible accessibilityLabel={code.code} style={s.digits}>
        {[code.code.slice(0, 3), code.code.slice(3)].map((digits, at) => (
          <Text key={at} style={[s.digit, gone && s.gone]}>
            {digits}
          </Text>
        ))}
      </View>
      <View style={s.below}>
        <CountdownPie
          fraction={left / code.lifetime}
          size={20}
          track={track}
          fill={gone ? track : c.accent}
        />
        <Text style={s.expires}>{gone ? t.childDevicesExpired : t.childDevicesExpires(time)}</Text>
        <Pressable accessibilityRole="button" hitSlop={12} onPress={renew}>
          <Text style={s.link}>{t.childDevicesNewCode}</Text>
        </Pressable>
      </View>
    </View>
  );
}

interface DeviceRowProps {
  device: ChildDeviceList['devices'][number];
  /**
   * Already bound to this row's device by the pane, which asks for confirmation before it revokes.
   */
  onRevoke: () => void;
}

/**
 * Names the device in the same order as the question before revoking, but ends with a general
 * word, as the row doesn't know the child's name.
 */
function DeviceRow({ device, onRevoke }: DeviceRowProps) {
  const { settingsPage: t } = useStrings();
  const s = useStyles();
  const { ink3 } = useColors();
  return (
    <SettingRow
      left={<IconTablet size={20} color={ink3} />}
      title={device.device || device.platform || t.childDevicesUnknown}
      sub={t.childDevicesLastSeen(lastSeenDay(device.last_seen_at, t))}
      right={
        <Pressable accessibilityRole="button" hitSlop={12} onPress={onRevoke}>
          <Text style={[s.link, s.danger]}>{t.childDevicesRevoke}</Text>
        </Pressable>
      }
    />
  );
}

/** The day on which a device was last used, as a parent says it. */
function lastSeenDay(lastSeenAt: string, t: UiStrings['settingsPage']): string {
  // Counts from the last use up to today, so past days are positive: 1 is yesterday, and 3 is told
  // as three days ago.
  const days = diffDays(lastSeenAt, localDate());
  // For a time that can't be read as a date, the first ten characters are shown as they are; in an
  // ISO timestamp they are the date.
  if (Number.isNaN(days)) return lastSeenAt.slice(0, 10);
  // Below zero when the last use lies ahead of this phone's date, which is told as today, too.
  if (days <= 0) return t.childDevicesToday;
  return days === 1 ? t.childDevicesYesterday : t.childDevicesDaysAgo(days);
}

/**
 * The waiting card's 122 is the height of the filled one: 36 of padding, 52 for the digits, a gap
 * of 14 and 20 for the pie's row. A change to one of these has to be carried over, or the card
 * jumps when the code arrives. The tabular figures keep the digits equally wide from code to code.
 */
const useStyles = themedStyles((c) => ({
  title: { marginBottom: 14 },
  step: { flexDirection: 'row', gap: 10, marginBottom: 8 },
  number: {
    width: 20,
    fontFamily: Font.semibold,
    fontSize: 14,
    lineHeight: 21,
    textAlign: 'center',
    color: c.accentText,
  },
  stepText: { flex: 1, fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink2 },
  card: {
    marginTop: 10,
    padding: 18,
    gap: 14,
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
  },
  waiting: { minHeight: 122, alignItems: 'center', justifyContent: 'center' },
  digits: { flexDirection: 'row', justifyContent: 'center', gap: 20 },
  digit: {
    fontFamily: Font.bold,
    fontSize: 40,
    lineHeight: 52,
    letterSpacing: 4,
    fontVariant: ['tabular-nums'],
    color: c.ink,
  },
  gone: { color: c.ink4, textDecorationLine: 'line-through' },
  below: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  expires: { flex: 1, fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink3 },
  link: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.accentText },
  danger: { color: c.danger },
  label: {
    marginTop: 22,
    marginBottom: 8,
    fontFamily: Font.semibold,
    fontSize: 13,
    lineHeight: 18,
    color: c.inkMid,
  },
  none: { fontFamily: Font.regular, fontSize: 14, lineHeight: 20, color: c.ink3 },
  error: {
    fontFamily: Font.medium,
    fontSize: 14,
    lineHeight: 20,
    textAlign: 'center',
    color: c.danger,
  },
}));
