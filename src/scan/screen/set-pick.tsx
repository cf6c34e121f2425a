import { SetShelfSheet } from '@/shelf/asks/set-shelf-sheet';

import { confirmSetPick, type SetTarget } from '../sets/offer';
import { inVisit, type Visit } from '../visit/visit';

interface SetPickProps {
  visit: Visit;
  /** The offered set. It is still given while the sheet slides away. */
  target: SetTarget | null;
  visible: boolean;
  onClose: () => void;
}

/** Which volumes of the offered set does the family have? */
export function SetPick({ visit, target, visible, onClose }: SetPickProps) {
  if (!target) return null;
  return (
    <SetShelfSheet
      visible={visible}
      setId={target.setId}
      preselectRest
      onClose={onClose}
      onConfirm={(volumeIds, whole) => {
        onClose();
        void inVisit(visit, confirmSetPick(visit, target, volumeIds, whole));
      }}
    />
  );
}
