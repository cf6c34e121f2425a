import { backOnline } from './network';

/**
 * The cache for the app's files. `public/worker.js` takes scripts and pictures from it, and the
 * page itself when the service doesn't answer.
 */
const KEPT = 'app';

const pathOf = (address: string) => new URL(address).pathname;

/**
 * The app's page, with the text that it was built with: tunnels and ad blockers often add scripts to
 * a page on its way. The headers are those of the service. Without its `no-store`, Safari would keep
 * the library locked after the user has left the stored page.
 */
async function builtPage(text: string): Promise<Response> {
  const { ok, headers } = await fetch('/', { method: 'HEAD' });
  if (!ok) throw new Error('The service is away');
  return new Response(text, { headers });
}

/**
 * Stores all files of the service's present build in the browser's cache. Before each one it waits
 * for `rest`, which resolves when the app has nothing else to do.
 */
async function keepFiles(rest: () => Promise<unknown>): Promise<void> {
  const list = await fetch('/files.json', { cache: 'no-cache' });
  // A service that is older than the open app doesn't send the page's text.
  const { files, page } = (await list.json()) as { files: Record<string, string>; page?: string };
  const kept = await caches.open(KEPT);
  const former = new Set((await kept.keys()).map(({ url }) => pathOf(url)));
  // The app's page, `/`, comes last in the list, so that it never refers to a file that isn't
  // stored yet. It is always stored anew, since it alone keeps its name when its content changes.
  for (const [path, integrity] of Object.entries(files)) {
    if (former.delete(path) && path !== '/') continue;
    await rest();
    const isPage = path === '/' && page;
    await kept.put(path, await (isPage ? builtPage(page) : fetch(path, { integrity })));
  }
  // A page that was opened before an update still needs its old files. They are deleted only when
  // the open page itself belongs to the present build, whatever scripts a tunnel has added to it.
  const scripts = [...document.scripts].filter(({ src }) => src.includes('/_expo/'));
  if (scripts.some(({ src }) => !files[pathOf(src)])) return;
  for (const path of former) await kept.delete(path);
}

/**
 * Deletes file by file, since Chrome frees the room of a whole cache only some time after deleting
 * it. The page goes first: if the app is closed meanwhile, it must not open without its scripts.
 */
async function deleteFiles(): Promise<void> {
  const kept = await caches.open(KEPT);
  for (const file of ['/', ...(await kept.keys())]) await kept.delete(file);
}

/**
 * Stores the app in the browser, so that it also opens without a connection. If the user closes the
 * page too early, the rest is stored when the app is opened again.
 */
export async function keepApp(rest: () => Promise<unknown>): Promise<void> {
  // Some browsers have no service worker in private windows.
  if (!navigator.serviceWorker) return;
  try {
    await keepFiles(rest);
    await navigator.serviceWorker.register('/worker.js');
  } catch (error) {
    // If the browser has no room left, the stored app is deleted: what the family writes needs the
    // room more. Chrome has two more names for a full disk.
    const isFull = /^(QuotaExceeded|Unknown|InvalidAccess)Error$/.test((error as Error).name);
    if (isFull) await deleteFiles();
    if (navigator.onLine) return;
    await backOnline();
    await keepApp(rest);
  }
}
