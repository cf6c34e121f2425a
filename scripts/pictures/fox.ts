/*
 * Turns a pose into the SVG markup of one still picture, without an svg element around it. The
 * pose moves the tail, one ear, the head and a page of the book separately, while the body, legs
 * and paws stay put. Nothing is remembered between calls, so an animation is a row of calls with
 * changing poses.
 */
import { WREN } from './wren';

/** A fox with a book: sits on an edge, its feet hanging over it. Drawn 480 wide and 560 high. */
export interface FoxPose {
  /**
   * These names are the keys of EYES, by which the pose picks its drawing.
   */
  eyes: 'reading' | 'shut';
  /** In degrees. */
  tail: number;
  /**
   * In degrees as well. It turns only the ear on the left of the picture, and a positive value
   * tips it outwards.
   */
  ear: number;
  /** How far a page has turned, from 0 to 1. Null while none is turning. */
  page: number | null;
  /** How far the head has sunk. */
  nod: number;
}

const FUR = '#E2823C';
const SHADE = '#C9672A';
/**
 * Taken from the bird, so a change to WREN's wing or belly recolours the fox, too.
 */
const SOCKS = WREN.wing;
const CREAM = WREN.belly;
const INK = '#241B0E';
const PAPER = '#FFFDF8';
const PAPER_DARK = '#EADFC9';
const COVER = '#6F97B8';
const COVER_DARK = '#557C9D';

/**
 * The eyes sit 54 to either side of the middle at 240. The glint is shifted to the right in both,
 * so the light seems to come from one side.
 */
const EYES = {
  reading: [186, 294]
    .map(
      (x) =>
        `<circle cx="${x}" cy="226" r="13" fill="${INK}"/><circle cx="${x + 4}" cy="222" r="4.5" fill="#fff"/>`,
    )
    .join(''),
  shut: [186, 294]
    .map(
      (x) =>
        `<path d="M${x - 15} 224q15 15 30 0" stroke="${INK}" stroke-width="7" stroke-linecap="round" fill="none"/>`,
    )
    .join(''),
};

/**
 * The outline has the fill's colour, so it rounds the corners and makes the shape larger by half
 * the width on each side.
 */
const round = (colour: string, width = 14) =>
  `fill="${colour}" stroke="${colour}" stroke-width="${width}" stroke-linejoin="round"`;

/** The book, seen from its cover, as by somebody who sits opposite the fox. */
function book(page: number | null): string {
  // A page that turns stands up in the middle and leans to the other side.
  const lean = page === null ? 0 : Math.cos(Math.PI * page);
  // The page's outer edge moves from x = 332 at 0, over 240 at 0.5, to 148 at 1, and its top rises
  // from 350 to 324 halfway. So 0 still draws a page lying on the right, and only null draws none.
  const turning =
    page === null
      ? ''
      : `<path d="M240 372L${(240 + 92 * lean).toFixed(1)} ${(350 - 26 * (1 - Math.abs(lean))).toFixed(1)}V400L240 420Z" fill="${PAPER}" stroke="${PAPER_DARK}" stroke-width="3"/>`;
  return `
    <path d="M240 374C206 352 160 350 128 358V440H352V358C320 350 274 352 240 374Z" fill="${PAPER}"/>
    ${turning}
    <path d="M240 392C204 372 156 370 120 378V478C156 470 204 474 240 492Z" ${round(COVER, 6)}/>
    <path d="M240 392C276 372 324 370 360 378V478C324 470 276 474 240 492Z" ${round(COVER_DARK, 6)}/>
    <path d="M166 408C180 406 194 408 206 412" stroke="${PAPER}" stroke-width="8" stroke-linecap="round" fill="none" opacity=".8"/>`;
}

/**
 * Painted from back to front: the tail, the body, the head, then the book and at last the paws
 * that hold it. The nod moves the head with its ears and eyes down, behind the book.
 */
export const fox = ({ eyes, tail, ear, page, nod }: FoxPose) => `
  <g transform="rotate(${tail} 330 480)">
    <path d="M310 500C410 512 470 456 464 372C462 330 440 300 420 290C418 340 396 356 376 380C352 410 330 440 310 500Z" ${round(SHADE, 4)}/>
    <path d="M464 372C462 330 440 300 420 290C418 320 410 338 400 352C424 352 444 366 456 396C462 390 464 382 464 372Z" ${round(CREAM, 4)}/>
  </g>
  <path d="M172 480V532M308 480V532" stroke="${SOCKS}" stroke-width="44" stroke-linecap="round"/>
  <path d="M168 300C132 370 128 450 146 504H334C352 450 348 370 312 300Z" ${round(FUR, 8)}/>
  <path d="M190 300C176 340 180 380 240 392C300 380 304 340 290 300Z" fill="${CREAM}"/>
  <g transform="translate(0 ${nod})">
  <g transform="rotate(${-ear} 150 130)">
    <path d="M112 176L104 48L206 118Z" ${round(FUR)}/>
    <path d="M128 138L124 82L168 114Z" ${round(SOCKS, 8)}/>
  </g>
  <path d="M368 176L376 48L274 118Z" ${round(SHADE)}/>
  <path d="M352 138L356 82L312 114Z" ${round(SOCKS, 8)}/>
  <path d="M240 104C314 104 366 144 378 208C386 226 396 236 410 244C370 296 306 322 240 322C174 322 110 296 70 244C84 236 94 226 102 208C114 144 166 104 240 104Z" fill="${FUR}"/>
  <path d="M240 104C314 104 366 144 378 208C386 226 396 236 410 244C370 296 306 322 240 322Z" fill="${SHADE}" opacity=".45"/>
  <path d="M70 244C110 296 174 322 240 322C306 322 370 296 410 244C356 226 300 238 266 262C256 232 252 196 240 176C228 196 224 232 214 262C180 238 124 226 70 244Z" fill="${CREAM}"/>
  <path d="M222 270Q240 262 258 270Q254 288 240 292Q226 288 222 270Z" ${round(INK, 4)}/>
  ${EYES[eyes]}
  </g>
  ${book(page)}
  <path d="M122 436q18 -14 34 2M358 436q-18 -14 -34 2" stroke="${SOCKS}" stroke-width="30" stroke-linecap="round" fill="none"/>`;
