import { useEffect, useRef, useState } from 'react';

import { errorText } from '@/api/errors';
import { feelWarning } from '@/platform/haptics';
import { type PhotoOrigin, pickPhotos } from '@/platform/picker';
import { useStrings } from '@/ui/use-strings';

import { type CornerQuad, type CoverCrop } from '../cover/crop-quad';
import { applyCropToCover, prepareRawShot, type RawShot } from './cover-shot';
import { keepShots, keptShots } from './kept-shots';
import { type Shots, type ShotsVariant, type Slot, standingOf, withPages } from './shots';

const NO_SHOTS: Shots = { pages: [], cover: null, colophon: null };

interface PendingCrop {
  /** Null while the photo is being prepared, and while the cover is being cut out of it. */
  raw: RawShot | null;
  initialQuad?: CornerQuad;
  isReEdit?: boolean;
}

/** Collects the photos of one opening of the layer. */
export function usePageShots(bookId: string, variant: ShotsVariant, max: number) {
  const t = useStrings();
  const [shots, setShots] = useState(NO_SHOTS);
  const [error, setError] = useState<string | null>(null);
  const [crop, setCrop] = useState<PendingCrop | null>(null);
  const standing = standingOf(shots, variant, max);

  // Stays the same when the book's id changes. Otherwise photos that were sent already would be
  // saved again.
  const [id] = useState(bookId);
  useEffect(() => {
    const show = (kept: Shots | null) => setShots((now) => (kept && now === NO_SHOTS ? kept : now));
    keptShots(id, variant).then(show, () => undefined);
  }, [id, variant]);
  useEffect(() => {
    if (shots !== NO_SHOTS) keepShots(id, variant, shots).catch(() => undefined);
  }, [id, variant, shots]);

  // A file dialog, or the work on a cover, may end after the layer has closed or another cover was
  // taken. Then its result is dropped.
  const generation = useRef(0);
  useEffect(
    () => () => {
      generation.current += 1;
    },
    [],
  );

  const take = async (from: PhotoOrigin, slot: Slot, live: () => boolean) => {
    const isSingle = slot !== 'page';
    const picked = await pickPhotos(from, {
      quality: slot === 'cover' ? 1 : 0.85,
      limit: isSingle ? 1 : standing.room,
    });
    if (!live()) return;
    if (picked.kind === 'denied') {
      setError(from === 'camera' ? t.needCameraPerm : t.needLibraryPerm);
    }
    if (picked.kind !== 'ok') return;
    setError(null);
    const uris = picked.photos.map(({ uri }) => uri);
    if (slot === 'page') setShots((was) => withPages(was, uris, max));
    else if (slot === 'colophon') setShots((was) => ({ ...was, colophon: uris[0]! }));
    else {
      setCrop({ raw: null });
      const raw = await prepareRawShot(uris[0]!);
      if (live()) setCrop({ raw });
    }
  };

  const add = async (from: PhotoOrigin, slot: Slot | null = standing.next) => {
    if (!slot) return;
    if (standing.full) return feelWarning();
    // A new cover replaces one that is still being prepared; other photos can be taken meanwhile.
    if (slot === 'cover') generation.current += 1;
    const mine = generation.current;
    const live = () => mine === generation.current;
    try {
      await take(from, slot, live);
    } catch (failure) {
      if (!live()) return;
      setCrop(null);
      setError(errorText(failure));
    }
  };

  const cancelCrop = () => {
    generation.current += 1;
    setCrop(null);
  };

  const confirmCrop = async (confirmed: CoverCrop) => {
    const raw = crop?.raw;
    if (!raw) return;
    // The cropper stays until the cover is cut: the page below still lacks a cover, and would take the
    // next photo for it.
    setCrop({ raw: null });
    setError(null);
    const mine = ++generation.current;
    const live = () => mine === generation.current;
    try {
      const cover = await applyCropToCover(raw, confirmed);
      if (live()) setShots((was) => ({ ...was, cover }));
    } catch (failure) {
      if (live()) setError(errorText(failure));
    }
    if (live()) setCrop(null);
  };

  return {
    shots,
    standing,
    error,
    crop,
    add: (from: PhotoOrigin, slot?: Slot | null) => void add(from, slot),
    cancelCrop,
    confirmCrop: (confirmed: CoverCrop) => void confirmCrop(confirmed),
    /** Opens the cropper again on the whole photo. */
    editCover() {
      const { cover } = shots;
      if (!cover) return;
      const raw = { uri: cover.rawUri, width: cover.rawWidth, height: cover.rawHeight };
      setCrop({ raw, initialQuad: cover.sourceQuad, isReEdit: true });
    },
    drop(slot: 'cover' | 'colophon') {
      setShots((was) => ({ ...was, [slot]: null }));
    },
    dropPage(uri: string) {
      setError(null);
      setShots((was) => ({ ...was, pages: was.pages.filter((page) => page !== uri) }));
    },
    reorder(pages: string[]) {
      setShots((was) => ({ ...was, pages }));
    },
  };
}

export type PageShots = ReturnType<typeof usePageShots>;
