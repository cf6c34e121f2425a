import { type Href, router } from 'expo-router';

/**
 * Goes back to where the user came from. If there is no way back, it opens `above`, the page to
 * which this one belongs.
 */
export const leavePageOr = (above: string): void =>
  router.canGoBack() ? router.back() : router.replace(above as Href);

export const leavePage = (): void => leavePageOr('/(tabs)');
