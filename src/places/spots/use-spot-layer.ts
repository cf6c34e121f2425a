import { useEffect, useRef, useState } from 'react';

import { errorText } from '@/api/errors';
import { scopeGuard } from '@/lib/scope';
import { useSignal } from '@/lib/signal';
import { useAction } from '@/lib/use-action';
import { useLatest } from '@/lib/use-latest';
import { dismissKeyboard } from '@/ui/dismiss-keyboard';
import { isSure } from '@/ui/questions';
import { useKeyboardHeight } from '@/ui/use-keyboard-height';
import { useStrings } from '@/ui/use-strings';
import { useTip } from '@/ui/use-tip';

import { spotLabel } from '../place-path';
import {
  canDeletePicture,
  type LocationPick,
  pictureOn,
  selectedSpot,
  type ShelfPicture,
  type ShelfSpot,
  spotBoard,
} from './spot-board';

export interface SpotLayerInput {
  shelfId: string;
  initialPhotoId?: string | null;
  /** Is selected from the start. */
  initialSpotId?: string | null;
  /** Another value loads the bookcase again, as if the layer had just opened. */
  reloadKey?: number;
  /** `pick` asks where something goes; in `manage`, photos can be deleted. */
  mode: 'pick' | 'manage';
  canEdit: boolean;
  onPick?: (pick: LocationPick) => void;
  onBack: () => void;
  /** Something was stored. */
  onChanged?: () => void;
}

/** What the layer shows now, and what can be done there. */
export function useSpotLayer({ shelfId, mode, canEdit, reloadKey = 0, ...props }: SpotLayerInput) {
  const t = useStrings();
  const { shelfSpots: words } = t;
  const { tip, showTip } = useTip();
  const options = useLatest({
    shelfId,
    canEdit,
    photoId: props.initialPhotoId ?? null,
    spotId: props.initialSpotId ?? null,
    onChanged: () => props.onChanged?.(),
    onFail: (error: unknown) => showTip(errorText(error)),
  });
  const [board] = useState(() => spotBoard(() => options.current));
  const state = useSignal(board.state);
  useEffect(() => void board.open(), [board, reloadKey]);

  const picture = pictureOn(state);
  const selected = selectedSpot(state);
  /** The spot whose name is being typed. */
  const named = state.naming ? selected : undefined;
  const typed = state.typed ?? selected?.name ?? '';

  const finishName = () => {
    dismissKeyboard();
    void board.saveName();
  };
  const keyboard = useNamingKeyboard(!!named, finishName);

  const pick = useAction(async (_, whole: boolean) => {
    // The choice is passed on even if the user leaves the photos before all changes are stored.
    const place = await scopeGuard()(board.pick(whole, t));
    if (place) props.onPick?.(place);
  });
  const removeSpot = useAction(async (_, spot: ShelfSpot) => {
    const label = spotLabel(spot, t);
    const { removeAsk, removeSub, remove, removedToast } = words;
    const text = removeSub(spot.count);
    const asks = { title: removeAsk(label), text, label: remove, kind: 'destructive' } as const;
    const sure = spot.count === 0 || (await isSure(asks));
    if (!sure) return;
    dismissKeyboard();
    if (await board.deleteSpot(spot.id)) showTip(removedToast(label));
  });
  const removePicture = useAction(async (_, { id, own, spots }: ShelfPicture) => {
    const books = spots.reduce((sum, { count }) => sum + count, own);
    const { removePhoto: title, removePhotoSub, remove: label } = words;
    const asks = { title, text: removePhotoSub(books), label, kind: 'destructive' } as const;
    if (await isSure(asks)) await board.deletePicture(id);
  });

  const picks = mode === 'pick';
  const deletable = !picks && canEdit && canDeletePicture(state) ? picture : undefined;
  return {
    board,
    state,
    picks,
    canEdit,
    picture,
    selected,
    named,
    typed,
    /** What a spot is called. For the selected one, this is the name that is being typed. */
    labelOf: (spot: ShelfSpot) =>
      spotLabel(spot === selected ? { ...spot, name: typed.trim() } : spot, t),
    keyboard,
    tip,
    showTip,
    finishName,
    leave: named ? finishName : props.onBack,
    pick,
    removeSpot: removeSpot.run,
    removePicture: deletable && (() => removePicture.run(deletable)),
  };
}

export type SpotLayer = ReturnType<typeof useSpotLayer>;

/** The keyboard's height. When the user puts the keyboard away, `onHidden` ends the naming. */
function useNamingKeyboard(naming: boolean, onHidden: () => void): number {
  const height = useKeyboardHeight();
  const before = useRef(0);
  const latest = useLatest(onHidden);
  useEffect(() => {
    if (naming && before.current > 0 && height === 0) latest.current();
    before.current = height;
  }, [height, naming, latest]);
  return height;
}
