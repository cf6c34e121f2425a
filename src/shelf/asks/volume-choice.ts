import { type SetVolumeState } from '@/store/sets';

export interface ChoiceHints {
  /** Ticks all volumes that have never been on the family's shelf. */
  preselectRest?: boolean;
  /** The volume that the question is about. */
  focusId?: string | null;
}

/** What is ticked before the user touches anything. */
export function firstChoice(
  volumes: SetVolumeState[],
  { preselectRest, focusId }: ChoiceHints,
): ReadonlySet<string> {
  const hasSome = volumes.some(({ state }) => state === 'live');
  const isLikely = ({ state }: SetVolumeState) => {
    if (preselectRest) return state === 'none';
    return !focusId && !hasSome && state !== 'removed';
  };
  const ids = volumes.filter(
    (volume) => volume.state !== 'live' && (isLikely(volume) || volume.book.id === focusId),
  );
  return new Set(ids.map(({ book }) => book.id));
}

export interface VolumeChoice {
  /** How many are on the shelf already. */
  live: number;
  choosable: string[];
  /** In the order of the set. */
  chosen: string[];
  all: boolean;
  /** Whether the family has all of the set once the chosen volumes are on the shelf. */
  whole: boolean;
}

export function volumeChoice(
  volumes: SetVolumeState[],
  picked: ReadonlySet<string>,
  isComplete: boolean,
): VolumeChoice {
  const choosable = volumes.filter(({ state }) => state !== 'live').map(({ book }) => book.id);
  const chosen = choosable.filter((id) => picked.has(id));
  const all = choosable.length > 0 && chosen.length === choosable.length;
  const live = volumes.length - choosable.length;
  return { live, choosable, chosen, all, whole: isComplete && all };
}
