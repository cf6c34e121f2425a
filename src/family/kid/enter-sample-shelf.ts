import { router } from 'expo-router';

import { enterGuest } from '@/api/guest-entry';
import { resetTo } from '@/ui/navigation';

import { confirmLoss } from '../confirm-scope-change';

/** False when the visitor would rather keep what the phone holds: signing out has promised that. */
export async function enterSampleShelf(): Promise<boolean> {
  if ((await confirmLoss()) === 'refused') return false;
  await enterGuest();
  resetTo(router, '/(tabs)');
  return true;
}
