import { getMyAccess } from '@/api/access';

/** Whether this is a child's own phone; when nobody knows, it is a grown-up's. */
export const isChildDevice = (): Promise<boolean> =>
  getMyAccess().then(
    ({ isChild }) => isChild,
    () => false,
  );
