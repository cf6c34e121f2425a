import { usePathname } from 'expo-router';
import { useEffect, useState } from 'react';

import { useHandler } from '@/lib/use-handler';

/**
 * Closes something that lies over all pages when a notification or link opens another page, which
 * would come up behind it.
 */
export function useGiveWay(isOpen: boolean, close: () => void): void {
  const path = usePathname();
  const [openedOn, setOpenedOn] = useState(path);
  if (!isOpen && path !== openedOn) setOpenedOn(path);

  const isInTheWay = isOpen && path !== openedOn;
  const giveWay = useHandler(close);
  useEffect(() => {
    if (isInTheWay) giveWay();
  }, [isInTheWay, giveWay]);
}
