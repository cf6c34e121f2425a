/*
 * Runs the web version of `exchange` in a real browser against a small server. The test bundles
 * the module as the global `app` and evaluates `SEND` on a page from that server. There, `onMove`
 * calls `/moved`, which raises `moves`, and the waiting POST answer goes on by that count.
 */
import assert from 'node:assert/strict';
import { createServer } from 'node:http';
import { type AddressInfo } from 'node:net';
import { join } from 'node:path';
import { test } from 'node:test';
import { setTimeout as pause } from 'node:timers/promises';

import { buildSync } from 'esbuild';

import { openPhone } from './open';

const PATIENCE_MS = 20_000;
let moves = 0;

/** Sends each part of its answer only once the page has noticed the part before. */
const server = createServer(async ({ method, url }, answer) => {
  answer.setHeader('Content-Type', 'text/html');
  if (url === '/moved') moves += 1;
  if (method === 'POST') {
    for (let part = 1; part <= 3; part += 1) {
      const late = Date.now() + PATIENCE_MS;
      // Part 1 waits for the first move, which can only come from the upload, since nothing has
      // been answered yet. When the patience runs out, the part says `late`, so the test fails
      // with a readable text instead of hanging.
      while (moves < part && Date.now() < late) await pause(20);
      answer.write(moves < part ? 'late ' : 'noticed ');
    }
  }
  answer.end();
});

const SEND = `app.exchange('/photo', {
  method: 'POST',
  headers: {},
  body: 'x'.repeat(1e6),
  signal: new AbortController().signal,
  onMove: () => void fetch('/moved'),
}).then(({ text }) => text)`;

test('a browser tells when a photo has begun to leave, and when a part of the answer comes', async () => {
  const { outputFiles } = buildSync({
    entryPoints: [join(__dirname, '../../src/platform/exchange.web.ts')],
    bundle: true,
    write: false,
    globalName: 'app',
  });
  await new Promise<void>((ready) => server.listen(0, '127.0.0.1', ready));
  const { context, page } = await openPhone();
  try {
    await page.goto(`http://127.0.0.1:${(server.address() as AddressInfo).port}`);
    await page.addScriptTag({ content: outputFiles[0]!.text });
    assert.equal(await page.evaluate(SEND), 'noticed noticed noticed ');
  } finally {
    await context.close();
    server.close();
  }
});
