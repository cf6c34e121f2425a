/*
 * Composes SVG scenes out of small drawing helpers and saves each one as a WebP file. The helpers
 * return markup as strings: `rect` is the base of the books, and `put` places the larger drawings
 * from the wren module. `SCENES` joins these strings when the module loads, so the colours and
 * helpers have to be declared above it. `main` then passes the scenes to `draw` one by one.
 */
import { mkdirSync } from 'node:fs';
import { dirname } from 'node:path';

import sharp from 'sharp';

import { openBook, wren } from './pictures/wren';

/**
 * Draws the pictures of empty screens into assets/: the app's bird and its books. They stand on
 * light and on dark ground, and hold no text.
 */
const LEGS = '#8A5A2E';
const WOOD = '#D9A566';
const WOOD_DARK = '#B67F42';
const PAPER = '#FFFDF8';
const PAPER_DARK = '#EADFC9';
/**
 * Shared by several scenes: it is the default of `star` and also colours books, the hook of the
 * frame and the arrow. A new shade shows in all of them.
 */
const AMBER = '#F5A623';
const HONEY = '#F7D296';
const RED = '#D9573A';
const GREEN = '#7FA56B';
const BLUE = '#6F97B8';

/**
 * Where a drawing goes: `x` and `y` are the upper left corner of a square box, in the units of the
 * scene.
 */
interface Place {
  x: number;
  y: number;
  /** The width in the picture. The drawing itself is 512 units wide. */
  width: number;
  /**
   * Degrees around the middle of the box, clockwise when positive.
   */
  turn?: number;
  /**
   * Mirrors left and right inside the same box, so `x` and `y` need no change.
   */
  flip?: boolean;
}

/**
 * SVG applies the last transform first: the drawing is mirrored in its 512 units, scaled, turned
 * around the middle of the scaled box and only then moved. In another order the turn would no
 * longer be around the middle. A width of 240 gives a scale of 0.46875.
 */
const put = (drawing: string, { x, y, width, turn = 0, flip = false }: Place) => {
  const scale = width / 512;
  // Scaling by -1 alone would put the drawing to the left of its box. Moving it by 512 brings it
  // back, so that x becomes 512 - x.
  const mirrored = flip ? 'translate(512 0) scale(-1 1)' : '';
  return `<g transform="translate(${x} ${y}) rotate(${turn} ${width / 2} ${width / 2}) scale(${scale}) ${mirrored}">${drawing}</g>`;
};

/**
 * Passing undefined leaves the colours to `wren` itself; only the eye and the legs are chosen
 * here.
 */
const bird = (place: Place, eye: 'open' | 'closed' = 'open') =>
  put(wren(undefined, { eye, legs: LEGS }), place);

const rect = (x: number, y: number, w: number, h: number, r: number, fill: string) =>
  `<rect x="${x}" y="${y}" width="${w}" height="${h}" rx="${r}" fill="${fill}"/>`;

/**
 * `x` and `y` are the middle and `w` is the full width. The height is an eleventh of it: 520 wide
 * gives radii of 260 and about 23.6.
 */
const shade = (x: number, y: number, w: number) =>
  `<ellipse cx="${x}" cy="${y}" rx="${w / 2}" ry="${w / 22}" fill="#7E4520" opacity=".16"/>`;

/** A standing book, seen from its spine. */
const spine = (x: number, foot: number, w: number, h: number, colour: string, lean = 0) =>
  `<g transform="rotate(${lean} ${x + w} ${foot})">
    ${rect(x, foot - h, w, h, 5, colour)}
    ${rect(x, foot - h + h * 0.14, w, 7, 0, 'rgba(255,253,248,.75)')}
    ${rect(x, foot - h * 0.2, w, 7, 0, 'rgba(255,253,248,.75)')}
    ${rect(x + w - 6, foot - h, 6, h, 3, 'rgba(36,27,14,.12)')}
  </g>`;

/** A lying book, seen from its open side. */
const lying = (x: number, y: number, w: number, h: number, colour: string) => `
  ${rect(x, y, w, h, 8, colour)}
  ${rect(x + 14, y + h * 0.22, w - 14, h * 0.56, 3, PAPER)}
  ${rect(x + 14, y + h * 0.47, w - 14, 3, 0, PAPER_DARK)}`;

/**
 * Drawn at the origin, 150 by 196 units, so the caller has to move and scale it with a group.
 * `mark` comes last to lie on top of the cover, and its coordinates are those of the book, not of
 * the scene.
 */
const closedBook = (colour: string, mark: string) => `
  ${rect(0, 0, 150, 196, 12, colour)}
  ${rect(0, 0, 20, 196, 10, 'rgba(36,27,14,.16)')}
  ${rect(10, 180, 140, 10, 3, PAPER)}
  ${mark}`;

const star = (x: number, y: number, r: number, fill = AMBER) => {
  const points = Array.from({ length: 10 }, (_, at) => {
    // Ten corners, 36 degrees apart, alternate between the full radius and 0.48 of it. Because y
    // grows downwards, starting at -90 degrees points the first tip up: `star(133, 320, 20)`
    // begins at 133.0,300.0 and goes on to 138.6,312.2.
    const angle = (Math.PI / 5) * at - Math.PI / 2;
    const reach = at % 2 ? r * 0.48 : r;
    return `${(x + reach * Math.cos(angle)).toFixed(1)},${(y + reach * Math.sin(angle)).toFixed(1)}`;
  });
  // The stroke has the colour of the fill and rounds the corners. Half of it lies outside, so the
  // star reaches somewhat beyond `r`.
  return `<polygon points="${points.join(' ')}" fill="${fill}" stroke="${fill}" stroke-width="${r * 0.22}" stroke-linejoin="round"/>`;
};

/**
 * Unlike a star, a heart is placed by its upper left corner. `size` is its width, and the height
 * is 0.92 of that. In the plan, `heart(208, 400, 38)` has its middle at x 227, the middle of the
 * second square: 98 + 94 + 35.
 */
const heart = (x: number, y: number, size: number, fill = RED) =>
  `<path transform="translate(${x} ${y}) scale(${size / 100})" d="M50 92C14 64 0 46 0 27C0 10 13 0 27 0C37 0 46 6 50 15C54 6 63 0 73 0C87 0 100 10 100 27C100 46 86 64 50 92Z" fill="${fill}"/>`;

/**
 * The key becomes the file name, and the width and height are both the drawing's units and the
 * pixels of the saved picture. Later shapes cover earlier ones, so shadows come first and birds
 * mostly near the end. What lies outside the given size is cut off, which matters for birds placed
 * at a negative y, such as -18 in the plan.
 */
const SCENES: Record<string, { width: number; height: number; drawing: string }> = {
  // A shelf with room, and the bird that waits for the next book.
  'empty-shelf': {
    width: 600,
    height: 479,
    drawing: `
      ${shade(300, 462, 520)}
      ${rect(40, 34, 520, 420, 26, WOOD)}
      ${rect(66, 60, 468, 170, 12, HONEY)}
      ${rect(66, 256, 468, 172, 12, HONEY)}
      ${rect(66, 60, 468, 16, 8, 'rgba(126,69,32,.16)')}
      ${rect(66, 256, 468, 16, 8, 'rgba(126,69,32,.16)')}
      ${rect(40, 230, 520, 26, 6, WOOD_DARK)}
      ${spine(92, 230, 34, 124, RED)}
      ${spine(130, 230, 28, 106, GREEN)}
      ${spine(164, 230, 34, 132, BLUE, -9)}
      ${rect(420, 178, 60, 52, 10, PAPER)}
      <path d="M450 180C442 140 418 128 404 126C408 148 424 166 450 180ZM450 180C448 134 464 108 482 100C490 126 478 158 450 180Z" fill="${GREEN}"/>
      ${lying(196, 394, 190, 34, AMBER)}
      ${bird({ x: 186, y: 229, width: 240 })}
      ${spine(452, 428, 30, 112, BLUE)}
      ${spine(486, 428, 26, 96, RED)}`,
  },
  // A frame without its picture.
  'no-child-profile': {
    width: 512,
    height: 654,
    drawing: `
      ${shade(256, 632, 400)}
      <path d="M256 28L196 96M256 28L316 96" stroke="${WOOD_DARK}" stroke-width="8" stroke-linecap="round"/>
      <circle cx="256" cy="28" r="12" fill="${AMBER}"/>
      ${rect(86, 88, 340, 306, 34, WOOD)}
      ${rect(114, 116, 284, 250, 18, PAPER)}
      <circle cx="256" cy="208" r="48" fill="${PAPER_DARK}"/>
      <path d="M160 366C160 300 202 270 256 270C310 270 352 300 352 366Z" fill="${PAPER_DARK}"/>
      ${star(360, 156, 17)}
      ${lying(118, 590, 260, 40, RED)}
      ${lying(140, 552, 222, 38, GREEN)}
      ${bird({ x: 116, y: 366, width: 270 })}`,
  },
  // A week with its books.
  'reading-plan': {
    width: 560,
    height: 537,
    drawing: `
      ${shade(290, 520, 460)}
      ${rect(60, 170, 440, 340, 34, PAPER)}
      <path d="M60 204a34 34 0 0 1 34-34h372a34 34 0 0 1 34 34v46H60Z" fill="${RED}"/>
      ${[150, 410].map((x) => rect(x - 9, 146, 18, 54, 9, WOOD_DARK)).join('')}
      ${[0, 1, 2, 3].map((at) => rect(98 + at * 94, 284, 70, 70, 18, at < 2 ? HONEY : PAPER_DARK)).join('')}
      ${[0, 1, 2, 3].map((at) => rect(98 + at * 94, 382, 70, 70, 18, at === 1 ? HONEY : PAPER_DARK)).join('')}
      ${star(133, 320, 20)}${star(227, 320, 20)}
      ${heart(208, 400, 38)}
      ${bird({ x: 190, y: -18, width: 272 })}`,
  },
  // The last page of the day.
  'reading-log': {
    width: 460,
    height: 520,
    drawing: `
      <path d="M338 60a82 82 0 1 0 70 124a92 92 0 0 1-70-124Z" fill="${HONEY}"/>
      ${star(96, 92, 15, HONEY)}${star(186, 44, 10, HONEY)}${star(64, 186, 9, HONEY)}
      <path d="M10 446C120 420 320 424 450 452" stroke="${WOOD_DARK}" stroke-width="22" stroke-linecap="round" fill="none"/>
      <path d="M396 440C410 402 440 396 456 398C452 424 430 440 396 440ZM52 440C34 408 14 404 2 406C6 428 22 442 52 440Z" fill="${GREEN}"/>
      ${put(openBook(), { x: 14, y: 200, width: 270 })}
      ${bird({ x: 134, y: 202, width: 330 }, 'closed')}`,
  },
  // A book that somebody dreams of.
  wishlist: {
    width: 420,
    height: 541,
    drawing: `
      ${shade(214, 524, 300)}
      <path d="M240 214C236 300 214 330 196 372" stroke="${WOOD_DARK}" stroke-width="6" fill="none" stroke-linecap="round"/>
      ${heart(128, 14, 226)}
      <path d="M168 58C150 66 144 86 150 104" stroke="#fff" stroke-width="12" stroke-linecap="round" opacity=".5" fill="none"/>
      <g transform="translate(196 84) scale(.62)">${closedBook(AMBER, star(84, 88, 34, PAPER))}</g>
      ${star(62, 152, 15)}${star(380, 270, 12)}
      ${bird({ x: 70, y: 288, width: 300, turn: 6 })}`,
  },
  // Books on their way to somebody else.
  'off-shelf': {
    width: 528,
    height: 492,
    drawing: `
      ${shade(264, 476, 440)}
      ${spine(150, 290, 50, 170, BLUE, -8)}
      ${spine(214, 290, 44, 150, RED)}
      <path d="M70 250H458L430 462a16 16 0 0 1-16 14H114a16 16 0 0 1-16-14Z" fill="${WOOD}"/>
      <path d="M70 250H458L454 284H74Z" fill="${WOOD_DARK}"/>
      <path d="M70 250L16 318L78 336L104 270ZM458 250L512 318L450 336L424 270Z" fill="${HONEY}"/>
      ${heart(228, 336, 74, PAPER)}
      ${bird({ x: 232, y: 52, width: 290, flip: true })}`,
  },
  // Books that go together.
  'book-lists': {
    width: 256,
    height: 296,
    drawing: `
      ${lying(20, 248, 216, 40, RED)}
      ${lying(38, 210, 190, 38, GREEN)}
      ${lying(24, 172, 186, 38, AMBER)}
      ${bird({ x: 14, y: -6, width: 258 })}`,
  },
  // A large bird and two small ones on their way to a book.
  'child-profile-follow-left': {
    width: 584,
    height: 361,
    drawing: `
      ${shade(290, 344, 540)}
      ${bird({ x: 330, y: 144, width: 280 })}
      ${bird({ x: 206, y: 214, width: 184 })}
      ${bird({ x: 88, y: 234, width: 158 })}
      <g transform="translate(14 250) scale(.44)">${closedBook(AMBER, star(84, 88, 34, PAPER))}</g>`,
  },
  'capsule-guide-arrow': {
    width: 216,
    height: 176,
    drawing: `
      <g stroke="${AMBER}" stroke-width="13" stroke-linecap="round" stroke-linejoin="round" fill="none">
        <path d="M196 20C150 8 106 26 104 60C102 92 142 92 138 62C134 28 70 44 46 148"/>
        <path d="M18 112L44 152L84 128"/>
      </g>`,
  },
};

async function draw(name: string, { width, height, drawing }: (typeof SCENES)[string]) {
  // There is no rectangle behind the drawing, so the ground stays transparent.
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${drawing}</svg>`;
  const path = `assets/images/empty-states/${name}.webp`;
  mkdirSync(dirname(path), { recursive: true });
  // The density is twice the default of 72, so the shapes are rendered larger and then reduced,
  // which smooths their edges. Both sizes have the proportions of the viewBox, so `resize` crops
  // nothing of note.
  await sharp(Buffer.from(svg), { density: 144 })
    .resize(width, height)
    .webp({ quality: 86, alphaQuality: 90, effort: 6 })
    .toFile(path);
}

async function main() {
  // A scene that fails stops the loop: the files before it are already written, and those after it
  // keep their old state.
  for (const [name, scene] of Object.entries(SCENES)) await draw(name, scene);
}

void main();
