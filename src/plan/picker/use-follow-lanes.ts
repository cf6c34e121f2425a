import { useEffect, useState } from 'react';

import { loadListLanes } from '../lanes/load-lanes';
import { type ListLane } from '../lanes/list-lane';

/** The lanes of the lists that a child follows, by list id. Loaded while `wanted` is true. */
export function useFollowLanes(
  childId: string | null,
  followed: readonly string[],
  reloadKey: number,
  wanted: boolean,
): ReadonlyMap<string, ListLane> {
  const [lanes, setLanes] = useState<ReadonlyMap<string, ListLane>>(new Map());
  const follows = followed.join('|');
  useEffect(() => {
    if (!wanted) return;
    let newest = true;
    loadListLanes(childId).then(
      (loaded) => newest && setLanes(new Map(loaded.map((lane) => [lane.list.id, lane]))),
      // After a failure, the lanes that were loaded before stay.
      (error) => console.warn('[plan]', error),
    );
    return () => {
      newest = false;
    };
  }, [childId, follows, reloadKey, wanted]);
  return lanes;
}
