import { getMyAccess, useMyAccess } from '@/api/access';
import { useLoad } from '@/lib/use-load';

/**
 * Whether the user may take books off the shelf; `undefined` until that is known. It turns false at
 * once if the right is taken away while the page is open.
 */
export function useMayTidy(): boolean | undefined {
  const { pending, perms } = useMyAccess();
  const looked = useLoad(() => getMyAccess().catch(() => null));
  return looked.data === undefined ? undefined : !pending && perms.inventory;
}
