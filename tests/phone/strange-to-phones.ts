import { StyleSheet } from 'react-native';
import { type ReactTestInstance as Drawn } from 'react-test-renderer';

import { BottomSheet } from '@/ui/bottom-sheet';

const { default: STYLES } = jest.requireActual<{ default: object }>(
  'react-native/Libraries/Components/View/ReactNativeStyleAttributes',
);
const BROWSER_VALUE = /^(fixed|sticky|inherit)$|(calc|var|env)\(|\d(px|r?em|v[wh])$/;

const isNative = ({ type }: Drawn) => typeof type === 'string';
const styleOf = ({ props }: Drawn): Record<string, unknown> =>
  StyleSheet.flatten(props.style) ?? {};

/** The native views directly inside a view. */
const viewsIn = (view: Drawn): Drawn[] =>
  view.children.flatMap((child) => {
    if (typeof child === 'string') return [];
    return isNative(child) ? child : viewsIn(child);
  });

/** Text outside a `Text`, and styles that phones lack. */
function* onlyInBrowsers(view: Drawn) {
  for (const child of view.children) {
    if (typeof child === 'string' && !String(view.type).endsWith('Text')) yield child;
  }
  for (const [name, value] of Object.entries(styleOf(view))) {
    if (!(name in STYLES) || BROWSER_VALUE.test(String(value))) yield `${name} ${value}`;
  }
}

/**
 * If just one view of a row can grow or shrink, and it does both, phones squeeze it into the room
 * beside the others, and the row never wraps.
 */
function* neverWraps(row: Drawn) {
  if (styleOf(row).flexWrap !== 'wrap') return;
  const styles = viewsIn(row)
    .map(styleOf)
    .filter(({ position }) => position !== 'absolute');
  const [first, ...others] = styles.filter((s) => s.flex || s.flexGrow || s.flexShrink);
  if (styles.length > 1 && others.length === 0 && first?.flexGrow && first.flexShrink)
    yield 'a row never wraps';
}

/** Phones take the percentages of an absolute view from its parent's size without the padding. */
function* leavesOutPadding(parent: Drawn) {
  if (!Object.entries(styleOf(parent)).some(([name, by]) => by && /^padding/.test(name))) return;
  for (const style of viewsIn(parent).map(styleOf)) {
    for (const [name, value] of Object.entries(style)) {
      if (style.position === 'absolute' && /%$/.test(String(value)))
        yield `${name} ${value} leaves out the padding`;
    }
  }
}

/** The widest margin of a sheet. Rows may run on across it, to the sheet's edge. */
const SHEET_MARGIN = 24;

/** On Android, a finger can't scroll a row where it reaches out of the views around it. */
function* leavesColumn(row: Drawn) {
  if (!row.props.horizontal) return;
  let runsOn = false;
  for (let above = row.parent; above; above = above.parent) {
    const { marginHorizontal, marginRight = marginHorizontal, maxWidth } = styleOf(above);
    runsOn ||= Number(marginRight) < -SHEET_MARGIN;
    const content = StyleSheet.flatten(above.props.contentContainerStyle);
    if (runsOn && (maxWidth || content?.maxWidth)) yield 'a row leaves its column';
  }
}

/** While somebody types into a sheet, a list around it takes the first tap for itself. */
function* needsTwoTaps(sheet: Drawn) {
  if (sheet.type !== BottomSheet || !sheet.props.avoidKeyboard) return;
  for (let above = sheet.parent; above; above = above.parent) {
    if (String(above.type) === 'RCTScrollView' && !above.props.keyboardShouldPersistTaps)
      yield 'buttons need two taps while the keyboard is open';
  }
}

const PARTS = /^(View|Text|Animated|Component|)$/;

/** The name of the component that draws a view. */
function drawnBy({ parent }: Drawn): string {
  if (!parent) return '';
  const { type } = parent;
  return typeof type === 'function' && !PARTS.test(type.name) ? type.name : drawnBy(parent);
}

/** Finds what works in browsers, but not on phones. */
export function strangeToPhones(drawn: Drawn): string[] {
  const found = new Set<string>();
  drawn.findAll((part) => {
    const rules = isNative(part)
      ? [onlyInBrowsers, neverWraps, leavesOutPadding, leavesColumn]
      : [needsTwoTaps];
    for (const rule of rules)
      for (const fault of rule(part)) found.add(`${drawnBy(part)}: ${fault}`);
    return false;
  });
  return [...found];
}
