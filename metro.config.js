const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// The browser's SQLite and barcode reader are WebAssembly files that travel with the app.
config.resolver.assetExts.push('wasm');

module.exports = config;
