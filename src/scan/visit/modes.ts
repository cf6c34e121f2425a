import { type ScanMode } from '@/jobs/scan-drafts';
import { getAskLocation } from '@/places/ask-location';
import { feelSelection } from '@/platform/haptics';

import { mayScanIn, offeredModes, rememberMode } from './params';
import { type VisitAccess } from './state';
import { type Visit } from './visit';

/** Stocking the shelf begins with the question where the books go. */
export async function askPlaceOnce(visit: Visit): Promise<void> {
  if (visit.get().mode !== 'inventory' || visit.hasAskedPlace) return;
  visit.hasAskedPlace = true;
  if ((await getAskLocation()) && !visit.closing) visit.put({ placePrompt: 'loc' });
}

export function setMode(visit: Visit, mode: ScanMode): void {
  if (mode === visit.get().mode) return;
  visit.put({ mode });
  rememberMode(mode).catch(() => undefined);
  void askPlaceOnce(visit);
}

/** Changes to the neighbouring mode after a swipe, if there is one. */
export function stepMode(visit: Visit, step: 1 | -1): void {
  const { access, mode } = visit.get();
  const modes = offeredModes(access);
  const next = modes[modes.indexOf(mode) + step];
  if (!next) return;
  feelSelection();
  setMode(visit, next);
}

/**
 * Takes over the user's rights, which a sync may change. Without the right to the current mode, the
 * page changes to looking books up.
 */
export function followAccess(visit: Visit, access: VisitAccess): void {
  visit.put({ access });
  if (!mayScanIn(visit.get().mode, access)) setMode(visit, 'read');
}
