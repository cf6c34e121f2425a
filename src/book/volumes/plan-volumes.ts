import { type AwayReason } from '@/store/away';
import { type LocationChain } from '@/store/location-tree';
import { type VolumeReadState } from '@/store/reading-stats';

/** A volume in the lists of a set, which keep the order of the set. */
export interface VolumeItem {
  id: string;
  title: string;
  no: number | null;
  /** Not on the family's shelf. */
  missing: boolean;
  away: AwayReason | null;
  /** Nothing is known of the volume yet but its number in the set. */
  placeholder?: boolean;
  pages?: number | null;
  /** The volume's own place, if it doesn't stand with the set. */
  place?: LocationChain;
}

export type VolumeStats = ReadonlyMap<string, VolumeReadState>;

/** A list with more volumes than this is folded… */
const FOLD_OVER = 6;
/** …and then shows only this many, those that matter most at the moment. */
const SHOWN = 4;

const rotate = <T>(items: T[], start: number): T[] => [
  ...items.slice(start),
  ...items.slice(0, start),
];

export function planSetVolumes(items: VolumeItem[], stats: VolumeStats) {
  const isRead = ({ id }: VolumeItem) => stats.has(id);
  const lastRead = (item: VolumeItem) => stats.get(item.id)?.last ?? '';
  const newestFirst = (some: VolumeItem[]) =>
    [...some].sort((a, b) => Number(lastRead(a) < lastRead(b)) - Number(lastRead(a) > lastRead(b)));

  /** Somebody has begun the volume and stopped before its last page. */
  const inProgress = (item: VolumeItem): boolean => {
    const state = stats.get(item.id);
    if (!state || state.page === null || state.finished) return false;
    return !item.pages || state.page < item.pages;
  };

  const read = items.filter(isRead);
  const [latest] = newestFirst(read);
  const following = latest ? rotate(items, items.indexOf(latest) + 1) : items;
  const next = following.find((item) => !item.missing && !isRead(item)) ?? null;

  const isFolded = items.length > FOLD_OVER;
  const preview = () => {
    const wanted = [
      ...newestFirst(items.filter(inProgress)),
      ...(next ? [next] : []),
      ...items.filter((item) => item.missing || item.place !== undefined),
      ...newestFirst(read),
      ...rotate(items, next ? items.indexOf(next) + 1 : 1),
    ];
    const shown = new Set([...new Set(wanted)].slice(0, SHOWN));
    return items.filter((item) => shown.has(item));
  };

  return {
    folded: isFolded,
    readCount: read.length,
    awayCount: items.filter(({ missing }) => missing).length,
    next,
    preview: isFolded ? preview() : items,
    inProgress,
    /** Prefers unread volumes that are at home, then other unread ones, then any. */
    randomPick(): string | null {
      const known = items.filter(({ placeholder }) => !placeholder);
      const unread = known.filter((item) => !isRead(item));
      const here = unread.filter(({ missing }) => !missing);
      const from = [here, unread, known].find(({ length }) => length > 0) ?? [];
      return from[Math.floor(Math.random() * from.length)]?.id ?? null;
    },
  };
}
