const UNSEEN = 'position:fixed;width:1px;height:1px;overflow:hidden;clip-path:inset(50%)';
/** By then it has been read, or never will be. */
const READ_MS = 10_000;

/** Browsers read out what comes into a region that stood there before. */
const region = document.createElement('div');
region.role = 'status';
region.ariaAtomic = 'false';
region.style.cssText = UNSEEN;
document.body.append(region);

export function announce(text: string): void {
  // A line of its own: of two that come at once, only the later one would be read.
  const line = document.createElement('p');
  line.textContent = text;
  region.append(line);
  setTimeout(() => line.remove(), READ_MS);
}
