import { GOAL_PRESETS, SCHOOL_GOAL_LEGACY_LIST, SCHOOL_GOAL_PRESETS } from '@/constants/goals';

/** How many focuses can be chosen at most. */
const MOST = 3;

/** Presets that look for what only evaluations say of books. Without these, they do nothing. */
const NEEDS_EVALUATIONS = [...GOAL_PRESETS, '试试新题材'];

/** Which reading focuses there are to choose from, for the kind of plan that the child has. */
export function focusChoice(stored: readonly string[], solo: boolean, evaluates = true) {
  const presets = (solo ? SCHOOL_GOAL_PRESETS : GOAL_PRESETS).filter(
    (focus) => evaluates || !NEEDS_EVALUATIONS.includes(focus),
  );
  const isHidden = (focus: string) =>
    focus === SCHOOL_GOAL_LEGACY_LIST || (!solo && SCHOOL_GOAL_PRESETS.includes(focus));
  const counted = stored.filter((focus) => !isHidden(focus));
  return {
    offered: [...presets, ...counted.filter((focus) => !presets.includes(focus))],
    isFull: counted.length >= MOST,
  };
}

/** Adds a typed focus at the end; null when it is empty, there already, or one too many. */
export function withCustom(stored: readonly string[], typed: string, solo: boolean) {
  const focus = typed.trim();
  if (!focus || stored.includes(focus) || focusChoice(stored, solo).isFull) return null;
  return [...stored, focus];
}
