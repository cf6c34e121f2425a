import { type Capture } from './state';
import { type Visit } from './visit';

/**
 * Points the camera at something else. The book that the next cover photo was to name or to replace
 * is forgotten, unless the page was opened to name that one.
 */
export function setCapture(visit: Visit, capture: Capture): void {
  const placeholder = visit.isRetireOpen ? visit.retire : null;
  visit.put({ capture, placeholder, notThis: null, notThisTitle: null });
}
