/** Whether the page's capsule stands on the screen. */
export interface Hosting {
  phase: 'gone' | 'shown' | 'leaving' | 'fading';
  /** Gone because a sheet opened: it takes its look back from there. */
  covered: boolean;
  /** Counts the times that it came. */
  turn: number;
}

export const NOT_HOSTED: Hosting = { phase: 'gone', covered: false, turn: 0 };

/** The same object when nothing changes. */
export function nextHosting(
  now: Hosting,
  { wanted, overlays }: { wanted: boolean; overlays: number },
): Hosting {
  if (wanted) {
    if (now.phase === 'shown') return now;
    if (now.phase === 'gone') return { ...now, phase: 'shown', turn: now.turn + 1 };
    return { ...now, phase: 'shown' };
  }
  if (overlays > 0) {
    return now.phase === 'gone' ? now : { ...now, phase: 'gone', covered: true };
  }
  if (now.phase === 'shown') return { ...now, phase: 'leaving', covered: false };
  return now.covered ? { ...now, covered: false } : now;
}

/** Its text is deleted: now the pill itself goes. */
export const startFading = (now: Hosting): Hosting =>
  now.phase === 'leaving' ? { ...now, phase: 'fading' } : now;

export const endFading = (now: Hosting): Hosting =>
  now.phase === 'fading' ? { ...now, phase: 'gone' } : now;
