/** The web site that shared links lead to, without a trailing slash. */
export const SITE_URL = (process.env.EXPO_PUBLIC_SITE_URL ?? 'https://wrenfold.example').replace(
  /\/+$/,
  '',
);
