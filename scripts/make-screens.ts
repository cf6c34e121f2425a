/*
 * Builds the app, starts the service with in-memory data and walks one page through it as a guest,
 * taking three screenshots on the way. Each is then shrunk and rounded, and the three are laid
 * side by side on a transparent ground. Their order in takeScreens is their order from left to
 * right.
 */
import sharp from 'sharp';

import { startService } from '../service/start';
import { strings } from '../src/strings';
import { button, getIn, goBack, openPage } from '../tests/browser/enter';
import { openPhone } from '../tests/browser/open';
import { buildForTests, WEB_ROOT } from './build';
import { pictures } from './settled';

/**
 * Makes README's picture: the English books, one of them and the insights, as a guest sees them.
 */
const TO = 'assets/screens.webp';
const BOOK = 'No Whales in the Bathtub';
const WIDTH = 480;
const GAP = 30;

/** Makes a screenshot smaller, and rounds its corners like a phone's. */
async function framed(picture: Buffer): Promise<Buffer> {
  const { data, info } = await sharp(picture)
    .resize({ width: WIDTH })
    .toBuffer({ resolveWithObject: true });
  const { width, height } = info;
  const corners = `<svg width="${width}" height="${height}"><rect width="100%" height="100%" rx="36"/></svg>`;
  // With dest-in the screenshot stays only where the rectangle is opaque. PNG keeps the
  // transparent corners for the later composite.
  return sharp(data)
    .composite([{ input: Buffer.from(corners), blend: 'dest-in' }])
    .png()
    .toBuffer();
}

async function takeScreens(url: string): Promise<Buffer[]> {
  const { home } = strings('en');
  const { context, page } = await openPhone();
  // Has to come before goto, since it counts requests from this call on and would miss earlier
  // ones.
  const picture = pictures(page);
  await page.goto(url);
  await getIn(page, 'guest');
  await button(page, home.shelfTitle).tap();
  await button(page, home.chipLang(home.chipLangWord)).tap();
  await button(page, home.langEn).tap();
  const shelf = await picture();
  await page.getByText(BOOK).first().tap();
  const book = await picture();
  await goBack(page);
  await openPage(page, '/analytics');
  const insights = await picture();
  await context.close();
  return [shelf, book, insights];
}

async function main() {
  buildForTests();
  const service = await startService({
    port: 0,
    data: ':memory:',
    dev: true,
    sample: true,
    webRoot: WEB_ROOT,
  });
  const screens = await Promise.all((await takeScreens(service.url)).map(framed));
  await service.close();
  const { height = 0 } = await sharp(screens[0]).metadata();
  // Three screens make 3 * (480 + 30) - 30 = 1500 pixels. The height is the first one's, and sharp
  // refuses to composite a taller picture onto it.
  const all = { width: screens.length * (WIDTH + GAP) - GAP, height };
  await sharp({ create: { ...all, channels: 4, background: '#0000' } })
    .composite(screens.map((input, at) => ({ input, left: at * (WIDTH + GAP), top: 0 })))
    .webp({ quality: 82 })
    .toFile(TO);
  console.log(TO);
}

void main();
