import 'tsx/cjs'; // The settings below are TypeScript too.

import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

import { type ConfigContext, type ExpoConfig } from 'expo/config';
import {
  AndroidConfig,
  withAndroidManifest,
  withDangerousMod,
  withEntitlementsPlist,
} from 'expo/config-plugins';

import { SPLASH } from './src/constants/share-colors';
import { isCN } from './src/constants/edition';
import { SITE_URL } from './src/constants/site';

const { host } = new URL(SITE_URL);
const images = isCN ? './assets/images/cn' : './assets/images';
const splash = `${images}/splash-icon.png`;

/** The owner of a phone may have installed the certificate of a service at home. */
const networkSecurity = (isPlainAllowed: boolean, exception = ''): string =>
  `<network-security-config>
  <base-config cleartextTrafficPermitted="${isPlainAllowed}">
    <trust-anchors>
      <certificates src="system"/>
      <certificates src="user"/>
    </trust-anchors>
  </base-config>${exception}
</network-security-config>
`;

/**
 * Plain http is for the service that the build names. A build without an address asks for one, which may
 * be any, and while developing the bundler has one too.
 */
function networkSecurityOfBuilds(address = process.env.EXPO_PUBLIC_API_URL) {
  const { protocol, hostname } = address ? new URL(address) : {};
  const plainHost = `
  <domain-config cleartextTrafficPermitted="true">
    <domain>${hostname}</domain>
  </domain-config>`;
  return {
    main: networkSecurity(!address, protocol === 'http:' ? plainHost : ''),
    debug: networkSecurity(true),
    debugOptimized: networkSecurity(true),
  };
}

/** By itself, Android refuses both plain http and certificates that somebody has installed. */
const withServiceAtHome = (config: ExpoConfig): ExpoConfig => {
  const named = withAndroidManifest(config, (mod) => {
    const app = AndroidConfig.Manifest.getMainApplicationOrThrow(mod.modResults);
    app.$['android:networkSecurityConfig'] = '@xml/network_security_config';
    return mod;
  });
  return withDangerousMod(named, [
    'android',
    (mod) => {
      for (const [build, text] of Object.entries(networkSecurityOfBuilds())) {
        const folder = join(mod.modRequest.platformProjectRoot, 'app/src', build, 'res/xml');
        mkdirSync(folder, { recursive: true });
        writeFileSync(join(folder, 'network_security_config.xml'), text);
      }
      return mod;
    },
  ]);
};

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

export default (context: ConfigContext): ExpoConfig =>
  withServiceAtHome(withoutPush(ofEdition(context)));
