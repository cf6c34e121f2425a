import { writeFileSync } from 'node:fs';
import { parseArgs } from 'node:util';

import { startService } from '../service/start';
import { getIn, openPage, type Visitor } from '../tests/browser/enter';
import { openPhone } from '../tests/browser/open';
import { buildForTests, isBuilt, WEB_ROOT } from './build';
import { pictures } from './settled';

/**
 * Saves a picture of one route at phone size, or another `--width` and `--height`, as a parent of
 * the sample family sees it, once it has come to rest:
 * npm run look -- /book-search --as guest --lang zh --dark --out search.png
 * With --tap and the text of a button, or a part of it, the script first taps that button, for
 * instance to open a sheet.
 */
const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    /** parent, guest, or nobody: a phone that has never been used. */
    as: { type: 'string' },
    lang: { type: 'string', default: 'en' },
    dark: { type: 'boolean', default: false },
    tap: { type: 'string' },
    width: { type: 'string', default: '390' },
    height: { type: 'string', default: '844' },
    out: { type: 'string', default: 'look.png' },
    url: { type: 'string' },
    build: { type: 'boolean', default: false },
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
    : await startService({
        port: 0,
        data: ':memory:',
        dev: true,
        sample: true,
        sampleLang: lang,
        webRoot: WEB_ROOT,
      });
  const { context, page } = await openPhone({
    lang,
    scheme: values.dark ? 'dark' : 'light',
    width: Number(values.width),
    height: Number(values.height),
  });
  page.on('console', (message) => {
    if (message.type() === 'error') console.log('[page]', message.text());
  });
  page.on('pageerror', (error) => console.log('[page]', error.message));
  const picture = pictures(page);
  const address = values.url ?? service!.url;
  await page.goto(new URL(as === 'nobody' ? route : '/', address).href);
  if (as !== 'nobody') {
    await getIn(page, as as Visitor, lang);
    await openPage(page, route);
  }
  if (values.tap) {
    // Waits until the page has come to rest. Before that, the former page might get the tap.
    await picture();
    await page.getByRole('button', { name: values.tap }).first().tap();
  }
  writeFileSync(values.out, await picture());
  await context.close();
  await service?.close();
  console.log(values.out);
}

void main();
