import { type GestureResponderEvent, type View } from 'react-native';

const FIELDS = 'input, textarea, [contenteditable]';

/** Browsers don't report the keyboard's height: it is the part of the page that can't be seen. */
export function keyboardHeight(): number {
  const { visualViewport: seen } = window;
  if (!seen || !document.activeElement?.matches(FIELDS)) return 0;
  return Math.max(0, Math.round(window.innerHeight - seen.offsetTop - seen.height * seen.scale));
}

export function watchKeyboard(listener: (height: number) => void): () => void {
  const tell = () => listener(keyboardHeight());
  tell();
  const leave = new AbortController();
  const { signal } = leave;
  window.visualViewport?.addEventListener('resize', tell, { signal });
  window.visualViewport?.addEventListener('scroll', tell, { signal });
  // Waits a moment after a text field has lost the focus. If another field gets it, the keyboard
  // stays. If the user has tapped a button, the page mustn't move before the tap has reached the
  // button.
  const tellSoon = () => setTimeout(() => signal.aborted || tell());
  document.addEventListener('focusout', tellSoon, { signal });
  return () => leave.abort();
}

export function measureTypedField(
  content: View,
  tell: (top: number, height: number) => void,
): void {
  const field = document.activeElement;
  const inside = content as unknown as Element;
  // A text field in a sheet must not scroll the page behind the sheet.
  if (!field?.matches(FIELDS) || !inside.contains(field)) return;
  const { top, height } = field.getBoundingClientRect();
  tell(top - inside.getBoundingClientRect().top, height);
}

export const isOnField = ({ target }: GestureResponderEvent): boolean =>
  (target as unknown as Element).matches(FIELDS);

/**
 * Hides the keyboard when a finger scrolls. A scroll event wouldn't do: it also comes when the app
 * itself scrolls to the text field, and then the keyboard must stay.
 */
export const hidesByScrolling = {
  onTouchMove({ target }: { target: unknown }) {
    const { activeElement: field } = document;
    if (keyboardHeight() > 0 && target !== field) (field as HTMLElement).blur();
  },
};
