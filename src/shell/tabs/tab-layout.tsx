import { useSignedIn } from '@/api/signed-in';
import { HomeDecorHost } from '@/home/decor/host';
import { useStrings } from '@/ui/use-strings';

import { HeaderOverlay } from './header-overlay';
import { TABS } from './tab-list';
import { Tabs } from './tab-navigator';

/** The four tabs side by side, and what lies over all of them. */
export function TabLayout() {
  const { tabs } = useStrings();
  if (!useSignedIn()) return null;
  return (
    <HomeDecorHost>
      <Tabs>
        {TABS.map(({ name, label }) => (
          <Tabs.Screen key={name} name={name} options={{ title: tabs[label] }} />
        ))}
      </Tabs>
      <HeaderOverlay />
    </HomeDecorHost>
  );
}
