/** The library's own stand-in for tests lacks what describes a motion to the platform. */
module.exports = {
  ...require('react-native-reanimated/mock'),
  css: { keyframes: (frames) => frames },
  cubicBezier: () => 'ease',
  linear: () => 'linear',
  useReducedMotion: () => false,
};
