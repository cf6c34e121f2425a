import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { brotliCompressSync } from 'node:zlib';

import { testService } from '../test-client';

// A family may keep the app in a folder called "assets". The service must not take it for the
// build's own folder of that name, whose files never change.
const webRoot = join(mkdtempSync(join(tmpdir(), 'static-')), 'assets/web');
const write = (file: string, text: string) => {
  const path = join(webRoot, file);
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(path, text);
  // The compressed file has another text, so that the test sees which of the two was sent.
  writeFileSync(`${path}.br`, brotliCompressSync(`${text}, small`));
};
write('index.html', 'The page');
write('worker.js', 'The worker');
write('_expo/code.js', 'The code');
write('.well-known/assetlinks.json', 'The links');
write('.secrets.json', 'A secret');

let service: Awaited<ReturnType<typeof testService>>;
beforeAll(async () => void (service = await testService({ webRoot })));
afterAll(() => service.close());

const FOR_GOOD = 'public, max-age=31536000, immutable';

test.each([
  ['/', 'The page', 'no-store'],
  ['//', 'The page', 'no-store'],
  ['//books/12', 'The page', 'no-store'],
  ['/books/12?from=a.link', 'The page', 'no-store'],
  ['/worker.js', 'The worker', 'no-cache'],
  ['/_expo/code.js', 'The code', FOR_GOOD],
  ['/_expo/former.js', null, null],
  ['/.well-known/assetlinks.json', 'The links', 'no-cache'],
  ['/.secrets.json', null, null],
])('%s: as the build has compressed it, and kept as long as it holds', async (path, text, kept) => {
  const ask = async (method: string, encoding: string) => {
    const headers = { 'accept-encoding': encoding };
    const answer = await fetch(service.url + path, { method, headers });
    expect(answer.status).toBe(text ? 200 : 404);
    expect(answer.headers.get('cache-control')).toBe(kept);
    return answer.text();
  };
  expect(await ask('GET', 'gzip, br')).toBe(text ? `${text}, small` : 'Not found');
  expect(await ask('GET', 'identity')).toBe(text ?? 'Not found');
  expect(await ask('HEAD', 'br')).toBe('');
});
