import { parseArgs } from 'node:util';

import { startService } from '../service/start';
import { getIn, openPage, type Visitor } from '../tests/browser/enter';
import { openPhone } from '../tests/browser/open';
import { buildForTests, isBuilt, WEB_ROOT } from './build';

/**
 * Saves a picture of one route at phone size, as a parent of the sample family sees it:
 * npm run look -- /book-search --as guest --lang zh --dark --out search.png
 */
const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    /** parent, guest, or nobody: a phone that has never been used. */
    as: { type: 'string' },
    lang: { type: 'string', default: 'en' },
    dark: { type: 'boolean', default: false },
    width: { type: 'string', default: '390' },
    out: { type: 'string', default: 'look.png' },
    url: { type: 'string' },
    build: { type: 'boolean', default: false },
    wait: { type: 'string', default: '1500' },
  },
});

const route = positionals[0] ?? '/';
const isDevPage = route.startsWith('/dev');
const as = values.as ?? (isDevPage ? 'nobody' : 'parent');
const lang = values.lang as 'zh' | 'en';

async function main() {
  if (values.build || (!values.url && !isBuilt())) buildForTests();
  const service = values.url
    ? null
    : await startService({ port: 0, data: ':memory:', dev: true, sample: true, webRoot: WEB_ROOT });
  const { context, page } = await openPhone({
    lang,
    scheme: values.dark ? 'dark' : 'light',
    width: Number(values.width),
  });
  page.on('console', (message) => {
    if (message.type() === 'error') console.log('[page]', message.text());
  });
  page.on('pageerror', (error) => console.log('[page]', error.message));
  const app = values.url ?? service!.url;
  await page.goto(new URL(as === 'nobody' ? route : '/', app).href);
  if (as !== 'nobody') {
    await getIn(page, as as Visitor, lang);
    await openPage(page, route);
  }
  await page.waitForTimeout(Number(values.wait));
  await page.screenshot({ path: values.out });
  await context.close();
  await service?.close();
  console.log(values.out);
}

void main();
