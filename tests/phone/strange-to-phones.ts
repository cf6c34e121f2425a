import { StyleSheet, type ViewStyle } from 'react-native';
import { type ReactTestInstance } from 'react-test-renderer';

const { default: STYLES } = jest.requireActual<{ default: object }>(
  'react-native/Libraries/Components/View/ReactNativeStyleAttributes',
);
const BROWSER_VALUE = /^(fixed|sticky|inherit)$|(calc|var|env)\(|\d(px|r?em|v[wh])$/;

/** The widest margin of a sheet. A row may run on across it, to the sheet's edge. */
const SHEET_MARGIN = 24;

/** The styles of a view and of all views around it. */
const stylesAround = (view: ReactTestInstance | null): ViewStyle[] =>
  view ? [StyleSheet.flatten(view.props.style) ?? {}, ...stylesAround(view.parent)] : [];

/** On Android, a finger can't scroll a row where it reaches out of the views around it. */
function leavesColumn(row: ReactTestInstance): boolean {
  const styles = stylesAround(row);
  const runsOn = styles.some(
    ({ marginHorizontal, marginRight = marginHorizontal }) => Number(marginRight) < -SHEET_MARGIN,
  );
  return runsOn && styles.some(({ maxWidth }) => maxWidth);
}

/** Finds what only works in browsers: text outside a `Text`, and styles that phones lack. */
export function strangeToPhones(drawn: ReactTestInstance): string[] {
  const found = new Set<string>();
  drawn.findAll((view) => {
    const { type, props, children } = view;
    if (typeof type !== 'string') return false;
    for (const child of children) {
      if (typeof child === 'string' && !type.endsWith('Text')) found.add(`${type}: ${child}`);
    }
    for (const [name, value] of Object.entries(StyleSheet.flatten(props.style) ?? {})) {
      if (!(name in STYLES) || BROWSER_VALUE.test(String(value)))
        found.add(`${type}: ${name} ${value}`);
    }
    if (props.horizontal && leavesColumn(view)) found.add('A row leaves its column');
    return false;
  });
  return [...found];
}
