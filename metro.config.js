const { getDefaultConfig } = require('expo/metro-config');

const apiProxy = require('./scripts/api-proxy');

const SQLITE_FILES = `${__dirname}/src/platform/sqlite-files.web.ts`;

const config = getDefaultConfig(__dirname);

// The browser's SQLite and barcode reader are WebAssembly files that travel with the app.
config.resolver.assetExts.push('wasm');

// The bundler writes these settings into the code that it caches. With other settings, it must not
// use that code again.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
config.cacheVersion = JSON.stringify([config.cacheVersion, settings.sort()]);

// In browsers, SQLite gets its files through a module that also copes with older browsers.
config.resolver.resolveRequest = (context, name, platform) => {
  const isFiles = name === './wa-sqlite/AccessHandlePoolVFS';
  return context.resolveRequest(context, isFiles ? SQLITE_FILES : name, platform);
};

if (process.env.SERVICE_URL) config.server.enhanceMiddleware = apiProxy(process.env.SERVICE_URL);

module.exports = config;
