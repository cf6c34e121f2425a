/*
 * Turns catalogue entries into WebP covers by laying each one out as HTML in Chromium and taking a
 * screenshot. `main` loads the fonts and styles into one page, then for each wanted entry swaps in
 * the markup from `sheet`, waits for the fonts, fits the titles and saves the result. `sheet`
 * hands the layout named by the art its texts, a seeded random source and a function that places
 * emoji pictures. All entries share that page, so they must run one after another.
 */
import { execFileSync } from 'node:child_process';
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

import { chromium as browser } from 'playwright-core';
import sharp from 'sharp';

import { ENTRIES } from '../service/catalogue/books';
import { unlistedEntries } from '../service/catalogue/unlisted-entries';
import { type Entry } from '../service/catalogue/entry';
import { chromium } from './chromium';
import { ART, TITLES } from './covers/art';
import { type Face, HEIGHT, LAYOUTS, WIDTH } from './covers/layouts';

/**
 * Draws the covers of the invented books and keeps them as small files:
 * npx tsx scripts/make-covers.ts [key …]
 * Needs fonts-noto-cjk. This script installs the titles' fonts into a folder of their own.
 */
const OUT = 'service/catalogue/covers';
const PICTURES = 'node_modules/@lobehub/fluent-emoji-3d/assets';
const FONTS = '.data/cover-fonts';
/** The pictures of these books also stand above articles, without any text. */
const SCENES = ['adun-awake', 'night-market'];
const FACES: Record<Face, string> = {
  kuaile: 'zcool-kuaile',
  xiaowei: 'zcool-xiaowei',
  brush: 'ma-shan-zheng',
  round: 'baloo-2',
  chewy: 'chewy',
  lilita: 'lilita-one',
  bubble: 'bubblegum-sans',
  hand: 'patrick-hand',
};

function fontFile(name: string): string {
  const folder = join(FONTS, 'node_modules/@expo-google-fonts', name);
  // Weight folders start with their number, such as 400Regular or 700Bold. The numbers have three
  // digits, so sorting them as text puts the heaviest last, and that is the one taken.
  const weights = readdirSync(folder)
    .filter((entry) => /^\d+\w+$/.test(entry) && !entry.includes('Italic'))
    .sort();
  const weight = join(folder, weights[weights.length - 1]);
  return join(
    weight,
    readdirSync(weight).find((file) => file.endsWith('.ttf'))!,
  );
}

function faces(): string {
  // Only the presence of this folder decides whether npm runs. After a font is added to `FACES`,
  // the folder has to be removed, or `fontFile` finds no package for it.
  if (!existsSync(join(FONTS, 'node_modules'))) {
    mkdirSync(FONTS, { recursive: true });
    const packages = Object.values(FACES).map((name) => `@expo-google-fonts/${name}`);
    execFileSync('npm', ['install', '--prefix', FONTS, '--no-audit', ...packages]);
  }
  return Object.entries(FACES)
    .map(([face, name]) => {
      const data = readFileSync(fontFile(name)).toString('base64');
      // The fonts are embedded as data URLs because the page is set from a string and has no
      // folder to load files from. Signs that a face lacks fall back to kuaile, then to Noto.
      return `@font-face{font-family:${face};src:url(data:font/ttf;base64,${data})}.${face}{font-family:${face},kuaile,'Noto Sans CJK SC'}`;
    })
    .join('');
}

function pictureData(emoji: string): string {
  // File names are code points in hexadecimal with at least four digits, joined by hyphens.
  // U+FE0F, which asks for the coloured form, is not used evenly, so three spellings are tried:
  // for 2764 fe0f these are 2764-fe0f, 2764 and 2764-fe0f-fe0f.
  const points = [...emoji].map((sign) => sign.codePointAt(0)!.toString(16).padStart(4, '0'));
  const names = [points, points.filter((point) => point !== 'fe0f'), [...points, 'fe0f']];
  const file = names.map((name) => join(PICTURES, `${name.join('-')}.webp`)).find(existsSync);
  if (!file) throw new Error(`No picture for ${emoji} (${points.join('-')})`);
  return `data:image/webp;base64,${readFileSync(file).toString('base64')}`;
}

/** Random numbers that are the same for the same text, so that a cover never changes. */
function seeded(text: string): () => number {
  let state = [...text].reduce((sum, sign) => sum * 31 + sign.charCodeAt(0), 7) >>> 0;
  // The product stays below 2 ** 53, so it is exact before `>>>` cuts it to 32 bits. The result is
  // at least 0 and less than 1. The text "a" starts at 7 * 31 + 97 = 314, and its first number is
  // 1536565073 / 2 ** 32, about 0.358.
  return () => (state = (1664525 * state + 1013904223) >>> 0) / 2 ** 32;
}

function sheet(entry: Entry): string {
  const art = ART[entry.key];
  if (!art) throw new Error(`${entry.key} has no cover art`);
  return LAYOUTS[art.layout]({
    art,
    random: seeded(entry.key),
    book: {
      title: TITLES[entry.key] ?? entry.title.replace(/（全.册）| \(4-Book Box Set\)/, ''),
      author: entry.author,
      publisher: entry.publisher,
      badge: entry.printedLevels?.[0].value ?? null,
    },
    // Layouts give the centre of a picture, while CSS wants its corner: x 100 with size 60 gives
    // left 70. Only the width is set, so `top` is right for square pictures.
    picture: (emoji, x, y, size, lean = 0) =>
      `<img src="${pictureData(emoji)}" style="left:${x - size / 2}px;top:${y - size / 2}px;width:${size}px;transform:rotate(${lean}deg)">`,
  });
}

const STYLE = `
*{margin:0;box-sizing:border-box}
body{width:${WIDTH}px;height:${HEIGHT}px;position:relative;overflow:hidden;font-family:round,'Noto Sans CJK SC'}
.ground,svg{position:absolute;inset:0}
img{position:absolute;filter:drop-shadow(0 7px 7px rgba(30,20,10,.24))}
.sticker img{filter:drop-shadow(3px 0 0 #fff) drop-shadow(-3px 0 0 #fff) drop-shadow(0 3px 0 #fff) drop-shadow(0 -3px 0 #fff) drop-shadow(0 6px 5px rgba(0,0,0,.3))}
.title{position:absolute;display:flex;align-items:center;justify-content:center;text-align:center;line-height:1.08;word-break:keep-all;overflow-wrap:anywhere}
.title span{display:block;text-wrap:balance}
.line{position:absolute;left:0;right:0;text-align:center;font-size:15px;letter-spacing:.4px}
.badge{position:absolute;right:18px;top:160px;width:58px;height:58px;border-radius:50%;display:grid;place-items:center;font-size:26px;font-weight:800}
.postcard{position:absolute;width:168px;height:120px;border:3px solid;border-radius:8px;box-shadow:0 6px 10px rgba(0,0,0,.15)}
.tile{position:absolute;border-radius:16px}
`;

/** Sets each title as large as its box allows, without breaking a word. */
const fitTitles = () => {
  for (const box of document.querySelectorAll<HTMLElement>('.title')) {
    const text = box.firstElementChild as HTMLElement;
    // Tries 92, 90 and so on down to 18. A title that fits at no size stays at 18. The function
    // runs inside the page, so it can't use anything declared in this module.
    for (let size = 92; size > 16; size -= 2) {
      box.style.fontSize = `${size}px`;
      const { width, height } = text.getBoundingClientRect();
      // `getBoundingClientRect` counts CSS transforms, while the scroll and client sizes do not.
      // The bounding box may exceed the title's box by 12 pixels each way.
      if (
        text.scrollWidth <= box.clientWidth &&
        width <= box.clientWidth + 12 &&
        height <= box.clientHeight + 12
      )
        break;
    }
  }
};

async function main() {
  const wanted = process.argv.slice(2);
  const running = await browser.launch({ executablePath: chromium() });
  const page = await running.newPage({ viewport: { width: WIDTH, height: HEIGHT } });
  mkdirSync(OUT, { recursive: true });
  const fonts = faces();
  await page.setContent(`<style>${fonts}${STYLE}</style><main></main>`);
  const entries: Entry[] = [...ENTRIES, ...unlistedEntries];
  for (const entry of entries.filter(({ key }) => !wanted.length || wanted.includes(key))) {
    await page.evaluate(
      (html) => void (document.querySelector('main')!.innerHTML = html),
      sheet(entry),
    );
    // The browser loads an embedded font once some text uses it, so the wait comes after the
    // markup. Measuring earlier would fit the title to the widths of a fallback font.
    await page.evaluate(() => document.fonts.ready);
    await page.evaluate(fitTitles);
    const keep = async (name: string) => {
      const picture = sharp(await page.screenshot()).webp({ quality: 80, effort: 6 });
      writeFileSync(join(OUT, `${name}.webp`), await picture.toBuffer());
    };
    await keep(entry.key);
    if (!SCENES.includes(entry.key)) continue;
    // Hidden text keeps its place, so the scene has the same arrangement as the cover saved just
    // before.
    await page.addStyleTag({ content: '.title, .line { visibility: hidden }' });
    await keep(`scene-${entry.key}`);
    // The added style is the last element in the head. Left there, it would hide the text of the
    // covers that follow.
    await page.evaluate(() => document.head.lastElementChild!.remove());
  }
  await running.close();
}

void main();
