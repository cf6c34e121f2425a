import { router } from 'expo-router';

import { enterGuest } from '@/api/guest-entry';
import { resetTo } from '@/ui/navigation';

/** False if the visitor would rather keep the data on the phone, which the sample would replace. */
export async function enterSampleShelf(): Promise<boolean> {
  if (!(await enterGuest())) return false;
  resetTo(router, '/(tabs)');
  return true;
}
