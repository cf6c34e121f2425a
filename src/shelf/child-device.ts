import { getMyAccess } from '@/api/access';

/** Whether this is a child's own phone. If that can't be found out, it counts as a grown-up's. */
export const isChildDevice = (): Promise<boolean> =>
  getMyAccess().then(
    ({ isChild }) => isChild,
    () => false,
  );
