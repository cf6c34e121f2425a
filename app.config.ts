import 'tsx/cjs'; // The settings below are TypeScript too.

import { type ConfigContext, type ExpoConfig } from 'expo/config';
import { AndroidConfig, withAndroidManifest, withEntitlementsPlist } from 'expo/config-plugins';

import { SPLASH } from './src/constants/share-colors';
import { isCN } from './src/constants/edition';
import { SITE_URL } from './src/constants/site';

const { host } = new URL(SITE_URL);
const images = isCN ? './assets/images/cn' : './assets/images';
const splash = `${images}/splash-icon.png`;

/** Android refuses addresses without a certificate, which a family's own service at home has none of. */
const allowPlainHttp = (config: ExpoConfig): ExpoConfig =>
  withAndroidManifest(config, (mod) => {
    const app = AndroidConfig.Manifest.getMainApplicationOrThrow(mod.modResults);
    app.$['android:usesCleartextTraffic'] = 'true';
    return mod;
  });

/** The library for notifications asks for those of a server too; all of ours come from the phone. */
const withoutPush = (config: ExpoConfig): ExpoConfig =>
  withEntitlementsPlist(config, (mod) => {
    delete mod.modResults['aps-environment'];
    return mod;
  });

/** What the builds get beyond `app.json`: it depends on the edition and its web site. */
const ofEdition = ({ config }: ConfigContext): ExpoConfig => ({
  ...(config as ExpoConfig),
  icon: `${images}/icon.png`,
  web: { ...config.web, favicon: `${images}/favicon.png` },
  ios: { ...config.ios, associatedDomains: [`applinks:${host}`] },
  android: {
    ...config.android,
    adaptiveIcon: {
      foregroundImage: `${images}/adaptive-icon.png`,
      monochromeImage: './assets/images/adaptive-icon-plain.png',
      backgroundColor: isCN ? '#FBE5D1' : '#F8E3C0',
    },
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

/** Without an address of its own the build asks for one. */
export default (context: ConfigContext): ExpoConfig => {
  const config = withoutPush(ofEdition(context));
  return process.env.EXPO_PUBLIC_API_URL ? config : allowPlainHttp(config);
};
