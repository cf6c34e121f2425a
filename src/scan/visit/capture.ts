import { type Capture } from './state';
import { type Visit } from './visit';

/** What the next cover photo was meant for until now is forgotten. */
export function setCapture(visit: Visit, capture: Capture): void {
  const placeholder = visit.isRetireOpen ? visit.retire : null;
  visit.put({ capture, placeholder, notThis: null, notThisTitle: null });
}
