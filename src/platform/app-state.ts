import { AppState } from 'react-native';

/** Whether the app is in front; in the browser, whether its tab is. */
export const isAppActive = (): boolean => AppState.currentState === 'active';

export function onAppActive(listener: (active: boolean) => void): () => void {
  const subscription = AppState.addEventListener('change', (state) => listener(state === 'active'));
  return () => subscription.remove();
}
