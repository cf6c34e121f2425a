import { useEffect, useState } from 'react';

import { type ScanDraft, subscribeScanDrafts } from '@/jobs/scan-drafts';
import { useLoad } from '@/lib/use-load';
import { getScanShots } from '@/store/scan-shots';

const NO_SHOTS = new Map<string, string>();

/** All scan drafts, and the camera's pictures of those books that have no other picture. */
export function useDrafts() {
  const [drafts, setDrafts] = useState<readonly ScanDraft[]>([]);
  useEffect(() => subscribeScanDrafts(setDrafts), []);
  const bare = drafts.filter(({ coverUrl, photoUri }) => !coverUrl && !photoUri);
  const ids = bare.map(({ bookId }) => bookId);
  const { data: scanShots = NO_SHOTS } = useLoad(() => getScanShots(ids), ids.join(' '));
  return { drafts, scanShots };
}
