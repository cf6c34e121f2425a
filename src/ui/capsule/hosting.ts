/** Whether the page's capsule stands on the screen. */
interface Hosting {
  phase: 'gone' | 'shown' | 'leaving' | 'fading';
  /**
   * Set when a sheet opens over the capsule. If the sheet has a capsule of its own, the page's
   * capsule comes back looking like that one, and changes from there.
   */
  covered: boolean;
  /** How often the capsule has appeared. Each time, a fresh one is mounted. */
  turn: number;
}

export const NOT_HOSTED: Hosting = { phase: 'gone', covered: false, turn: 0 };

/** The next state. It is the same object when nothing changes. */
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

/** The leaving capsule has deleted its text, or has taken too long over it: now the pill fades. */
export const startFading = (now: Hosting): Hosting =>
  now.phase === 'leaving' ? { ...now, phase: 'fading' } : now;

export const endFading = (now: Hosting): Hosting =>
  now.phase === 'fading' ? { ...now, phase: 'gone' } : now;
