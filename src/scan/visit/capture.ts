import { type Capture } from './state';
import { type Visit } from './visit';

/** Back at the barcodes, what the next cover photo was meant for is forgotten. */
export function setCapture(visit: Visit, capture: Capture): void {
  if (capture !== 'barcode') {
    visit.put({ capture });
    return;
  }
  const placeholder = visit.isRetireOpen ? visit.retire : null;
  visit.put({ capture, placeholder, notThis: null, notThisTitle: null });
}
