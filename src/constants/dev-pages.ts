/** Pages for developers: in the builds that tests and `npm run look` make, never in a release. */
export const HAS_DEV_PAGES = process.env.EXPO_PUBLIC_DEV_PAGES === '1';
