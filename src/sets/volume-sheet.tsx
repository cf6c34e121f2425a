import { useState } from 'react';

import { type CapsuleGlyphName } from '@/capsule';
import { useOnOpen } from '@/lib/use-on-open';
import { type VolumeReads } from '@/log/volumes/volume-names';
import { VolumePicker } from '@/log/volumes/volume-picker';
import { type ShelfBook } from '@/store/shelf-books';
import { BottomSheet } from '@/ui/bottom-sheet';
import { useAfterSheet } from '@/ui/use-after-sheet';

const NO_READS: VolumeReads = new Map();

interface VolumeSheetProps {
  visible: boolean;
  volumes: ShelfBook[];
  reads?: VolumeReads;
  heading?: string;
  /** The book that is chosen when the sheet opens. */
  first?: string | null;
  /** A second tap takes the choice back. */
  canUnpick?: boolean;
  action: string;
  icon: CapsuleGlyphName;
  onClose: () => void;
  /** Called once the sheet is gone. */
  onPick: (bookId: string) => void;
}

/** Asks for one of the set's books. */
export function VolumeSheet(props: VolumeSheetProps) {
  const { visible, volumes, reads = NO_READS, heading, first = null, canUnpick = false } = props;
  const { action, icon, onClose, onPick } = props;
  const [picked, setPicked] = useState<string | null>(null);
  useOnOpen(visible, () => setPicked(first));
  const after = useAfterSheet();
  // The picked book may have left the shelf while the sheet was open.
  const choice = volumes.some(({ id }) => id === picked) ? picked : null;
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      onClosed={after.onClosed}
      scroll
      closeX
      action={{
        label: action,
        icon,
        disabled: !choice,
        onPress() {
          if (!choice) return;
          after.then(() => onPick(choice));
          onClose();
        },
      }}
    >
      <VolumePicker
        single
        heading={heading}
        volumes={volumes}
        reads={reads}
        picks={choice ? [choice] : []}
        onToggle={(id) => setPicked(canUnpick && id === picked ? null : id)}
      />
    </BottomSheet>
  );
}
