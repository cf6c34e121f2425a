import { useState } from 'react';
import { Pressable, useWindowDimensions, View } from 'react-native';

import { toggled } from '@/lib/toggled';
import { type SetVolumeState } from '@/store/sets';
import { type UiStrings } from '@/strings';
import { BottomSheet } from '@/ui/bottom-sheet';
import { CoverThumb } from '@/ui/cover-thumb';
import { IconCheck } from '@/ui/icons';
import { Text } from '@/ui/text';
import { blackA, Font, themedStyles, useColors, WHITE } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { useSetVolumes } from './use-set-volumes';
import { type ChoiceHints, firstChoice, type VolumeChoice, volumeChoice } from './volume-choice';

const SIDES = 48;
const COLUMNS = 3;
const COLUMN_GAP = 12;

interface SetShelfSheetProps extends ChoiceHints {
  visible: boolean;
  setId: string;
  onClose: () => void;
  onClosed?: () => void;
  /** `whole`: with these volumes the family has all of the set. */
  onConfirm: (volumeIds: string[], whole: boolean) => void;
}

/** Which volumes of a set does the family have? */
export function SetShelfSheet(props: SetShelfSheetProps) {
  const { visible, setId, preselectRest, focusId, onClose, onClosed, onConfirm } = props;
  const t = useStrings();
  const s = useStyles();
  const { volumes, isComplete } = useSetVolumes(setId, visible);
  const [touched, setTouched] = useState<ReadonlySet<string> | null>(null);
  const opening = [visible, setId, preselectRest, focusId].join();
  const [opened, setOpened] = useState(opening);
  if (opening !== opened) {
    setOpened(opening);
    if (visible) setTouched(null);
  }

  const picked = touched ?? firstChoice(volumes, { preselectRest, focusId });
  const choice = volumeChoice(volumes, picked, isComplete);
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      onClosed={onClosed}
      scroll
      action={{
        label: actionLabel(t, choice),
        icon: 'plus',
        disabled: choice.chosen.length === 0,
        onPress: () => onConfirm(choice.chosen, choice.whole),
      }}
      dismiss={{ label: t.common.cancel, icon: 'close', onPress: onClose }}
    >
      <Text accessibilityRole="header" style={s.title}>
        {choice.live > 0 ? t.setShelf.titleMore : t.setShelf.title}
      </Text>
      {volumes.length > 0 && (
        <Text style={s.sub}>{question(t, choice, isComplete ? volumes.length : null)}</Text>
      )}
      {choice.choosable.length > 1 && (
        <Pressable
          accessibilityRole="button"
          hitSlop={10}
          onPress={() => setTouched(new Set(choice.all ? [] : choice.choosable))}
          style={s.allButton}
        >
          <Text style={s.allText}>{allLabel(t, choice)}</Text>
        </Pressable>
      )}
      <View style={s.grid}>
        {volumes.map((volume) => (
          <VolumeCell
            key={volume.book.id}
            volume={volume}
            chosen={picked.has(volume.book.id)}
            onPress={() => setTouched(toggled(picked, volume.book.id))}
          />
        ))}
      </View>
    </BottomSheet>
  );
}

function question({ setShelf: t }: UiStrings, { live }: VolumeChoice, total: number | null) {
  if (live > 0) return t.subMore(live);
  return total === null ? t.subPartial : t.sub(total);
}

function allLabel({ setShelf: t }: UiStrings, { all, live }: VolumeChoice): string {
  if (all) return t.selectNone;
  return live > 0 ? t.selectRest : t.selectAll;
}

function actionLabel({ setShelf: t }: UiStrings, { chosen, live, whole }: VolumeChoice): string {
  if (chosen.length === 0) return t.pickFirst;
  if (live > 0) return t.addMore(chosen.length);
  return whole ? t.addWhole : t.addSome(chosen.length);
}

function note(t: UiStrings, { state, away }: SetVolumeState): string | null {
  if (state === 'live') return t.setShelf.onShelf;
  if (state === 'removed') return t.setShelf.markedNone;
  const reasons = {
    returned: t.awayReasonReturned,
    given: t.awayReasonGiven,
    lost: t.awayReasonLost,
  };
  return state === 'away' && away ? reasons[away] : null;
}

interface VolumeCellProps {
  volume: SetVolumeState;
  chosen: boolean;
  onPress: () => void;
}

function VolumeCell({ volume, chosen, onPress }: VolumeCellProps) {
  const t = useStrings();
  const c = useColors();
  const s = useStyles();
  const window = useWindowDimensions();
  const width = Math.floor((window.width - SIDES - (COLUMNS - 1) * COLUMN_GAP) / COLUMNS);
  const { title, cover_url } = volume.book;
  const isLive = volume.state === 'live';
  const ticked = isLive || chosen;
  const remark = note(t, volume);
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={remark ? `${title}, ${remark}` : title}
      aria-checked={ticked}
      disabled={isLive}
      onPress={onPress}
      style={{ width }}
    >
      <View style={!ticked && s.dim}>
        <CoverThumb uri={cover_url} title={title} width={width} radius={8} />
      </View>
      <View style={[s.badge, isLive ? s.live : ticked && s.chosen]}>
        {ticked && <IconCheck size={13} strokeWidth={3} color={isLive ? c.onChrome : c.onAccent} />}
      </View>
      <Text numberOfLines={1} style={[s.name, !ticked && s.faint]}>
        {title}
      </Text>
      {remark && (
        <Text numberOfLines={1} style={s.note}>
          {remark}
        </Text>
      )}
    </Pressable>
  );
}

const useStyles = themedStyles((c) => ({
  title: { fontFamily: Font.bold, fontSize: 22, lineHeight: 30, color: c.ink },
  sub: { marginTop: 4, fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink2 },
  allButton: { alignSelf: 'flex-end', marginTop: 8 },
  allText: { fontFamily: Font.semibold, fontSize: 13, color: c.accentText },
  grid: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    columnGap: COLUMN_GAP,
    rowGap: 14,
    marginTop: 12,
  },
  dim: { opacity: 0.4 },
  badge: {
    position: 'absolute',
    top: 6,
    right: 6,
    width: 24,
    height: 24,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    borderWidth: 1.5,
    borderColor: WHITE,
    backgroundColor: blackA(0.28),
  },
  live: { borderWidth: 0, backgroundColor: c.chrome },
  chosen: { borderWidth: 0, backgroundColor: c.accent },
  name: { marginTop: 6, fontFamily: Font.medium, fontSize: 12, lineHeight: 16, color: c.ink },
  faint: { color: c.ink3 },
  note: { fontFamily: Font.regular, fontSize: 11, lineHeight: 15, color: c.ink3 },
}));
