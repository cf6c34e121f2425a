import 'tsx/cjs'; // Lets this file import others that are TypeScript, too.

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

/**
 * Android's rules for connections, which also accept certificates that the phone's owner has
 * installed, perhaps for a service at home.
 */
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
 * Says which services the app may reach by plain http. A build that names its service allows only
 * that one, if its address begins with http:. Other builds allow any address, since the user types
 * one. So do builds for developers, which need the bundler.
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

/**
 * The library for notifications also asks for the right to get them from a server. This app doesn't
 * need that: all its notifications come from the phone itself.
 */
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
        // Links to shared books open the app. Those of invitations open the web site.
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
