/** The library's own stand-in for tests, and the functions for CSS-like motion that it lacks. */
module.exports = {
  ...require('../../node_modules/react-native-reanimated/mock'),
  css: { keyframes: (frames) => frames },
  cubicBezier: () => 'ease',
  linear: () => 'linear',
  useReducedMotion: () => false,
};
