const UNSEEN = 'position:fixed;width:1px;height:1px;overflow:hidden;clip-path:inset(50%)';

let region: HTMLElement | undefined;

/** Browsers read out what changes in a region that says so. */
export function announce(text: string): void {
  if (!region) {
    region = document.createElement('div');
    region.role = 'status';
    region.style.cssText = UNSEEN;
    document.body.append(region);
  }
  region.textContent = text;
}
