const { createElement, useState } = require('react');
const { StyleSheet } = require('react-native');
const library = require('./reanimated-mock');

const animated = new WeakSet();
const isMotion = ([name]) => /^(animation|transition)/.test(name);

/** As on a phone: what an animated style has set stays on its view, even once the style is gone. */
const createAnimatedComponent = (Component) =>
  function Animated({ style, ...props }) {
    const [kept] = useState({});
    Object.assign(kept, ...[style].flat(Infinity).filter((one) => animated.has(one)));
    const still = Object.entries(StyleSheet.flatten(style) ?? {}).filter((one) => !isMotion(one));
    return createElement(Component, { ...props, style: { ...Object.fromEntries(still), ...kept } });
  };

module.exports = {
  ...library,
  default: {
    ...library.default,
    View: createAnimatedComponent(library.default.View),
    createAnimatedComponent,
  },
  // The library's stand-in makes a new value at each drawing. A page that stays busy would then be
  // drawn again without end.
  useSharedValue(first) {
    const [value] = useState(() => library.useSharedValue(first));
    return value;
  },
  useAnimatedStyle(describe) {
    const style = describe();
    animated.add(style);
    return style;
  },
};
