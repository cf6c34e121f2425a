module.exports = function (api) {
  const isWeb = api.caller((caller) => caller?.platform === 'web');
  if (!isWeb) {
    return {
      presets: ['babel-preset-expo'],
      // The app is built with the React compiler, so the tests run what that makes of the code.
      env: { test: { plugins: ['babel-plugin-react-compiler'] } },
    };
  }
  return {
    presets: [
      // Safari 15 fails at some fields of classes. This comes after the types are gone, since presets
      // run from the last to the first.
      { plugins: [['@babel/plugin-transform-class-properties', { loose: true }]] },
      ['babel-preset-expo', { worklets: false }],
    ],
    // Only phones need the code of animations a second time, as text for another thread.
    plugins: [['react-native-worklets/plugin', { omitNativeOnlyData: true }]],
  };
};
