import { Dimensions, Keyboard, type KeyboardMetrics, TextInput, type View } from 'react-native';

/**
 * From the keyboard's upper edge down: the height that Android tells leaves out the navigation bar
 * under it. iOS tells no edge while it is set to fade instead of move.
 */
const covered = ({ height, screenY }: KeyboardMetrics) =>
  Math.max(0, screenY > 0 ? Dimensions.get('window').height - screenY : height);

/** How much of the screen the soft keyboard covers. */
export function keyboardHeight(): number {
  const metrics = Keyboard.isVisible() && Keyboard.metrics();
  return metrics && TextInput.State.currentlyFocusedInput() ? covered(metrics) : 0;
}

/** Tells at once, and at every change. */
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

/** For a scroll view: the keyboard goes when a finger scrolls. */
export const hidesByScrolling = { keyboardDismissMode: 'on-drag' } as const;
