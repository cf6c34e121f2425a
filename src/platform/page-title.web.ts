/** `#root` itself is hidden, too, while a dialog lies over the page. */
const OUT_OF_REACH = '#root [aria-hidden="true"], [inert]';

const isInFront = (element: Element): boolean =>
  element.getClientRects().length > 0 && !element.closest(OUT_OF_REACH);

const LOOK_MS = 100;
/** A page such as the scanner may have no heading at all, and each look costs some battery. */
const MOST_LOOKS = 200;
let look: ReturnType<typeof setInterval> | undefined;

/**
 * Names the browser's tab after the heading of the page that has just opened. The heading also gets
 * the focus if nothing else has it. Otherwise screen readers would say nothing, since to them, the
 * page is still the one that the browser has loaded.
 *
 * The heading may come later than its page. It is first looked for after a moment, when the address
 * has changed: the browser's history notes the title of each address.
 */
export function showPageTitle(app: string): void {
  clearInterval(look);
  let looks = 0;
  look = setInterval(() => {
    // React Native Web makes an `h1` of every heading.
    const heading = [...document.querySelectorAll('h1')].find(isInFront);
    // Empty while the page is loading.
    const name = heading?.textContent.trim();
    document.title = name && name !== app ? `${name} · ${app}` : app;
    looks += 1;
    if (name || looks === MOST_LOOKS) clearInterval(look);
    if (!heading || !name) return;
    const { activeElement: on, body } = document;
    // A sheet takes the focus itself.
    if ((on && on !== body && isInFront(on)) || heading.closest('[role="dialog"]')) return;
    heading.tabIndex = -1;
    heading.style.outline = 'none';
    heading.focus({ preventScroll: true });
    // With this attribute, the app takes a text for a button.
    heading.addEventListener('blur', () => heading.removeAttribute('tabindex'), { once: true });
  }, LOOK_MS);
}
