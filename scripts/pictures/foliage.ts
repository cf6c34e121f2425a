/*
 * Composes SVG markup as plain strings, without an svg element around it. Small builders draw a
 * leaf, berry or star around its own origin, and `at` turns, scales and moves it to its spot. The
 * seasons and the night scene are lists of such calls, painted in the order they are written, so a
 * later piece covers an earlier one. The seasons are shifted down together when they are exported,
 * while the night scene keeps its coordinates as written.
 */
import { WREN, wren } from './wren';

/*
 * A branch that reaches into the page from its left side, once for each season. Drawn in a square of
 * 512; the lower right stays free for the page's own content.
 */

const BARK = '#B67F42';
const BARK_DARK = '#8A5A2E';

/**
 * The point is where the drawing's own origin lands: the base of a leaf, a maple blade or a sprig,
 * but the centre of a blossom, bud, berry or star.
 */
interface Spot {
  x: number;
  y: number;
  size: number;
  /** In degrees; 0 grows to the right. */
  turn?: number;
}

/**
 * SVG applies these from right to left: the drawing is scaled and turned around its own origin,
 * and moved last. In another order, the turn would swing it around the corner of the page.
 * Drawings are made for a size of 100, so a size of 62 scales by 0.62.
 */
const at = ({ x, y, size, turn = 0 }: Spot, drawing: string) =>
  `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${size / 100})">${drawing}</g>`;

/** Folded along its middle, like the bird's wing. */
const leaf = (spot: Spot, [light, dark]: readonly [string, string]) =>
  at(
    spot,
    `<path d="M0 0C24 -34 70 -34 100 0Z" fill="${light}"/><path d="M0 0C24 34 70 34 100 0Z" fill="${dark}"/>`,
  );

/**
 * The fill must be off, or SVG would fill the area between the curve and its chord with black.
 */
const twig = (path: string, width: number, colour = BARK) =>
  `<path d="${path}" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" fill="none"/>`;

/**
 * Spreads the copies evenly over a full turn, starting at 0. Five petals stand at 0, 72, 144, 216
 * and 288 degrees.
 */
const around = (count: number, petal: (turn: number) => string) =>
  Array.from({ length: count }, (_, n) => petal((360 / count) * n)).join('');

/**
 * Each petal points up from just above the origin, so turning it around the origin is enough to
 * place it. The heart comes last and covers the inner ends of the petals, which start 6 units from
 * the centre, inside its radius of 11.
 */
const blossom = (spot: Spot, petals = '#F4C3BC', heart = '#F5A623') =>
  at(
    spot,
    around(
      5,
      (turn) =>
        `<path transform="rotate(${turn})" d="M0 -6C-30 -18 -26 -52 0 -46C26 -52 30 -18 0 -6Z" fill="${petals}"/>`,
    ) + `<circle r="11" fill="${heart}"/>`,
  );

const bud = (spot: Spot) => at(spot, '<ellipse rx="22" ry="28" fill="#E9A39B"/>');

/**
 * With a radius of 50, the size is the berry's diameter: 34 gives a berry 34 wide.
 */
const berry = (spot: Spot, colour = '#D9573A') =>
  at(
    spot,
    `<circle r="50" fill="${colour}"/><circle cx="-16" cy="-18" r="11" fill="#fff" opacity=".55"/>`,
  );

/** A maple leaf, folded in the middle. */
const maple = (spot: Spot, [light, dark]: readonly [string, string]) => {
  // The upper half, closed along the axis from 0 to 104. The lower half is the same path mirrored
  // by scale(1 -1), so a change here keeps the leaf symmetrical.
  const half = 'M0 0L14 -8L40 -42L44 -26L66 -36L62 -18L104 0L0 0Z';
  // The stalk is painted first, so the halves cover its inner end. It reaches back to -34, behind
  // the spot, which marks the base of the blade. Outlines in the fill's own colour soften the
  // points.
  return at(
    spot,
    `<path d="M-34 0H8" stroke="${dark}" stroke-width="6" stroke-linecap="round"/>
     <path d="${half}" fill="${light}" stroke="${light}" stroke-width="5" stroke-linejoin="round"/>
     <path transform="scale(1 -1)" d="${half}" fill="${dark}" stroke="${dark}" stroke-width="5" stroke-linejoin="round"/>`,
  );
};

/** The end of a pine twig: its needles lean forward on both sides. */
const sprig = (spot: Spot, [light, dark]: readonly [string, string]) => {
  // Side -1 points the needles up, 1 down, as y grows downwards in SVG. They get flatter towards
  // the tip: at x = 0 a needle rises by 30, at x = 65 by 30 - 13 = 17.
  const needles = (side: 1 | -1) =>
    [0, 13, 26, 39, 52, 65].map((x) => `M${x} 0l30 ${side * (30 - x / 5)}`).join('');
  const line = 'stroke-width="7" stroke-linecap="round" fill="none"';
  return at(
    spot,
    `<path d="${needles(-1)}" stroke="${light}" ${line}/>
     <path d="${needles(1)}M-6 0H100" stroke="${dark}" ${line}/>`,
  );
};

/**
 * The negative scale mirrors the wren, which then looks right. Mirroring puts it to the left of
 * the origin, so it is moved by x + width and ends up between x and x + width. In winter, its legs
 * end at 352 * 230 / 512 - 32, about 126, which is right at the branch.
 */
const bird = (x: number, y: number, width: number, eye: 'open' | 'closed' = 'open') =>
  `<g transform="translate(${x + width} ${y}) scale(${-width / 512} ${width / 512})">${wren(WREN, { eye, legs: BARK_DARK })}</g>`;

/**
 * Each pair is the light half, then the dark half. Without `as const` these would be string
 * arrays, which the leaf builders' pair type doesn't accept.
 */
const FRESH = ['#A9C78F', '#8AB077'] as const;
const GREEN = ['#8FB57C', '#6E9A5C'] as const;
const DEEP = ['#7FA56B', '#5F8A55'] as const;
const GOLD = ['#F7C46A', '#F0A93A'] as const;
const ORANGE = ['#EE9A4A', '#DC7B31'] as const;
const RED = ['#E07A50', '#C85B36'] as const;

/**
 * The keys become the season names in FOLIAGE. Twigs come before the leaves that hide their ends.
 * Winter's snow is a second, thinner stroke about 11 units above the branch, so it has to follow
 * the branch to lie on it.
 */
const BRANCHES = {
  spring: `
    ${twig('M-10 150C90 138 170 150 250 110C310 80 360 78 420 92', 15)}
    ${twig('M110 142C150 190 170 220 176 268', 9)}
    ${twig('M250 110C270 70 300 48 330 40', 8)}
    ${leaf({ x: 420, y: 92, size: 62, turn: 12 }, FRESH)}
    ${leaf({ x: 330, y: 40, size: 52, turn: -24 }, FRESH)}
    ${leaf({ x: 176, y: 266, size: 60, turn: 74 }, FRESH)}
    ${leaf({ x: 40, y: 148, size: 64, turn: 62 }, FRESH)}
    ${leaf({ x: 214, y: 126, size: 56, turn: 66 }, FRESH)}
    ${blossom({ x: 70, y: 118, size: 96 })}
    ${blossom({ x: 170, y: 128, size: 78 }, '#F8D8D2')}
    ${blossom({ x: 274, y: 86, size: 98 })}
    ${blossom({ x: 150, y: 214, size: 80 })}
    ${blossom({ x: 368, y: 78, size: 74 }, '#F8D8D2')}
    ${bud({ x: 190, y: 262, size: 46 })}
    ${bud({ x: 322, y: 42, size: 44 })}`,
  summer: `
    ${twig('M-10 128C90 132 180 122 262 96C320 78 370 84 430 70', 15)}
    ${twig('M96 130C140 170 168 214 170 262', 9)}
    ${leaf({ x: 426, y: 70, size: 84, turn: -8 }, GREEN)}
    ${leaf({ x: 356, y: 80, size: 86, turn: 44 }, DEEP)}
    ${leaf({ x: 340, y: 82, size: 80, turn: -42 }, GREEN)}
    ${leaf({ x: 262, y: 98, size: 96, turn: 54 }, GREEN)}
    ${leaf({ x: 240, y: 102, size: 90, turn: -48 }, DEEP)}
    ${leaf({ x: 150, y: 124, size: 92, turn: -56 }, GREEN)}
    ${leaf({ x: 60, y: 130, size: 88, turn: -50 }, DEEP)}
    ${leaf({ x: 24, y: 130, size: 104, turn: 58 }, GREEN)}
    ${leaf({ x: 170, y: 256, size: 96, turn: 84 }, GREEN)}
    ${leaf({ x: 160, y: 214, size: 80, turn: 146 }, DEEP)}
    ${leaf({ x: 154, y: 196, size: 84, turn: 18 }, DEEP)}
    ${twig('M200 116C210 140 208 158 206 172M200 116C226 140 236 152 240 166', 5, BARK_DARK)}
    ${berry({ x: 204, y: 186, size: 34 })}
    ${berry({ x: 244, y: 180, size: 34 })}`,
  autumn: `
    ${twig('M-10 120C80 134 170 116 250 108C316 102 370 78 420 84', 15)}
    ${twig('M90 128C130 170 150 210 148 254', 9)}
    ${twig('M250 108C276 76 300 58 330 50', 8)}
    ${maple({ x: 412, y: 84, size: 84, turn: 14 }, GOLD)}
    ${maple({ x: 338, y: 46, size: 78, turn: -30 }, ORANGE)}
    ${maple({ x: 320, y: 116, size: 92, turn: 62 }, ORANGE)}
    ${maple({ x: 236, y: 130, size: 104, turn: 72 }, GOLD)}
    ${maple({ x: 178, y: 92, size: 84, turn: -58 }, RED)}
    ${maple({ x: 78, y: 104, size: 88, turn: -66 }, GOLD)}
    ${maple({ x: 36, y: 148, size: 108, turn: 66 }, RED)}
    ${maple({ x: 148, y: 274, size: 100, turn: 84 }, ORANGE)}
    ${maple({ x: 170, y: 196, size: 74, turn: 14 }, GOLD)}
    ${maple({ x: 296, y: 286, size: 66, turn: 118 }, GOLD)}`,
  // Its bird needs room above the branch.
  winter: `<g transform="translate(0 44)">
    ${twig('M-10 140C90 152 180 128 262 124C330 120 380 98 420 104', 16)}
    ${twig('M84 146C124 188 140 222 138 262', 9)}
    ${twig('M262 124C300 140 322 160 336 186', 8)}
    ${twig('M-8 129C90 141 180 117 262 113C300 111 330 103 372 95', 8, '#FFFDF8')}
    ${sprig({ x: 410, y: 104, size: 88, turn: 4 }, DEEP)}
    ${sprig({ x: 380, y: 106, size: 74, turn: 56 }, GREEN)}
    ${sprig({ x: 330, y: 176, size: 84, turn: 66 }, DEEP)}
    ${sprig({ x: 24, y: 146, size: 92, turn: 66 }, GREEN)}
    ${sprig({ x: 138, y: 250, size: 96, turn: 92 }, DEEP)}
    ${sprig({ x: 132, y: 216, size: 76, turn: 28 }, GREEN)}
    ${sprig({ x: 116, y: 186, size: 76, turn: 138 }, DEEP)}
    ${berry({ x: 92, y: 168, size: 36 })}
    ${berry({ x: 122, y: 176, size: 30 })}
    ${berry({ x: 292, y: 148, size: 34 })}
    ${berry({ x: 268, y: 142, size: 26 })}
    ${bird(142, -32, 230)}</g>`,
};

/** The branches, moved down a little, since the phone's status bar may cover the upper edge. */
export const FOLIAGE = Object.entries(BRANCHES).map(([season, drawing]) => ({
  season,
  drawing: `<g transform="translate(0 72)">${drawing}</g>`,
}));

/**
 * Its four tips lie 50 from the centre, so the size is the distance from tip to tip.
 */
const star = (x: number, y: number, size: number) =>
  at(
    { x, y, size },
    '<path d="M0 -50C6 -14 14 -6 50 0C14 6 6 14 0 50C-6 14 -14 6 -50 0C-14 -6 -6 -14 0 -50Z" fill="#F5B94E"/>',
  );

/** A branch at night: the bird sleeps in front of the moon. */
export const MOONLIGHT = `
  <path d="M214 92a112 112 0 1 0 108 150a126 126 0 0 1 -108 -150Z" fill="#F7D296"/>
  ${star(352, 128, 46)}
  ${star(58, 116, 34)}
  ${star(420, 222, 26)}
  ${twig('M-10 318C90 328 180 306 262 300C318 296 356 284 398 288', 15)}
  ${twig('M96 322C128 352 142 380 142 408', 8)}
  ${leaf({ x: 396, y: 288, size: 62, turn: 6 }, DEEP)}
  ${leaf({ x: 330, y: 294, size: 58, turn: 58 }, GREEN)}
  ${leaf({ x: 40, y: 322, size: 66, turn: 60 }, GREEN)}
  ${leaf({ x: 142, y: 402, size: 66, turn: 84 }, DEEP)}
  ${bird(140, 142, 232, 'closed')}`;
