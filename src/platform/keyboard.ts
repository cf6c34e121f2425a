import {
  Dimensions,
  type GestureResponderEvent,
  Keyboard,
  type KeyboardMetrics,
  TextInput,
  type View,
} from 'react-native';

/**
 * Measures from the keyboard's upper edge to the bottom of the screen, since the height that
 * Android reports leaves out the navigation bar below the keyboard. An iPhone that is set to fade
 * the keyboard in reports no edge. Then this is the keyboard's height.
 */
const covered = ({ height, screenY }: KeyboardMetrics) =>
  Math.max(0, screenY > 0 ? Dimensions.get('window').height - screenY : height);

/** How much of the screen the soft keyboard covers. */
export function keyboardHeight(): number {
  const metrics = Keyboard.isVisible() && Keyboard.metrics();
  return metrics && TextInput.State.currentlyFocusedInput() ? covered(metrics) : 0;
}

/** Tells the listener the keyboard's height at once, and after every change. */
export function watchKeyboard(listener: (height: number) => void): () => void {
  listener(keyboardHeight());
  const shows = (['keyboardWillShow', 'keyboardDidShow'] as const).map((name) =>
    Keyboard.addListener(name, ({ endCoordinates }) => listener(covered(endCoordinates))),
  );
  const hides = (['keyboardWillHide', 'keyboardDidHide'] as const).map((name) =>
    Keyboard.addListener(name, () => listener(0)),
  );
  return () => [...shows, ...hides].forEach((subscription) => subscription.remove());
}

/** Tells where in `content` the text box stands that is being typed in. */
export function measureTypedField(
  content: View,
  tell: (top: number, height: number) => void,
): void {
  const field = TextInput.State.currentlyFocusedInput();
  field?.measureLayout(content, (_x, top, _width, height) => tell(top, height));
}

/** On phones, text fields keep their touches: what lies around them never hears of these. */
export const isOnField = (_touch: GestureResponderEvent): boolean => false;

/** For a scroll view: the keyboard goes when a finger scrolls. */
export const hidesByScrolling = { keyboardDismissMode: 'on-drag' } as const;
