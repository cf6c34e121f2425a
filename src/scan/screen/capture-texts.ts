import { hasTorch } from '@/platform/torch';
import { type UiStrings } from '@/strings';
import { serviceOffers } from '@/sync/service-offers';

import { type VisitState } from '../visit/state';
import { type Visit } from '../visit/visit';

type Shown = Pick<VisitState, 'capture' | 'mode' | 'notThisTitle'>;

/** The texts at the top of the page, which say what to point the camera at. */
export function captureTitle(
  { identifies }: Visit,
  { capture, mode }: Shown,
  { scan: t, lookup }: UiStrings,
): { title: string; sub: string } {
  const looksUp = mode === 'read';
  return {
    barcode: { title: t.titleBarcode, sub: looksUp ? lookup.scanSub : t.subBarcode },
    cover: {
      title: t.titleCover,
      sub: identifies ? t.subCoverIdentify : looksUp ? lookup.coverSub : t.subCover,
    },
    location: { title: t.titleLocation, sub: t.subLocation },
    volume: { title: t.titleVolume, sub: t.subVolume },
  }[capture];
}

/** Above and below the shutter. */
export function shutterTexts(
  { identifies }: Visit,
  { capture, notThisTitle }: Shown,
  { scan: t, byHand }: UiStrings,
): { caption: string; hint: string } {
  if (capture === 'volume') return { caption: t.volShootCaption, hint: t.volShootHint };
  // The caption points to the torch, which not every camera has.
  if (capture === 'location') {
    return { caption: hasTorch() ? t.locShootCaption : '', hint: t.locShootHint };
  }
  const compared = serviceOffers().readsPhotos ? t.coverCaption : byHand.ownCoverCaption;
  return {
    caption: notThisTitle ? t.notThisChip(notThisTitle) : compared,
    hint: identifies ? t.coverHintIdentify : t.coverHint,
  };
}
