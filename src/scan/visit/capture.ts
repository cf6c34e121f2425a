import { type Capture } from './state';
import { type Visit } from './visit';

/**
 * Points the camera at something else. The next cover photo is then not meant to identify or
 * correct an earlier book, unless the page was opened to identify one.
 */
export function setCapture(visit: Visit, capture: Capture): void {
  const placeholder = visit.isRetireOpen ? visit.retire : null;
  visit.put({ capture, placeholder, notThis: null, notThisTitle: null });
}
