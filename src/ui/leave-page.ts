import { type Href, router } from 'expo-router';

/** Back to where the user came from, or to the tabs. */
export const leavePage = (): void =>
  router.canGoBack() ? router.back() : router.replace('/(tabs)' as Href);
