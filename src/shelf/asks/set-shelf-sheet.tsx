/*
 * Shows the volumes of one set as a grid of covers to tick and hands the ticked ids to
 * `onConfirm`. The ticks come from `firstChoice` until the user changes them, and from `touched`
 * after that. `volumeChoice` combines volumes and ticks into one result, from which the texts, the
 * buttons and the confirmed ids are all taken, so they agree. Nothing is shelved here, and the
 * sheet closes only when the caller sets `visible` to false.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { toggled } from '@/lib/toggled';
import { type SetVolumeState } from '@/store/sets';
import { type UiStrings } from '@/strings';
import { BottomSheet } from '@/ui/bottom-sheet';
import { gridColsFor } from '@/ui/grid-columns';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { TickCover } from '@/ui/tick-cover';
import { useColumn } from '@/ui/use-column';
import { useStrings } from '@/ui/use-strings';

import { useSetVolumes } from './use-set-volumes';
import { type ChoiceHints, firstChoice, type VolumeChoice, volumeChoice } from './volume-choice';

const SIDES = 48;
const COLUMN_GAP = 12;

interface SetShelfSheetProps extends ChoiceHints {
  visible: boolean;
  setId: string;
  onClose: () => void;
  onClosed?: () => void;
  /** `whole`: with these volumes the family has all of the set. */
  onConfirm: (volumeIds: string[], whole: boolean) => void;
}

/** Lets the user tick the volumes of a set that are at home. */
export function SetShelfSheet(props: SetShelfSheetProps) {
  const { visible, setId, preselectRest, focusId, onClose, onClosed, onConfirm } = props;
  const t = useStrings();
  const s = useStyles();
  const { volumes, isComplete } = useSetVolumes(setId, visible);
  // Null means that the user hasn't changed a tick yet. An empty set is different: it is what
  // remains after unticking everything, and it must not bring the first choice back.
  const [touched, setTouched] = useState<ReadonlySet<string> | null>(null);
  const opening = [visible, setId, preselectRest, focusId].join();
  const [opened, setOpened] = useState(opening);
  // Setting state while rendering makes React start over before it shows anything, so a new
  // opening never appears with the ticks of the last one. On closing, only the key is updated: the
  // ticks stay as they are while the sheet goes away.
  if (opening !== opened) {
    setOpened(opening);
    if (visible) setTouched(null);
  }

  // Worked out anew on each render, so the first choice follows the volumes as they load. The
  // first tap copies it into `touched` with that one change.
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
      <SheetTitle>{choice.live > 0 ? t.setShelf.titleMore : t.setShelf.title}</SheetTitle>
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

/**
 * `total` is null while the list of volumes isn't known to be complete. The text then names no
 * total, since the number loaded could be too low.
 */
function question({ setShelf: t }: UiStrings, { live }: VolumeChoice, total: number | null) {
  if (live > 0) return t.subMore(live);
  return total === null ? t.subPartial : t.sub(total);
}

function allLabel({ setShelf: t }: UiStrings, { all, live }: VolumeChoice): string {
  if (all) return t.selectNone;
  return live > 0 ? t.selectRest : t.selectAll;
}

/**
 * The order matters: with two volumes on the shelf and one ticked, the label says that one is
 * added, even if that one completes the set.
 */
function actionLabel({ setShelf: t }: UiStrings, { chosen, live, whole }: VolumeChoice): string {
  if (chosen.length === 0) return t.pickFirst;
  if (live > 0) return t.addMore(chosen.length);
  return whole ? t.addWhole : t.addSome(chosen.length);
}

/**
 * An away volume without a known reason gets no remark.
 */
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
  const { width: room } = useColumn();
  const columns = gridColsFor(room);
  // Rounded down so that a row fits. With a room of 400 and 3 columns, (400 - 48 - 24) / 3 gives
  // 109; at 110 the row would need 354 of the 352 there are, and the last cover would wrap.
  const width = Math.floor((room - SIDES - (columns - 1) * COLUMN_GAP) / columns);
  return (
    <TickCover
      title={volume.book.title}
      cover={volume.book.cover_url}
      width={width}
      isFixed={volume.state === 'live'}
      isTicked={chosen}
      remark={note(t, volume)}
      onPress={onPress}
    />
  );
}

const useStyles = themedStyles((c) => ({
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
}));
