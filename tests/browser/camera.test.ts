import assert from 'node:assert/strict';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { test } from 'node:test';

import { writeBarcodeVideo } from './barcode-video';
import { openPhone } from './open';
import { startApp } from './start-app';

test('the camera reads the barcode of a book', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'wrenfold-'));
  const video = join(folder, 'book.y4m');
  writeBarcodeVideo(video, '9799912345675');
  const app = await startApp();
  const { context, page } = await openPhone({
    args: [
      '--use-fake-ui-for-media-stream',
      '--use-fake-device-for-media-stream',
      `--use-file-for-fake-video-capture=${video}`,
    ],
  });
  try {
    await page.goto(`${app.url}/dev/camera`);
    const code = page.getByLabel('code');
    await code
      .getByText(/\d/)
      .or(code.filter({ hasText: /\d/ }))
      .first()
      .waitFor();
    assert.equal(await code.textContent(), '9799912345675');
  } finally {
    await context.close();
    await app.close();
    rmSync(folder, { recursive: true });
  }
});
