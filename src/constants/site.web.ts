/** Links lead to where this page came from, also behind a proxy, unless the build names another site. */
export const SITE_URL = (process.env.EXPO_PUBLIC_SITE_URL || window.location.origin).replace(
  /\/+$/,
  '',
);
