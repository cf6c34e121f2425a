import { router } from 'expo-router';

import { enterGuest } from '@/api/guest-entry';
import { resetTo } from '@/ui/navigation';

/** False when the visitor would rather keep what the phone holds. */
export async function enterSampleShelf(): Promise<boolean> {
  if (!(await enterGuest())) return false;
  resetTo(router, '/(tabs)');
  return true;
}
