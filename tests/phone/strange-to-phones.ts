import { StyleSheet } from 'react-native';
import { type ReactTestInstance } from 'react-test-renderer';

const { default: STYLES } = jest.requireActual<{ default: object }>(
  'react-native/Libraries/Components/View/ReactNativeStyleAttributes',
);
const BROWSER_VALUE = /^(fixed|sticky|inherit)$|(calc|var|env)\(|\d(px|r?em|v[wh])$/;

/** Finds what only works in browsers: text outside a `Text`, and styles that phones lack. */
export function strangeToPhones(drawn: ReactTestInstance): string[] {
  const found = new Set<string>();
  drawn.findAll(({ type, props, children }) => {
    if (typeof type !== 'string') return false;
    for (const child of children) {
      if (typeof child === 'string' && !type.endsWith('Text')) found.add(`${type}: ${child}`);
    }
    for (const [name, value] of Object.entries(StyleSheet.flatten(props.style) ?? {})) {
      if (!(name in STYLES) || BROWSER_VALUE.test(String(value)))
        found.add(`${type}: ${name} ${value}`);
    }
    return false;
  });
  return [...found];
}
