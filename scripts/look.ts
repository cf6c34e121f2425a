import { parseArgs } from 'node:util';

import { startService } from '../service/start';
import { openPhone } from '../tests/browser/open';
import { buildForTests, isBuilt, WEB_ROOT } from './build';

/**
 * Saves a picture of one route at phone size:
 * npm run look -- /book-search --lang zh --dark --out search.png
 */
const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    lang: { type: 'string', default: 'en' },
    dark: { type: 'boolean', default: false },
    width: { type: 'string', default: '390' },
    out: { type: 'string', default: 'look.png' },
    url: { type: 'string' },
    build: { type: 'boolean', default: false },
    wait: { type: 'string', default: '1500' },
  },
});

async function main() {
  if (values.build || (!values.url && !isBuilt())) buildForTests();
  const service = values.url
    ? null
    : await startService({ port: 0, data: '.data/look.db', dev: true, webRoot: WEB_ROOT });
  const { context, page } = await openPhone({
    lang: values.lang as 'zh' | 'en',
    scheme: values.dark ? 'dark' : 'light',
    width: Number(values.width),
    profile: '.data/look',
  });
  page.on('console', (message) => {
    if (message.type() === 'error') console.log('[page]', message.text());
  });
  page.on('pageerror', (error) => console.log('[page]', error.message));
  await page.goto(new URL(positionals[0] ?? '/', values.url ?? service!.url).href);
  await page.waitForTimeout(Number(values.wait));
  await page.screenshot({ path: values.out });
  await context.close();
  await service?.close();
  console.log(values.out);
}

void main();
