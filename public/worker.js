// Hands out the app where the service doesn't answer. The app keeps its files itself
// (`src/platform/kept-app.web.ts`); this knows none of them, and so fits every build, older and newer.
// It must keep its name, and never be deleted: browsers would go on with the one that they have.

const PATIENCE_MS = 3000;

self.addEventListener('install', () => self.skipWaiting());
self.addEventListener('activate', (event) => event.waitUntil(self.clients.claim()));

const kept = (address) =>
  caches.match(address, { cacheName: 'app', ignoreVary: true }).catch(() => undefined);

const file = async (request) => (await kept(request)) ?? fetch(request);

let isSilent = false;

/** The same one for every address. What was kept only counts where the service has none. */
async function page(request) {
  const asked = fetch(request);
  // In a wide window the page opens once more, in a frame: whoever has waited doesn't wait again.
  const patience = isSilent && request.destination === 'iframe' ? 0 : PATIENCE_MS;
  const late = new Promise((resolve) => setTimeout(resolve, patience));
  const answer = await Promise.race([asked, late]).catch(() => undefined);
  isSilent = !answer;
  // From 502 on a proxy says that nobody is there. What fails by itself may be another app at this address.
  if (answer && answer.status < 502) return answer;
  return (await kept('/')) ?? asked;
}

self.addEventListener('fetch', (event) => {
  const { request } = event;
  const { origin, pathname, searchParams } = new URL(request.url);
  if (origin !== location.origin || request.method !== 'GET') return;
  // Their names tell their content.
  if (/^\/(_expo|assets)\//.test(pathname)) event.respondWith(file(request));
  // Legal pages, statements and downloads are the service's own.
  else if (request.mode === 'navigate' && !/^\/api\//.test(pathname) && !searchParams.has('rs'))
    event.respondWith(page(request));
});
