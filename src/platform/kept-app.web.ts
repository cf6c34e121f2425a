import { backOnline } from './network';

/** `public/worker.js` hands out what lies there. */
const KEPT = 'app';

const pathOf = (address: string) => new URL(address).pathname;

/** Keeps the app that the service has now, file by file; `rest` ends when there is time for the next one. */
async function keepFiles(rest: () => Promise<unknown>): Promise<void> {
  const list = await fetch('/files.json', { cache: 'no-cache' });
  const { files } = (await list.json()) as { files: Record<string, string> };
  const kept = await caches.open(KEPT);
  const former = new Set((await kept.keys()).map(({ url }) => pathOf(url)));
  // The first page is the last of them, and opens nothing that isn't there. Its name alone stays the same.
  for (const [path, integrity] of Object.entries(files)) {
    if (former.delete(path) && path !== '/') continue;
    await rest();
    await kept.put(path, await fetch(path, { integrity }));
  }
  // A page that was open before the update still needs what it was made of.
  const scripts = [...document.scripts].filter(({ src }) => src);
  if (scripts.some(({ src }) => !files[pathOf(src)])) return;
  for (const path of former) await kept.delete(path);
}

/** From then on the app opens without a connection. A visit that breaks off leaves the rest to the next one. */
export async function keepApp(rest: () => Promise<unknown>): Promise<void> {
  // Some browsers have none while they leave no traces.
  if (!navigator.serviceWorker) return;
  try {
    await keepFiles(rest);
    await navigator.serviceWorker.register('/worker.js');
  } catch (error) {
    // What the family writes needs the room more.
    if ((error as Error).name === 'QuotaExceededError') await caches.delete(KEPT);
    if (navigator.onLine) return;
    await backOnline();
    await keepApp(rest);
  }
}
