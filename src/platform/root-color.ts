import { setBackgroundColorAsync } from 'expo-system-ui';

/** What shows behind the app's pages, such as while the phone turns. */
export const setRootColor = (color: string): void =>
  void setBackgroundColorAsync(color).catch(() => undefined);
