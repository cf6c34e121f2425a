import { useEffect } from 'react';

import { subscribeCapsule } from '@/capsule';

import { type CameraPage } from './camera-page';
import { relayNotice } from './tell';

/**
 * On camera pages no capsule is drawn: the page itself shows its notices, beginning with the one that
 * stands there already.
 */
export function useRelayCapsuleNotices(page: CameraPage): void {
  useEffect(() => {
    let lastId = 0;
    return subscribeCapsule(({ notice }) => {
      if (!notice || notice.id === lastId) return;
      lastId = notice.id;
      relayNotice(page, notice.title, true);
    });
  }, [page]);
}
