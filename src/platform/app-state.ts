import { AppState } from 'react-native';

import { lookAtTimeZone } from './time-zone';

// When the phone has travelled to another time zone, this notices it before any other listener
// runs. So they all get the right day.
AppState.addEventListener('change', (state) => state === 'active' && lookAtTimeZone());

/** Whether the app is in front; in the browser, whether its tab is. */
export const isAppActive = (): boolean => AppState.currentState === 'active';

export function onAppActive(listener: (active: boolean) => void): () => void {
  const subscription = AppState.addEventListener('change', (state) => listener(state === 'active'));
  return () => subscription.remove();
}
