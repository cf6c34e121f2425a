import { type Href, router } from 'expo-router';

/** Back to where the user came from, or to the page that stands above this one. */
export const leavePageOr = (above: string): void =>
  router.canGoBack() ? router.back() : router.replace(above as Href);

export const leavePage = (): void => leavePageOr('/(tabs)');
