const { getDefaultConfig } = require('expo/metro-config');

const apiProxy = require('./scripts/api-proxy');

const config = getDefaultConfig(__dirname);

// The browser's SQLite and barcode reader are WebAssembly files that travel with the app.
config.resolver.assetExts.push('wasm');

if (process.env.SERVICE_URL) config.server.enhanceMiddleware = apiProxy(process.env.SERVICE_URL);

module.exports = config;
