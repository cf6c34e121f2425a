export async function copyText(text: string): Promise<void> {
  const asked = navigator.clipboard?.writeText(text);
  if (await asked?.then(() => true).catch(() => false)) return;
  // Without https there is no `navigator.clipboard`, and in the browsers of chat programs it always
  // refuses. Both leave this older way to copy.
  const put = (event: ClipboardEvent) => {
    event.clipboardData?.setData('text/plain', text);
    event.preventDefault();
    event.stopPropagation();
  };
  document.addEventListener('copy', put, { capture: true, once: true });
  const copied = document.execCommand('copy');
  document.removeEventListener('copy', put, { capture: true });
  if (!copied) throw new Error('The browser has refused to copy.');
}
