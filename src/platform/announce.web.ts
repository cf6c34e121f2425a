const UNSEEN = 'position:fixed;width:1px;height:1px;overflow:hidden;clip-path:inset(50%)';
/** After this time the screen reader has said the text, or never will. */
const READ_MS = 10_000;

/** Screen readers only say what is added to a region that is already on the page. */
const region = document.createElement('div');
// Firefox before 119 ignores the properties `role` and `ariaAtomic`.
region.setAttribute('role', 'status');
region.setAttribute('aria-atomic', 'false');
region.style.cssText = UNSEEN;
document.body.append(region);

export function announce(text: string): void {
  // Each text gets a line of its own. If it replaced the one before it, that one wouldn't be said.
  const line = document.createElement('p');
  line.textContent = text;
  region.append(line);
  setTimeout(() => line.remove(), READ_MS);
}
