/**
 * Builds a book cover as one string of HTML. The caller picks a method of `LAYOUTS` and hands it a
 * sheet with the look, the book, a function that draws emoji and a source of random numbers. The
 * method lists its pieces from back to front, usually ground, drawings, pictures, title and lines
 * of text, and joins them, so their order decides what covers what. All measures are pixels on one
 * area of 480 by 640, which drawings, pictures and text boxes share. Nothing is kept between two
 * covers.
 */
export const WIDTH = 480;
export const HEIGHT = 640;

/**
 * Follows the keys of `LAYOUTS`, so a new method there is a valid layout at once, while renaming
 * one breaks whatever names it.
 */
export type Layout = keyof typeof LAYOUTS;

/**
 * The name goes into the class of the title's box as it stands, so each one needs a style rule of
 * the same name.
 */
export type Face =
  'kuaile' | 'xiaowei' | 'brush' | 'round' | 'chewy' | 'lilita' | 'bubble' | 'hand';

/** What a layout needs to draw a cover. */
export type Look = {
  /**
   * The position counts, and each layout gives the four its own names: `night` reads them as top,
   * bottom, glow and ink. The fourth colours the title in every layout, and `stars` takes the
   * third.
   */
  colours: [ground: string, deep: string, accent: string, title: string];
  /** The one picture that a child will remember. */
  main: string;
  /** Smaller pictures around it, separated by blanks. */
  more?: string;
  face: Face;
};

/**
 * Only `reader` draws the badge; the other layouts ignore it.
 */
type Book = { title: string; author: string; publisher: string; badge: string | null };
/** Draws a picture around the point `x`, `y`, `size` wide and turned by `lean` degrees. */
type Picture = (emoji: string, x: number, y: number, size: number, lean?: number) => string;
/**
 * The sums expect `random` to return 0 up to 1, as `Math.random` does. The same sequence of
 * numbers gives the same stars and houses again.
 */
export type Sheet = { art: Look; book: Book; picture: Picture; random: () => number };

/**
 * Dropping empty pieces makes double blanks harmless and turns a missing text into an empty list.
 * Layouts that take the list apart then get undefined for a picture that isn't there, which is why
 * they test `a`, `b` and `c` before they draw them.
 */
const each = (text: string | undefined) => (text ?? '').split(' ').filter(Boolean);

/**
 * Each drawing has the size of the whole cover, even for a single strip, so that its coordinates
 * match those of the pictures and text boxes.
 */
const svg = (inside: string) =>
  `<svg viewBox="0 0 ${WIDTH} ${HEIGHT}" width="${WIDTH}" height="${HEIGHT}">${inside}</svg>`;

/**
 * With word granularity the pieces include punctuation, so joining them loses nothing of the
 * title. That is also why the break before "：" and "，" has to be taken out again: neither should
 * begin a line.
 */
const segments = new Intl.Segmenter('zh', { granularity: 'word' });

/** Lets a Chinese title break between words only; "|" breaks it by hand. */
const words = (text: string) =>
  [...segments.segment(text)]
    .map(({ segment }) => segment)
    .join('<wbr>')
    .replace(/<wbr>(?=[：，])/g, '')
    .replace('|', '<br>');

/** A box that the title fills as large as it can. */
const title = (
  { art, book }: Sheet,
  [x, y, width, height]: [number, number, number, number],
  style = '',
) =>
  `<div class="title ${art.face}" style="left:${x}px;top:${y}px;width:${width}px;height:${height}px;color:${art.colours[3]};${style}"><span>${words(book.title)}</span></div>`;

/**
 * `style` comes last, so it wins over `top` and `color` if it sets them, too.
 */
const line = (text: string, y: number, colour: string, style = '') =>
  `<div class="line" style="top:${y}px;color:${colour};${style}">${text}</div>`;

const ground = (css: string) => `<div class="ground" style="background:${css}"></div>`;

/**
 * Fills everything from a curved upper edge down to the foot of the cover, so a later hill covers
 * the lower part of an earlier one. With `y` 440 and `swing` 46, the edge starts at 440, is pulled
 * up towards 394, then down towards 486, and ends at 412.4 on the right.
 */
const hills = (colour: string, y: number, swing: number, opacity = 1) =>
  `<path d="M0 ${y} C ${WIDTH * 0.3} ${y - swing}, ${WIDTH * 0.55} ${y + swing}, ${WIDTH} ${y - swing * 0.6} V ${HEIGHT} H 0 Z" fill="${colour}" opacity="${opacity}"/>`;

/**
 * One round of the loop draws a crest and a mirrored trough, together 80 wide. Nine of them reach
 * from -80 to 640, moved by `shift`, so the water spans the whole width as long as `shift` stays
 * between -160 and 80. Different shifts keep the crests of two waves from lining up.
 */
const wave = (colour: string, y: number, shift: number) => {
  let path = `M${-80 + shift} ${y}`;
  for (let x = 0; x < 9; x++) path += ` q 20 -22 40 0 t 40 0`;
  return `<path d="${path} V ${HEIGHT} H -80 Z" fill="${colour}"/>`;
};

/**
 * Takes four random numbers for each star, in the order size, x, y, opacity. The radius lies
 * between 0.8 and 3, and no star's centre lies lower than `below`.
 */
const stars = ({ random, art }: Sheet, count: number, below: number) =>
  Array.from({ length: count }, () => {
    const size = 0.8 + random() * 2.2;
    return `<circle cx="${random() * WIDTH}" cy="${random() * below}" r="${size}" fill="${art.colours[2]}" opacity="${0.4 + random() * 0.6}"/>`;
  }).join('');

/** Small pictures left and right of the main one, and one above its shoulder. */
const around = ({ art, picture }: Sheet, x: number, y: number, reach: number, size: number) =>
  each(art.more)
    .map((emoji, at) => {
      // There are three places, so `more` may name three pictures at most: a fourth would find no
      // row, and taking that apart throws. In `night`, with the centre 240, 470 and a reach of
      // 176, they land at 64, 470, at 416, 470 and at about 391, 238.
      const [dx, dy, lean] = [
        [-reach, 0, -10],
        [reach, 0, 10],
        [reach * 0.86, -reach * 1.32, 12],
      ][at];
      return picture(emoji, x + dx, y + dy, size, lean);
    })
    .join('');

export const LAYOUTS = {
  // The curve of the front hill can't sink below 534, the height of its lower control point. Both
  // lines at the foot therefore lie on grass, and are white instead of taking the title's colour.
  hill(sheet: Sheet) {
    const { art, book, picture } = sheet;
    const [sky, grass, light] = art.colours;
    const [a, b, c] = each(art.more);
    return [
      ground(`linear-gradient(${sky}, ${light} 75%)`),
      svg(
        `<circle cx="350" cy="330" r="150" fill="${light}" opacity=".75"/>${hills(grass, 440, 46, 0.45)}${hills(grass, 500, 34)}`,
      ),
      a ? picture(a, 108, 318, 96, -6) : '',
      b ? picture(b, 398, 420, 104) : '',
      picture(art.main, 232, 432, 272),
      c ? picture(c, 74, 520, 78, 8) : '',
      title(sheet, [36, 44, 408, 168]),
      line(book.author, 584, '#ffffff', 'text-shadow:0 1px 3px rgba(0,0,0,.35)'),
      line(book.publisher, 608, '#ffffff', 'font-size:12px;opacity:.85'),
    ].join('');
  },

  // The main picture is centred at 470 and 400 wide, so it runs past the lower edge. The strip
  // from 598 on is drawn after it to give the publisher an even ground, and the author moves up
  // below the title, whose box ends at 212.
  big(sheet: Sheet) {
    const { art, book, picture } = sheet;
    const [flat, deep, light, ink] = art.colours;
    const [a, b, c] = each(art.more);
    return [
      ground(flat),
      svg(`<circle cx="250" cy="610" r="330" fill="${deep}" opacity=".55"/>`),
      picture(art.main, 252, 470, 400, -4),
      a ? picture(a, 84, 300, 92, -14) : '',
      b ? picture(b, 404, 286, 84, 12) : '',
      c ? picture(c, 412, 420, 76, 4) : '',
      title(sheet, [32, 36, 416, 176], 'text-align:left;justify-content:flex-start'),
      line(book.author, 224, ink, 'left:34px;text-align:left;opacity:.9'),
      svg(`<rect y="598" width="480" height="42" fill="${deep}"/>`),
      line(book.publisher, 611, light, 'font-size:12px'),
    ].join('');
  },

  // Has room for one small picture and no line for the publisher; further entries in `more` are
  // ignored.
  dot(sheet: Sheet) {
    const { art, picture, book } = sheet;
    const [flat, deep, light] = art.colours;
    const [a] = each(art.more);
    return [
      ground(flat),
      svg(
        `<circle cx="240" cy="380" r="196" fill="${deep}"/><circle cx="240" cy="380" r="166" fill="${light}" opacity=".9"/>`,
      ),
      picture(art.main, 240, 374, 268),
      a ? picture(a, 392, 528, 112, 10) : '',
      title(sheet, [30, 30, 420, 132]),
      line(book.author, 606, art.colours[3], 'font-size:13px'),
    ].join('');
  },

  // The glow's two stops at .62 and .64 lie so close together that they make an edge: with a
  // radius of 220, a bright disc of about 136 and a faint halo around it. The id `g` counts for
  // the whole page, so no other drawing there may use it for something else.
  night(sheet: Sheet) {
    const { art, book, picture } = sheet;
    const [top, bottom, glow, ink] = art.colours;
    return [
      ground(`linear-gradient(${top}, ${bottom})`),
      svg(
        `<defs><radialGradient id="g"><stop offset="0" stop-color="${glow}" stop-opacity=".95"/><stop offset=".62" stop-color="${glow}" stop-opacity=".85"/><stop offset=".64" stop-color="${glow}" stop-opacity=".22"/><stop offset="1" stop-color="${glow}" stop-opacity="0"/></radialGradient></defs>${stars(sheet, 70, 560)}<circle cx="240" cy="392" r="220" fill="url(#g)"/>${hills(bottom, 560, 26)}`,
      ),
      picture(art.main, 240, 402, 234),
      around(sheet, 240, 470, 176, 74),
      title(sheet, [36, 34, 408, 140]),
      line(book.author, 586, ink),
      line(book.publisher, 610, ink, 'font-size:12px;opacity:.75'),
    ].join('');
  },

  // The main picture comes after the first wave but before the other two, which cover its lower
  // part, so it seems to sit in the water. The second small picture floats in front of all waves.
  sea(sheet: Sheet) {
    const { art, book, picture } = sheet;
    const [sky, water, foam] = art.colours;
    const [a, b] = each(art.more);
    return [
      ground(`linear-gradient(${foam}, ${sky} 70%)`),
      svg(`<circle cx="240" cy="330" r="130" fill="${foam}" opacity=".8"/>${wave(water, 430, 0)}`),
      picture(art.main, 240, 382, 250, -5),
      a ? picture(a, 92, 430, 84, -8) : '',
      svg(
        `<g opacity=".92">${wave(`color-mix(in srgb, ${water} 82%, white)`, 474, -26)}</g>${wave(water, 522, 10)}`,
      ),
      b ? picture(b, 388, 520, 82, 10) : '',
      title(sheet, [34, 36, 412, 156]),
      line(book.author, 586, '#ffffff'),
      line(book.publisher, 610, '#ffffff', 'font-size:12px;opacity:.8'),
    ].join('');
  },

  pattern(sheet: Sheet) {
    const { art, book, picture } = sheet;
    const [flat, deep, label, ink] = art.colours;
    const small = [art.main, ...each(art.more)];
    const rows = Array.from({ length: 8 }, (_, row) =>
      Array.from({ length: 6 }, (_, column) => {
        // The main picture is always in the list, so the remainder never divides by zero. Moving
        // on by two in each row keeps a picture from standing in the same column of the next row
        // when there are three or four: with four, the rows start with 0, 2, 0, 2.
        const emoji = small[(row * 2 + column) % small.length];
        // Even rows start at 24 and odd ones at -24, half a step apart like bricks. The outermost
        // pictures are cut by the edge, so the pattern seems to go on.
        const x = column * 96 + (row % 2 ? 0 : 48) - 24;
        // The lean looks random but depends on the place only, and stays between -25 and 24
        // degrees: row 1, column 2 gives 143, the remainder 43, and so 18.
        return picture(emoji, x, row * 88 + 18, 62, ((row * 37 + column * 53) % 50) - 25);
      }).join(''),
    ).join('');
    return [
      ground(flat),
      rows,
      svg(
        `<rect x="58" y="190" width="364" height="262" rx="130" fill="${deep}"/><rect x="66" y="198" width="348" height="246" rx="122" fill="${label}"/>`,
      ),
      title(sheet, [98, 222, 284, 150]),
      line(book.author, 384, ink, 'font-size:14px'),
      line(book.publisher, 406, ink, 'font-size:12px;opacity:.7'),
    ].join('');
  },

  // The clip holds the moon and the hills inside an arch with a radius of 160. The arch behind it
  // has 172 and shows as a rim of 12. The pictures are drawn outside the clip, so they may overlap
  // the rim.
  window(sheet: Sheet) {
    const { art, book, picture } = sheet;
    const [frame, deep, inside, ink] = art.colours;
    const [a, b] = each(art.more);
    return [
      ground(frame),
      svg(
        `<defs><clipPath id="w"><path d="M80 560 V330 a160 160 0 0 1 320 0 V560 Z"/></clipPath></defs><path d="M68 572 V330 a172 172 0 0 1 344 0 V572 Z" fill="${ink}" opacity=".25"/><g clip-path="url(#w)"><rect width="480" height="640" fill="${inside}"/><circle cx="318" cy="268" r="62" fill="${frame}" opacity=".8"/>${hills(deep, 486, 30, 0.55)}${hills(deep, 524, 20)}</g>`,
      ),
      picture(art.main, 240, 428, 214),
      a ? picture(a, 128, 512, 78, -8) : '',
      b ? picture(b, 350, 306, 70, 12) : '',
      title(sheet, [44, 26, 392, 124]),
      line(book.author, 588, ink),
      line(book.publisher, 611, ink, 'font-size:12px;opacity:.7'),
    ].join('');
  },

  street(sheet: Sheet) {
    const { art, book, picture, random } = sheet;
    const [sky, house, lit, ink] = art.colours;
    // The houses take their random numbers before the stars do, although the stars are drawn
    // first. Another order would change the cover for the same sequence. Seven houses, each 74
    // wide, stand wall to wall from -18 to 500 and so pass both edges.
    const houses = Array.from({ length: 7 }, (_, at) => {
      const x = at * 74 - 18;
      const high = 120 + random() * 90;
      const top = HEIGHT - 70 - high;
      // Two columns of three windows: the remainder of `n` gives the column, the half of it the
      // row. About six in ten are lit, and only these take a second random number, for their
      // brightness.
      const windows = Array.from({ length: 6 }, (_, n) =>
        random() > 0.4
          ? `<rect x="${x + 14 + (n % 2) * 28}" y="${top + 34 + Math.floor(n / 2) * 38}" width="15" height="20" rx="3" fill="${lit}" opacity="${0.5 + random() * 0.5}"/>`
          : '',
      ).join('');
      // The walls end at `top + 18` and the roof rises 30 from there, so the ridge is 12 above
      // `top`. The strip that is drawn later covers the feet of the houses.
      return `<path d="M${x} ${HEIGHT} V${top + 18} l37 -30 l37 30 V${HEIGHT} Z" fill="${house}"/>${windows}`;
    }).join('');
    return [
      ground(`linear-gradient(${sky}, color-mix(in srgb, ${sky} 55%, ${lit}))`),
      svg(`${stars(sheet, 24, 240)}<circle cx="240" cy="356" r="148" fill="${lit}" opacity=".9"/>`),
      svg(houses),
      picture(art.main, 240, 366, 220, -4),
      around(sheet, 240, 512, 168, 80),
      svg(`<rect y="574" width="480" height="66" fill="${house}"/>`),
      title(sheet, [34, 32, 412, 160]),
      line(book.author, 584, ink),
      line(book.publisher, 608, ink, 'font-size:12px;opacity:.75'),
    ].join('');
  },

  // The three lists belong together by index, so `more` may hold three pictures at most. The curve
  // of the upper field is lowest at 272, which leaves the title's box, ending at 190, well inside.
  fact(sheet: Sheet) {
    const { art, book, picture } = sheet;
    const [flat, deep, light, ink] = art.colours;
    const more = each(art.more);
    return [
      ground(flat),
      svg(
        `<path d="M0 0 H480 V232 Q240 312 0 232 Z" fill="${deep}"/><circle cx="240" cy="424" r="142" fill="${light}"/><circle cx="240" cy="424" r="160" fill="none" stroke="${light}" stroke-width="4" stroke-dasharray="2 14" stroke-linecap="round"/>`,
      ),
      picture(art.main, 240, 424, 216),
      ...more.map((emoji, at) =>
        picture(emoji, [76, 408, 402][at], [352, 330, 520][at], 92, [-12, 10, 8][at]),
      ),
      title(sheet, [34, 34, 412, 156]),
      line(book.author, 596, ink),
      line(book.publisher, 618, ink, 'font-size:11px;opacity:.8'),
    ].join('');
  },

  comic(sheet: Sheet) {
    const { art, book, picture } = sheet;
    const [flat, deep, bright, ink] = art.colours;
    // Fourteen rays start every 25.7 degrees, each half as wide as that, so coloured and plain
    // parts are equal. Their length of 700 exceeds the 458 or so from the centre to the farthest
    // corner, and their outer ends never show.
    const rays = Array.from({ length: 14 }, (_, at) => {
      const spread = (angle: number) =>
        `${240 + Math.cos(angle) * 700} ${390 + Math.sin(angle) * 700}`;
      const angle = (at * Math.PI) / 7;
      return `<path d="M240 390 L${spread(angle)} L${spread(angle + Math.PI / 14)} Z" fill="${deep}" opacity=".55"/>`;
    }).join('');
    const [a, b] = each(art.more);
    // The dots come after the rays and before the bright disc. In the title, `paint-order` puts
    // the thick outline behind the letters, which it would otherwise eat into.
    return [
      ground(flat),
      svg(
        `<defs><pattern id="p" width="12" height="12" patternUnits="userSpaceOnUse"><circle cx="6" cy="6" r="2.2" fill="${bright}" opacity=".4"/></pattern></defs>${rays}<rect y="420" width="480" height="220" fill="url(#p)"/><circle cx="240" cy="396" r="150" fill="${bright}"/>`,
      ),
      `<div class="sticker">${picture(art.main, 244, 396, 276, -10)}${a ? picture(a, 96, 512, 118, 8) : ''}${b ? picture(b, 398, 500, 100, -10) : ''}</div>`,
      title(
        sheet,
        [26, 30, 428, 168],
        `transform:rotate(-3deg);-webkit-text-stroke:9px ${deep};paint-order:stroke fill`,
      ),
      line(book.author, 592, ink, `background:${deep};padding:4px 0 28px`),
      line(book.publisher, 614, ink, 'font-size:11px;opacity:.85'),
    ].join('');
  },

  // The wavy shape ends in corners of radius 26, the same as the paper's, so it doesn't stick out
  // at the bottom. The badge is left out if the book has none.
  reader(sheet: Sheet) {
    const { art, book, picture } = sheet;
    const [flat, deep, paper, ink] = art.colours;
    const [a, b] = each(art.more);
    return [
      ground(flat),
      svg(
        `<rect x="24" y="176" width="432" height="400" rx="26" fill="${paper}"/><path d="M24 486 q108 -40 216 0 t216 0 V550 a26 26 0 0 1 -26 26 H50 a26 26 0 0 1 -26 -26 Z" fill="${deep}" opacity=".5"/>`,
      ),
      picture(art.main, 240, 372, 224),
      a ? picture(a, 104, 486, 116, -6) : '',
      b ? picture(b, 376, 486, 116, 6) : '',
      title(sheet, [30, 22, 420, 136]),
      line(book.author, 588, ink),
      line(book.publisher, 611, ink, 'font-size:12px;opacity:.75'),
      book.badge
        ? `<div class="badge" style="background:${deep};color:${paper}">${book.badge}</div>`
        : '',
    ].join('');
  },

  march(sheet: Sheet) {
    const { art, book, picture } = sheet;
    const [flat, deep, light, ink] = art.colours;
    // Rows grow from 74 to 122 towards the front. Each one first lays a half transparent strip
    // down to the foot, so the strips add up, and then its pictures on top. All seven are needed
    // in the first row, where the last is centred at 454; in larger rows some lie beyond the edge.
    const rows = [0, 1, 2, 3].map((row) => {
      const size = 74 + row * 16;
      const y = 292 + row * 78;
      return (
        svg(
          `<rect y="${y + size * 0.3}" width="480" height="${HEIGHT}" fill="${row % 2 ? deep : light}" opacity="${row % 2 ? 0.5 : 0.35}"/>`,
        ) +
        Array.from({ length: 7 }, (_, at) =>
          picture(art.main, at * (size + 4) + (row % 2 ? 0 : -34) + 20, y, size, at % 2 ? 4 : -4),
        ).join('')
      );
    });
    const [a] = each(art.more);
    // The author is white only if the third colour is written exactly `#ffffff`; a short or
    // upper-case form gets the fourth colour.
    return [
      ground(flat),
      a ? picture(a, 400, 208, 92) : '',
      ...rows,
      svg(`<rect y="580" width="480" height="60" fill="${deep}"/>`),
      title(sheet, [32, 28, 416, 148]),
      line(book.author, 588, light === '#ffffff' ? '#ffffff' : ink),
      line(book.publisher, 611, '#ffffff', 'font-size:12px;opacity:.8'),
    ].join('');
  },

  travel(sheet: Sheet) {
    const { art, book, picture } = sheet;
    const [flat, deep, card, ink] = art.colours;
    const cards = each(art.more).map((emoji, at) => {
      // Three cards at most, since a fourth finds no place and throws. Card and picture share one
      // lean so that they look like one piece.
      const [x, y, lean] = [
        [118, 330, -9],
        [352, 354, 8],
        [150, 506, 5],
      ][at];
      return `<div class="postcard" style="left:${x - 84}px;top:${y - 60}px;background:${card};border-color:${deep};transform:rotate(${lean}deg)"></div>${picture(emoji, x, y, 92, lean)}`;
    });
    return [
      ground(flat),
      svg(
        `<path d="M60 250 C 420 190, 460 420, 240 430 S 120 600, 430 590" fill="none" stroke="${deep}" stroke-width="5" stroke-dasharray="3 15" stroke-linecap="round"/>`,
      ),
      ...cards,
      picture(art.main, 348, 498, 178, 10),
      title(sheet, [32, 32, 416, 168]),
      line(book.author, 590, ink),
      line(book.publisher, 613, ink, 'font-size:12px;opacity:.75'),
    ].join('');
  },

  // The title runs downwards in a tall, narrow box on the right, so the pictures keep to the left.
  // The hills grow denser towards the front, from .22 to .9, and the light text needs the last one
  // as its ground.
  scroll(sheet: Sheet) {
    const { art, book, picture } = sheet;
    const [paper, deep, light] = art.colours;
    const [a, b] = each(art.more);
    return [
      ground(`linear-gradient(160deg, ${light}, ${paper})`),
      svg(
        `${hills(deep, 430, 70, 0.22)}${hills(deep, 490, 50, 0.4)}${hills(deep, 560, 26, 0.9)}<circle cx="118" cy="150" r="54" fill="${deep}" opacity=".28"/>`,
      ),
      picture(art.main, 176, 432, 260),
      a ? picture(a, 120, 218, 78, -8) : '',
      b ? picture(b, 232, 268, 62, 8) : '',
      title(
        sheet,
        [320, 40, 124, 420],
        'writing-mode:vertical-rl;text-orientation:upright;letter-spacing:2px',
      ),
      line(book.author, 590, light),
      line(book.publisher, 613, light, 'font-size:12px;opacity:.8'),
    ].join('');
  },

  // Draws the first small picture without a test, so `more` must name at least one. The thread
  // ends at 372, 500, behind the main picture, which seems to hold it.
  thread(sheet: Sheet) {
    const { art, book, picture } = sheet;
    const [paper, black, red] = art.colours;
    return [
      ground(paper),
      svg(
        `<path d="M-10 250 C 120 180, 160 340, 250 300 S 420 180, 400 330 S 180 380, 120 470 S 300 600, 372 500" fill="none" stroke="${red}" stroke-width="6" stroke-linecap="round"/>${[70, 160, 330, 420].map((x, at) => `<rect x="${x - 22}" y="${560 - at * 14}" width="44" height="90" fill="${black}"/><path d="M${x - 30} ${560 - at * 14} l30 -34 l30 34 Z" fill="${black}"/>`).join('')}`,
      ),
      picture(art.main, 384, 480, 150, 12),
      picture(each(art.more)[0], 116, 430, 130),
      title(sheet, [36, 40, 250, 130], 'text-align:left;justify-content:flex-start'),
      line(book.author, 184, black, 'left:38px;text-align:left'),
      line(book.publisher, 614, paper, 'font-size:12px'),
    ].join('');
  },

  plain(sheet: Sheet) {
    const { art, book, picture } = sheet;
    const [paper, deep, light, ink] = art.colours;
    const [a, b] = each(art.more);
    return [
      ground(paper),
      svg(
        `<rect x="20" y="20" width="440" height="600" fill="none" stroke="${deep}" stroke-width="2"/><circle cx="240" cy="400" r="132" fill="${light}"/>`,
      ),
      picture(art.main, 240, 398, 206),
      a ? picture(a, 130, 486, 78, -12) : '',
      b ? picture(b, 352, 486, 70, 12) : '',
      title(sheet, [56, 58, 368, 160]),
      line(book.author, 566, ink),
      line(book.publisher, 590, ink, 'font-size:12px;opacity:.7'),
    ].join('');
  },

  box(sheet: Sheet) {
    const { art, book, picture } = sheet;
    const [flat, deep, label, ink] = art.colours;
    const tiles = [art.main, ...each(art.more)];
    // Up to four tiles stand in two columns, more in three. Three tiles make two rows, each tile
    // 202 by 172, and leave the last place empty.
    const columns = tiles.length > 4 ? 3 : 2;
    const width = 404 / columns;
    const high = 344 / Math.ceil(tiles.length / columns);
    return [
      ground(deep),
      svg(
        `<path d="M0 0 H480 V640 H0 Z" fill="${flat}"/><path d="M448 0 L480 20 V620 L448 640 Z" fill="${deep}"/>`,
      ),
      ...tiles.map((emoji, at) => {
        // The tiles fill the area from 22 to 426 and from 226 to 570, which stays clear of the
        // box's side at 448.
        const x = 22 + (at % columns) * width;
        const y = 226 + Math.floor(at / columns) * high;
        // Taking 5 off each side leaves a gap of 10 between tiles. The picture takes 78% of the
        // shorter side, so it fits whatever the shape.
        return `<div class="tile" style="left:${x + 5}px;top:${y + 5}px;width:${width - 10}px;height:${high - 10}px;background:color-mix(in srgb, ${at % 2 ? deep : label} ${at % 2 ? 60 : 85}%, ${flat})"></div>${picture(emoji, x + width / 2, y + high / 2, Math.min(width, high) * 0.78)}`;
      }),
      title(sheet, [26, 30, 396, 144]),
      line(book.author, 190, ink, 'right:32px'),
      line(book.publisher, 594, ink, 'right:32px;font-size:13px'),
    ].join('');
  },
};
