import { getMyAccess, useMyAccess } from '@/api/access';
import { useLoad } from '@/lib/use-load';

/** Whether books may be taken off the shelf, also while somebody is at it; `undefined` until it is known. */
export function useMayTidy(): boolean | undefined {
  const { pending, perms } = useMyAccess();
  const looked = useLoad(() => getMyAccess().catch(() => null));
  return looked.data === undefined ? undefined : !pending && perms.inventory;
}
