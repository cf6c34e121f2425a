import { AppState } from 'react-native';

import { lookAtTimeZone } from './time-zone';

// Asked for before all others, so that they find the right day when they hear of it.
AppState.addEventListener('change', (state) => state === 'active' && lookAtTimeZone());

/** Whether the app is in front; in the browser, whether its tab is. */
export const isAppActive = (): boolean => AppState.currentState === 'active';

export function onAppActive(listener: (active: boolean) => void): () => void {
  const subscription = AppState.addEventListener('change', (state) => listener(state === 'active'));
  return () => subscription.remove();
}
