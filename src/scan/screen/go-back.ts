import { exitPlacePhoto } from '../places/shoot-place';
import { setCapture } from '../visit/capture';
import { closeScan } from '../visit/leave';
import { closeSheet } from '../visit/sheets';
import { type Visit } from '../visit/visit';

/** Goes one step back: from taking photos to scanning barcodes, and from there off the page. */
export function exitCapture(visit: Visit): void {
  const { capture } = visit.get();
  if (capture === 'location') exitPlacePhoto(visit);
  else if (capture === 'barcode' || visit.identifies) void closeScan(visit);
  else setCapture(visit, 'barcode');
}

/** The phone's back button. It does nothing while the page waits for an answer. */
export function goBack(visit: Visit, hasCamera: boolean): boolean {
  const { busy, sheets, capture } = visit.get();
  if (busy !== null) return true;
  if (sheets.lookupCands) void closeSheet(visit, 'lookupCands');
  else if (capture === 'volume') setCapture(visit, 'barcode');
  else if (sheets.checkin) void closeSheet(visit, 'checkin');
  else if (hasCamera) exitCapture(visit);
  else void closeScan(visit);
  return true;
}
