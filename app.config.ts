import 'tsx/cjs'; // The settings below are TypeScript too.

import { type ConfigContext, type ExpoConfig } from 'expo/config';

import { SPLASH } from './src/constants/share-colors';
import { isCN } from './src/constants/edition';
import { SITE_URL } from './src/constants/site';

const { host } = new URL(SITE_URL);
const splash = isCN ? './assets/images/cn/splash-icon.png' : './assets/images/splash-icon.png';

/** What the phones' own projects get beyond `app.json`: it depends on the edition and its web site. */
export default ({ config }: ConfigContext): ExpoConfig => ({
  ...(config as ExpoConfig),
  ios: { ...config.ios, associatedDomains: [`applinks:${host}`] },
  android: {
    ...config.android,
    intentFilters: [
      ...(config.android?.intentFilters ?? []),
      {
        action: 'VIEW',
        autoVerify: true,
        category: ['BROWSABLE', 'DEFAULT'],
        // Shared books; invitations are read on the web site.
        data: [{ scheme: 'https', host, path: '/b' }, { path: '/app' }, { pathPrefix: '/app/' }],
      },
    ],
  },
  plugins: [
    ...(config.plugins ?? []),
    [
      'expo-splash-screen',
      {
        image: splash,
        imageWidth: SPLASH.size,
        backgroundColor: SPLASH.bg ?? '#F8F4EC',
        dark: { image: splash, backgroundColor: SPLASH.bg ?? '#0F0B07' },
      },
    ],
  ],
});
