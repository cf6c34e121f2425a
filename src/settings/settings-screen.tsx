import { useIsGuest } from '@/api/guest';
import { UnbuiltScreen } from '@/ui/unbuilt-screen';

import { SignOutRow } from './sign-out-row';

export function SettingsScreen() {
  const isGuest = useIsGuest();
  return <UnbuiltScreen>{!isGuest && <SignOutRow />}</UnbuiltScreen>;
}
