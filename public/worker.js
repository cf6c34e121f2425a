// Hands out the files of the app that the browser has stored, so that the app also opens when the
// service doesn't answer. The app stores them itself (`src/platform/kept-app.web.ts`). This worker
// knows nothing of any build, and so fits them all. Never rename or delete this file: browsers
// would keep using the copy that they have.

const PATIENCE_MS = 3000;

self.addEventListener('install', () => self.skipWaiting());
self.addEventListener('activate', (event) => event.waitUntil(self.clients.claim()));

const kept = (address) =>
  caches.match(address, { cacheName: 'app', ignoreVary: true }).catch(() => undefined);

const file = async (request) => (await kept(request)) ?? fetch(request);

/**
 * The app's page, which is the same for every address. The stored one is only used if the service
 * doesn't answer in time.
 */
async function page(request) {
  const asked = fetch(request);
  const late = new Promise((resolve) => setTimeout(resolve, PATIENCE_MS));
  const answer = await Promise.race([asked, late]).catch(() => undefined);
  // From 502 on, a proxy says that the service doesn't answer. Other errors are shown, since they
  // may come from another app at this address.
  if (answer && answer.status < 502) return answer;
  return (await kept('/')) ?? asked;
}

self.addEventListener('fetch', (event) => {
  const { request } = event;
  const { origin, pathname, searchParams } = new URL(request.url);
  if (origin !== location.origin || request.method !== 'GET') return;
  // The names of these files change with their content, so a stored one is never out of date.
  if (/^\/(_expo|assets)\//.test(pathname)) event.respondWith(file(request));
  // Legal pages, statements and downloads come from the service, not from the app.
  else if (request.mode === 'navigate' && !/^\/api\//.test(pathname) && !searchParams.has('rs'))
    event.respondWith(page(request));
});
