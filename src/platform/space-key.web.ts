const CHOICES = ['checkbox', 'radio', 'tab'];

/** The space bar ticks and chooses, as it does in any page, instead of scrolling. */
export function pressWithSpace(): void {
  window.addEventListener('keydown', (event) => {
    const on = event.target as HTMLElement;
    if (event.key !== ' ' || !CHOICES.includes(on.getAttribute('role') ?? '')) return;
    event.preventDefault();
    if (!event.repeat) on.click();
  });
}
