import { router } from 'expo-router';
import { useState } from 'react';

import { yieldNotices } from '@/capsule';
import { useSwipeTabs } from '@/ui/swipes';

import { SUB_TABS, type SubTab } from '../facts/facts';
import { type Pane } from './use-pane';

/** Which of the four lists is in front; a sideways swipe goes on to the next, and then to the plan. */
export function useSubTabs(pane: Pane, beforeMove: () => void) {
  const [subTab, setSubTab] = useState<SubTab>('shelf');
  const at = SUB_TABS.indexOf(subTab);
  const show = (tab: SubTab) => {
    beforeMove();
    setSubTab(tab);
  };
  const swipes = useSwipeTabs({
    enabled: () => pane.position.get() === 1,
    onPrev() {
      if (at > 0) show(SUB_TABS[at - 1]);
    },
    onNext() {
      if (at + 1 < SUB_TABS.length) return show(SUB_TABS[at + 1]);
      beforeMove();
      yieldNotices();
      router.navigate('/(tabs)/plan');
    },
  });
  return { subTab, show, swipes };
}
