/*
 * Lets the user pick one volume of a set and opens the reading mode for it. The pick is kept here
 * and drives both the mark in the picker and the button, which stays disabled without one.
 */
import { useState } from 'react';

import { useOnOpen } from '@/lib/use-on-open';
import { VolumePicker } from '@/log/volumes/volume-picker';
import { BottomSheet } from '@/ui/bottom-sheet';

import { useBookPage, useSheet } from '../page/book-page';
import { mendingVolumes } from '../volumes/mend-volumes';
import { openReading } from './start-reading';

/**
 * One shared map, so the picker gets the same object on each render without counts.
 */
const NO_READS = new Map();

/** Asks which volume of the set the user is going to read. */
export function VolumeToRead() {
  const page = useBookPage();
  const { volumes, run, t } = page;
  const { visible, need, close } = useSheet('pickVolume');
  const mending = mendingVolumes(page);
  const [picked, setPicked] = useState<string | null>(null);
  // Forgets the pick of the last time.
  useOnOpen(visible, () => setPicked(null));
  return (
    <BottomSheet
      visible={visible}
      onClose={() => close()}
      scroll
      action={{
        label: t.bookHome.readVolume,
        icon: 'book',
        disabled: !picked,
        // The reading is handed to close as its follow-up. The check also narrows picked to a
        // string.
        onPress: () => picked && close(() => run(openReading, picked)),
      }}
      secondary={mending && { label: mending.label, onPress: () => close(mending.run) }}
      closeX
    >
      <VolumePicker
        single
        volumes={volumes}
        reads={need?.reads ?? NO_READS}
        picks={picked ? [picked] : []}
        onToggle={(id) => setPicked(id === picked ? null : id)}
      />
    </BottomSheet>
  );
}
