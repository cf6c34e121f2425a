import { type DrawnView } from './capture';
import { toBase64 } from './files.web';

export type { DrawnView } from './capture';

/** As sharp as a phone's screen, whatever the browser's window is. */
const PIXELS_PER_POINT = 3;
const XHTML = 'http://www.w3.org/1999/xhtml';

const fetchAsData = async (address: string): Promise<string> => {
  const blob = await (await fetch(address)).blob();
  return `data:${blob.type};base64,${await toBase64(blob)}`;
};

/** Pasted names may contain control characters, which XML forbids: the whole picture would fail. */
const NOT_IN_XML = /[^\t\n\r\u0020-\ud7ff\ue000-\ufffd\u{10000}-\u{10ffff}]/gu;

/**
 * Puts fonts and images into the CSS itself: an SVG that is shown as a picture can't load files.
 */
async function withFilesInside(css: string): Promise<string> {
  const addresses = new Set(
    [...css.matchAll(/url\("?((?:https?|blob):[^")]+)"?\)/g)].map((m) => m[1]),
  );
  for (const address of addresses) {
    css = css.replaceAll(address, await fetchAsData(address));
  }
  return css;
}

/** A browser that translates the page brings a style sheet of another site, which nobody may read. */
function rulesOf(sheet: CSSStyleSheet): CSSRule[] {
  try {
    return [...sheet.cssRules];
  } catch {
    return [];
  }
}

function rulesOfPage(): string[] {
  return [...document.styleSheets].flatMap((sheet) =>
    rulesOf(sheet).map((rule) => {
      // Addresses in a style sheet are relative to that sheet, and lead nowhere outside of it.
      const base = sheet.href ?? document.baseURI;
      return rule.cssText.replace(
        /url\("?(?!data:|blob:|#)([^")]+)"?\)/g,
        (_, address: string) => `url("${new URL(address, base).href}")`,
      );
    }),
  );
}

/** The fonts that the view uses. Others are left out, since each is a file to fetch. */
const fontsIn = (element: HTMLElement): Set<string> => {
  const all = [element, ...element.querySelectorAll<HTMLElement>('*')];
  return new Set(
    all.flatMap((one) =>
      getComputedStyle(one)
        .fontFamily.split(',')
        .map((family) => family.replace(/["']/g, '').trim()),
    ),
  );
};

async function drawing(element: HTMLElement): Promise<string> {
  const copy = element.cloneNode(true) as HTMLElement;
  const pictures = [...element.querySelectorAll('img')];
  await Promise.all(
    [...copy.querySelectorAll('img')].map(async (picture, at) => {
      const { currentSrc } = pictures[at];
      picture.removeAttribute('srcset');
      picture.removeAttribute('loading');
      // Safari would leave out large images that aren't decoded yet when the card is drawn.
      picture.decoding = 'sync';
      if (!currentSrc) return;
      // Some sites let the app show their pictures, but not read their data. Such pictures are left
      // out.
      const data = await fetchAsData(currentSrc).catch(() => null);
      if (data) picture.src = data;
      else picture.remove();
    }),
  );
  const fonts = fontsIn(element);
  const rules = rulesOfPage().filter((rule) => {
    const family = /^@font-face.*font-family:\s*"?([^";]+)/s.exec(rule)?.[1];
    return family === undefined || fonts.has(family);
  });
  const style = document.createElementNS(XHTML, 'style');
  style.textContent = await withFilesInside(rules.join('\n'));

  const { offsetWidth: width, offsetHeight: height } = element;
  const page = document.createElementNS(XHTML, 'div');
  page.setAttribute('style', `width:${width}px;height:${height}px`);
  page.append(style, copy);
  const inside = new XMLSerializer().serializeToString(page).replace(NOT_IN_XML, '');
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">` +
    `<foreignObject width="100%" height="100%">${inside}</foreignObject></svg>`
  );
}

async function capture(view: DrawnView, type: string, quality: number): Promise<Blob> {
  const element = view.current as unknown as HTMLElement | null;
  if (!element) throw new Error('nothing to capture');
  const picture = new Image();
  // A `data:` address: after drawing such a picture from a blob's address, browsers don't let the
  // app read the canvas.
  picture.src = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(await drawing(element))}`;
  await picture.decode();
  const canvas = document.createElement('canvas');
  canvas.width = element.offsetWidth * PIXELS_PER_POINT;
  canvas.height = element.offsetHeight * PIXELS_PER_POINT;
  canvas.getContext('2d')!.drawImage(picture, 0, 0, canvas.width, canvas.height);
  return new Promise((resolve, reject) => {
    const done = (blob: Blob | null) => (blob ? resolve(blob) : reject(new Error('not captured')));
    canvas.toBlob(done, type, quality);
  });
}

export const captureFile = async (view: DrawnView): Promise<string> =>
  URL.createObjectURL(await capture(view, 'image/png', 1));

export const captureJpeg = async (view: DrawnView, quality: number): Promise<string> =>
  toBase64(await capture(view, 'image/jpeg', quality));
