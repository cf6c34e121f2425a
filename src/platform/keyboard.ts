import { Keyboard, TextInput } from 'react-native';

/** How much of the screen the soft keyboard covers. */
export const keyboardHeight = (): number =>
  Keyboard.isVisible() && TextInput.State.currentlyFocusedInput()
    ? (Keyboard.metrics()?.height ?? 0)
    : 0;

/** Tells at once, and at every change. */
export function watchKeyboard(listener: (height: number) => void): () => void {
  listener(keyboardHeight());
  const shows = (['keyboardWillShow', 'keyboardDidShow'] as const).map((name) =>
    Keyboard.addListener(name, ({ endCoordinates }) =>
      listener(Math.max(0, endCoordinates.height)),
    ),
  );
  const hides = (['keyboardWillHide', 'keyboardDidHide'] as const).map((name) =>
    Keyboard.addListener(name, () => listener(0)),
  );
  return () => [...shows, ...hides].forEach((subscription) => subscription.remove());
}
