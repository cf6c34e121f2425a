import { handOff } from '../visit/hand-off';
import { removeShot } from '../visit/queue';
import { type ScanShot } from '../visit/shot';
import { type Visit } from '../visit/visit';

/**
 * The user has chosen what a photo shows. Its card goes, and comes back with its result when the
 * choice could not be carried out.
 */
export async function settling(
  visit: Visit,
  shot: ScanShot | null,
  act: () => Promise<boolean>,
): Promise<void> {
  removeShot(visit, shot?.id ?? null);
  if ((await act()) || !shot) return;
  if (visit.closing) await handOff(visit, shot).catch(() => undefined);
  else visit.put({ shots: [...visit.get().shots, shot] });
}
