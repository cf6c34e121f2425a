import { useEffect, useRef } from 'react';

import { useHandler } from '@/lib/use-handler';
import { feelWarning } from '@/platform/haptics';
import { currentStrings } from '@/strings';

import { handleBarcode, handleLink, keepSighting } from '../barcode/handle-barcode';
import { shootCoverFor } from '../barcode/unknown-scan';
import { showBanner } from '../camera/tell';
import { classifyCode } from '../codes/codes';
import { useNonBookCodeHint } from '../codes/non-book-hint';
import { isBlocked } from '../visit/sheets';
import { type Capture } from '../visit/state';
import { inVisit, type Visit } from '../visit/visit';

const IDLE_MS = 10_000;
const HINT_MS = 5000;

/** What the camera reads. Who sees nothing read for long is told of the cover. */
export function useCodes(visit: Visit, active: boolean, capture: Capture) {
  const seen = useRef({ code: false, hint: false });
  const offerCover = (text: string) => {
    const label = currentStrings().scan.unknownBannerAction;
    const onPress = () => {
      if (visit.get().mode === 'read') visit.put({ coverIsbn: null });
      shootCoverFor(visit, null);
    };
    showBanner(visit, text, HINT_MS, { label, onPress });
  };
  const hint = useNonBookCodeHint(() => {
    if (isBlocked(visit)) return false;
    feelWarning();
    offerCover(currentStrings().scan.nonBookCode);
    return true;
  });
  const tellIdle = useHandler(() => {
    if (seen.current.code || seen.current.hint || isBlocked(visit)) return;
    seen.current.hint = true;
    offerCover(currentStrings().scan.idleScanHint);
  });
  useEffect(() => {
    if (!active || capture !== 'barcode') return;
    const timer = setTimeout(tellIdle, IDLE_MS);
    return () => clearTimeout(timer);
  }, [active, capture, tellIdle]);
  // The last book may lie there still: it isn't counted again.
  useEffect(() => keepSighting(visit), [visit, active, capture]);

  return useHandler((data: string, type: string) => {
    const kind = classifyCode(data, type);
    if (kind === 'qr') {
      handleLink(visit, data);
      return;
    }
    seen.current.code = true;
    if (kind === 'book') {
      hint.book();
      void inVisit(visit, handleBarcode(visit, data));
    } else hint.notBook();
  });
}
