import { type View } from 'react-native';

const FIELDS = 'input, textarea, [contenteditable]';

/** On a wide screen the app stands in a frame, whose size no keyboard changes. */
const page: Window = window.frameElement ? window.parent : window;

/** The browser tells nothing of its keyboard: it is what the visible part of the page lacks. */
export function keyboardHeight(): number {
  const { visualViewport: seen } = page;
  if (!seen || !document.activeElement?.matches(FIELDS)) return 0;
  return Math.max(0, Math.round(page.innerHeight - seen.offsetTop - seen.height * seen.scale));
}

export function watchKeyboard(listener: (height: number) => void): () => void {
  const tell = () => listener(keyboardHeight());
  tell();
  const leave = new AbortController();
  const { signal } = leave;
  page.visualViewport?.addEventListener('resize', tell, { signal });
  page.visualViewport?.addEventListener('scroll', tell, { signal });
  // The next field has the focus by then, and a tap has met its button before the page moves.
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
  // What is typed in a sheet moves no page below it.
  if (!field?.matches(FIELDS) || !inside.contains(field)) return;
  const { top, height } = field.getBoundingClientRect();
  tell(top - inside.getBoundingClientRect().top, height);
}

/** The browser tells of fingers and of our own scrolls alike: only a finger's move counts. */
export const hidesByScrolling = {
  onTouchMove({ target }: { target: unknown }) {
    const { activeElement: field } = document;
    if (keyboardHeight() > 0 && target !== field) (field as HTMLElement).blur();
  },
};
