/** The app's bird and what it reads, folded of paper: drawn in a square of 512, looking left. */
export interface Colours {
  body: string;
  /**
   * Also the shaded side of the tail.
   */
  wing: string;
  light: string;
  /**
   * The fox takes its cream from here.
   */
  belly: string;
  beak: string;
  /**
   * Only the book uses it; the bird's drawing leaves it out.
   */
  cover: string;
}

/**
 * The default for both the bird and the book. A call with other colours has to give a full set,
 * since nothing is merged with these.
 */
export const WREN: Colours = {
  body: '#B0682F',
  wing: '#7E4520',
  light: '#D08A4A',
  belly: '#F8E7CD',
  beak: '#F5A623',
  cover: '#E58A0F',
};

const INK = '#241B0E';
const PAGE = '#FFFDF8';

/**
 * Both eyes are centred around x = 176, so one can replace the other without moving anything. The
 * keys are also the values that `eye` may take.
 */
const EYES = {
  open: `<circle cx="176" cy="146" r="15" fill="${INK}"/><circle cx="181" cy="141" r="5" fill="#fff"/>`,
  closed: `<path d="M160 146Q176 164 192 146" stroke="${INK}" stroke-width="8" stroke-linecap="round" fill="none"/>`,
};

/**
 * The legs start at 320, inside the body, and are painted before it, so the body hides their upper
 * ends. Belly, wing and eye lie on top of the body and must follow it.
 */
export const wren = (
  { body, wing, light, belly, beak }: Colours = WREN,
  { eye = 'open', legs = INK }: { eye?: keyof typeof EYES; legs?: string } = {},
) => `
<path d="M340 232L424 92L452 112L392 262Z" fill="${light}"/>
<path d="M452 112L470 150L392 262Z" fill="${wing}"/>
<path d="M234 320V352M278 320V352" stroke="${legs}" stroke-width="10" stroke-linecap="round"/>
<path d="M120 170C120 104 172 66 226 78C268 87 286 118 318 148C352 180 392 196 400 236C408 290 340 334 262 330C176 326 120 262 120 170Z" fill="${body}"/>
<path d="M124 196C136 274 190 326 262 330C300 332 336 322 362 304C300 306 250 286 222 250C196 216 160 196 124 196Z" fill="${belly}"/>
<path d="M222 172L384 214L316 288C262 282 224 236 222 172Z" fill="${wing}"/>
<path d="M222 172L384 214L270 236Z" fill="${light}"/>
<path d="M126 140L70 166L122 178Z" fill="${beak}"/>
${EYES[eye]}`;

/**
 * Drawn in the bird's square, in its lower part. The pages reach down to 416 in the middle and 390
 * at the sides, and the cover starts at 414 and 386. This small overlap leaves no gap between
 * them.
 */
export const openBook = ({ cover }: Colours = WREN) => `
<path d="M256 416C206 380 128 372 60 390V318C128 300 206 306 256 330C306 306 384 300 452 318V390C384 372 306 380 256 416Z" fill="${PAGE}"/>
<path d="M256 442C206 404 128 396 60 414V386C128 368 206 376 256 414C306 376 384 368 452 386V414C384 396 306 404 256 442Z" fill="${cover}"/>
<path d="M256 332V420" stroke="${cover}" stroke-width="6"/>`;

/** The bird and its book in one colour, for icons that the phone tints. */
export const silhouette = (colour: string) => `
<mask id="lines"><rect width="512" height="512" fill="#fff"/>
<circle cx="176" cy="146" r="17"/>
<path d="M222 172L384 214L316 288C262 282 224 236 222 172Z" fill="none" stroke="#000" stroke-width="14" stroke-linejoin="round"/>
<path d="M256 330V424" stroke="#000" stroke-width="14"/></mask>
<g mask="url(#lines)" fill="${colour}">
<path d="M340 232L424 92L470 150L392 262ZM126 140L70 166L122 178Z"/>
<path d="M120 170C120 104 172 66 226 78C268 87 286 118 318 148C352 180 392 196 400 236C408 290 340 318 262 314C176 310 120 262 120 170Z"/>
<path d="M256 442C206 404 128 396 60 414V330C128 312 206 318 256 342C306 318 384 312 452 330V414C384 396 306 404 256 442Z"/></g>`;
