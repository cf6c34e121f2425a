/*
 * Sends what the camera reads to the right handler. A QR code goes to the link handler; another
 * code is dropped if it merely lies beside an ISBN, and otherwise goes to the barcode handler or
 * counts towards the hint about codes that are not books. That hint and the idle timer share one
 * function, which picks the offer that suits the visit.
 */
import { useEffect, useRef } from 'react';

import { useHandler } from '@/lib/use-handler';
import { feelWarning } from '@/platform/haptics';
import { currentStrings } from '@/strings';
import { onCameraReturn } from '@/ui/camera';

import { handleBarcode, handleLink, keepSighting } from '../barcode/handle-barcode';
import { coversTell, shootCoverFor, typeTitle } from '../barcode/unknown-scan';
import { showBanner } from '../camera/tell';
import { useCodesBesideIsbn } from '../codes/beside-isbn';
import { classifyCode } from '../codes/codes';
import { useNonBookCodeHint } from '../codes/non-book-hint';
import { isBlocked } from '../visit/sheets';
import { type Capture } from '../visit/state';
import { inVisit, type Visit } from '../visit/visit';

const IDLE_MS = 10_000;
const HINT_MS = 5000;

/**
 * Handles the codes that the camera reads. If none comes for a while, the page offers the cover or
 * the title instead.
 */
export function useCodes(visit: Visit, active: boolean, capture: Capture) {
  // Refs, because nothing drawn depends on them. Neither is reset, so the idle hint comes once at
  // most while the page is mounted.
  const seen = useRef({ code: false, hint: false });
  // Offers the cover where covers can tell the book, else typing to those who are not children. A
  // child gets the plain banner for a wrong code and nothing for idling.
  const offerOther = (why: 'nonBookCode' | 'idleHint') => {
    const { scan: t, byHand } = currentStrings();
    if (coversTell(visit)) {
      const onPress = () => {
        if (visit.get().mode === 'read') visit.put({ coverIsbn: null });
        shootCoverFor(visit, null);
      };
      const text = why === 'idleHint' ? t.idleScanHint : t.nonBookCode;
      showBanner(visit, text, HINT_MS, { label: t.unknownBannerAction, onPress });
    } else if (!visit.get().access.isChild) {
      const onPress = () => typeTitle(visit);
      showBanner(visit, byHand[why], HINT_MS, { label: byHand.type, types: true, onPress });
    } else if (why === 'nonBookCode') showBanner(visit, byHand.nonBookCode, HINT_MS);
  };
  const hint = useNonBookCodeHint(() => {
    if (isBlocked(visit)) return false;
    feelWarning();
    offerOther('nonBookCode');
    return true;
  });
  const isPassedOver = useCodesBesideIsbn();
  const tellIdle = useHandler(() => {
    // Checked when the timer fires, since a reading does not stop the timer.
    if (seen.current.code || seen.current.hint || isBlocked(visit)) return;
    seen.current.hint = true;
    offerOther('idleHint');
  });
  useEffect(() => {
    if (!active || capture !== 'barcode') return;
    const timer = setTimeout(tellIdle, IDLE_MS);
    return () => clearTimeout(timer);
  }, [active, capture, tellIdle]);
  // After a pause the last book may still lie under the camera; it must not count as a new scan.
  useEffect(() => {
    keepSighting(visit);
    return onCameraReturn(() => keepSighting(visit));
  }, [visit, active, capture]);

  return useHandler((data: string, type: string) => {
    const kind = classifyCode(data, type);
    if (kind === 'qr') {
      handleLink(visit, data);
      return;
    }
    // Set before the filter: even a code that is passed over shows that the camera can read.
    seen.current.code = true;
    if (isPassedOver(data, kind)) return;
    if (kind === 'book') {
      hint.book();
      void inVisit(visit, handleBarcode(visit, data));
    } else hint.notBook();
  });
}
