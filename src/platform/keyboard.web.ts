import { type View } from 'react-native';

const FIELDS = 'input, textarea, [contenteditable]';

/** The browser tells nothing of its keyboard: it is what the visible part of the page lacks. */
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
  document.addEventListener('focusout', tell, { signal });
  return () => leave.abort();
}

export function measureTypedField(
  content: View,
  tell: (top: number, height: number) => void,
): void {
  const field = document.activeElement;
  if (!field?.matches(FIELDS)) return;
  const { top, height } = field.getBoundingClientRect();
  tell(top - (content as unknown as Element).getBoundingClientRect().top, height);
}

/** The browser tells of fingers and of our own scrolls alike: only a finger's move counts. */
export const hidesByScrolling = {
  onTouchMove({ target }: { target: unknown }) {
    const { activeElement: field } = document;
    if (keyboardHeight() > 0 && target !== field) (field as HTMLElement).blur();
  },
};
