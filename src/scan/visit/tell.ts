import { ask, type DialogButton } from '@/platform/dialog';
import { feelLightImpact } from '@/platform/haptics';
import { randomUuid } from '@/platform/random';
import { currentStrings } from '@/strings';

import { type Visit } from './visit';

const POP_MS = 1500;
const MOST_POPS = 6;

/** Asks in a system alert; nothing is scanned meanwhile. */
export async function askGuarded<Answer extends string>(
  visit: Visit,
  title: string,
  text: string,
  buttons?: DialogButton<Answer>[],
): Promise<Answer | null> {
  visit.isAsking = true;
  const ok = [{ label: currentStrings().common.ok, answer: 'ok' as Answer }];
  return ask({ title, text, buttons: buttons ?? ok }).finally(() => (visit.isAsking = false));
}

/** Lets a bubble rise for a book that has come onto the shelf. */
export function celebrateAdd(visit: Visit, title: string): void {
  feelLightImpact();
  const pop = { id: randomUuid(), title, dx: Math.round((Math.random() - 0.5) * 130) };
  visit.put({ pops: [...visit.get().pops, pop].slice(-MOST_POPS) });
  const leave = () => visit.put({ pops: visit.get().pops.filter((other) => other !== pop) });
  setTimeout(leave, POP_MS);
}
