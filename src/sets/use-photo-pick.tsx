import { useRef, useState } from 'react';

import { notify } from '@/capsule';
import { failureSlot } from '@/lib/failure';
import { scopeGuard } from '@/lib/scope';
import { useLive } from '@/lib/use-live';
import { type PhotoOrigin, pickPhotos } from '@/platform/picker';
import { IconCamera, IconPhoto } from '@/ui/icons';
import { useStrings } from '@/ui/use-strings';

/** Called with the photos. `isNewest` tells whether the page still waits for them. */
type Take = (uris: string[], isNewest: () => boolean) => Promise<unknown>;

/** Takes or picks photos of the set; `options` lets the user choose between the two. */
export function usePhotoPick(take: Take, most = 1) {
  const t = useStrings();
  const begin = useLive();
  const picks = useRef(0);
  const [busy, setBusy] = useState(false);

  const shoot = async (from: PhotoOrigin) => {
    const live = begin();
    const pick = ++picks.current;
    // A browser's file dialog may be answered long after the next one was opened.
    const isNewest = () => live() && pick === picks.current;
    setBusy(true);
    try {
      const picking = pickPhotos(from, { limit: from === 'camera' ? 1 : most });
      const picked = await scopeGuard()(picking);
      if (picked.kind === 'denied' && isNewest()) {
        notify(from === 'camera' ? t.needCameraPerm : t.needLibraryPerm, { tone: 'error' });
      }
      if (picked.kind !== 'ok') return;
      const uris = picked.photos.map(({ uri }) => uri);
      await take(uris, isNewest);
    } catch (error) {
      if (isNewest()) failureSlot.call(error);
    } finally {
      if (isNewest()) setBusy(false);
    }
  };
  return {
    busy,
    cancel() {
      picks.current += 1;
      setBusy(false);
    },
    options: [
      { label: t.coverCamera, icon: <IconCamera />, onPress: () => void shoot('camera') },
      { label: t.coverLibrary, icon: <IconPhoto />, onPress: () => void shoot('library') },
    ],
  };
}
