/*
 * Chooses the one thing to show at the bottom from the state of the spot layer, and passes the
 * user's actions back to it. The checks run from the most specific state to the most general and
 * the first match returns, so their order is the priority. The component keeps no state of its
 * own.
 */
import { Pressable, StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { DARK, whiteA } from '@/constants/palette';
import { CapsuleButton, FloatingCapsule } from '@/ui/capsule';
import { Text } from '@/ui/text';
import { Font } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { NameDock } from './name-dock';
import { SpotCard } from './spot-card';
import { type SpotLayer } from './use-spot-layer';

interface BottomSlotProps {
  layer: SpotLayer;
  /**
   * Replaces the default wording of the pick button; it gets the selected spot's label.
   */
  pickLabel?: (place: string) => string;
}

/**
 * What stands at the bottom: the field for a spot's name, the selected spot, or else a button or a
 * line about the whole photo.
 */
export function BottomSlot({ layer, pickLabel }: BottomSlotProps) {
  const { shelfSpots: t } = useStrings();
  const { bottom } = useSafeAreaInsets();
  const { board, picks, canEdit, picture, selected, named, pick, removeSpot, removePicture } =
    layer;
  // Comes before `selected`, so the name field wins when both are set. The key gives each spot a
  // fresh field.
  if (named) {
    return (
      <NameDock
        key={named.id}
        name={layer.typed}
        unnamed={t.spotN(named.ordinal)}
        keyboard={layer.keyboard}
        onName={board.type}
        onDone={layer.finishName}
        onDelete={() => removeSpot(named)}
      />
    );
  }
  if (selected) {
    const label = layer.labelOf(selected);
    const choice = {
      label: (pickLabel ?? t.pickAt)(label),
      busy: pick.busy,
      // The argument says whether the whole place is meant instead of this spot.
      onSpot: () => pick.run(false),
      onWhole: () => pick.run(true),
    };
    return (
      <SpotCard
        label={label}
        books={selected.count}
        onRename={canEdit ? () => board.beginNaming(selected.id) : undefined}
        onDelete={canEdit ? () => removeSpot(selected) : undefined}
        pick={picks ? choice : undefined}
      />
    );
  }
  // The rest is about the picture as a whole, so without one nothing is shown.
  if (!picture) return null;
  // While a place is being picked, the line for removing the photo stays away, even if removing is
  // possible.
  if (picks) {
    return (
      <FloatingCapsule>
        <CapsuleButton
          tone="light"
          icon="check"
          label={t.wholePlace}
          busy={pick.busy}
          onPress={() => pick.run(true)}
        />
      </FloatingCapsule>
    );
  }
  // The handler doubles as the condition: the line shows only when there is something to call.
  if (removePicture) {
    return (
      <Pressable
        accessibilityRole="button"
        hitSlop={10}
        onPress={removePicture}
        style={[s.line, { bottom: bottom + 24 }]}
      >
        <Text style={s.remove}>{t.removePhoto}</Text>
      </Pressable>
    );
  }
  // Who may edit but has no photo to remove sees nothing; the read-only line is for the others.
  if (canEdit) return null;
  return <Text style={[s.line, s.readOnly, { bottom: bottom + 28 }]}>{t.readOnly}</Text>;
}

const s = StyleSheet.create({
  line: { position: 'absolute', left: 24, right: 24, alignItems: 'center' },
  remove: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: DARK.danger },
  readOnly: {
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 19,
    color: whiteA(0.8),
    textAlign: 'center',
  },
});
