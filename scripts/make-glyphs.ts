/*
 * Picks icons out of an installed set, rescales their paths and prints them as a TypeScript
 * module. Each listed name is turned into its published name, looked up by `published` and
 * converted by `toOwnGrid`. Everything is worked out before the single write at the end, so a
 * missing icon or an unknown path command throws and leaves the existing module as it was.
 */
import { writeFileSync } from 'node:fs';

/**
 * Writes src/ui/glyph-paths.ts: the glyphs that the app draws, out of the 16,000 of Material
 * Symbols (Google, Apache License 2.0), Rounded, weight 400, at the size made for 24 points.
 * A new glyph gets its line here, then:
 * npm install --no-save @iconify-json/material-symbols && npx tsx scripts/make-glyphs.ts
 */
const NAMES =
  `shelves* newsstand openInNew logout newspaper notifications* call mail calendarMonth* schedule*
  tune* lightbulb autoStories* search barcode checkCircle* swapHoriz settings* expandMore
  hourglassEmpty timer celebration lock smartphone tabletAndroid help arrowBack arrowForward
  visibility visibilityOff star* save* playlistAdd dragIndicator autoAwesome libraryBooks check
  moreHoriz chevronRight checkBox* checkBoxOutlineBlank radioChecked radioUnchecked delete
  expandLess documentScanner info photoCamera close photoLibrary error factCheck supportAgent
  chatBubble edit flag addPhotoAlternate formatListNumbered keep* workspacePremium* home image
  inventory2 translate add swapVert person* personAdd notes description iosShare table qrCode
  thumbUp* thumbDown* gridView viewList sortByAlpha shuffle refresh viewModule`.split(/\s+/);

/**
 * Names whose published form does not follow from splitting them at capitals and digits.
 */
const OTHER_NAMES: Record<string, string> = {
  smartphone: 'mobile',
  radioChecked: 'radio-button-checked',
  radioUnchecked: 'radio-button-unchecked',
};

interface IconSet {
  icons: Record<string, { body: string }>;
  aliases: Record<string, { parent: string }>;
}

const { icons, aliases } = require('@iconify-json/material-symbols/icons.json') as IconSet;

/**
 * Follows an alias one step to its parent. Only a body that is a single path ending in its `d`
 * attribute matches; any other gives undefined, as if the icon did not exist.
 */
const published = (name: string): string | undefined =>
  (icons[name] ?? icons[aliases[name]?.parent])?.body.match(/^<path[^>]* d="([^"]+)"\/>$/)?.[1];

/**
 * Which coordinate each number after a command is, repeated for as long as numbers follow. Arcs
 * are absent, so a path with one throws.
 */
const AXES: Record<string, string> = {
  m: 'xy',
  l: 'xy',
  t: 'xy',
  h: 'x',
  v: 'y',
  q: 'xyxy',
  s: 'xyxy',
  c: 'xyxyxy',
  z: '',
};

/** From the 24-unit box to the set's own grid: 960 units, y from -960 to 0. */
function toOwnGrid(path: string): string {
  return path.replace(/([a-z])([^a-z]*)/gi, (_, command: string, rest: string, start: number) => {
    const axes = AXES[command.toLowerCase()];
    if (axes === undefined) throw new Error(`A path has the command ${command}`);
    const absolute = command !== command.toLowerCase();
    const numbers = (rest.match(/-?(?:\d+\.?\d*|\.\d+)/g) ?? []).map((text, at) => {
      // The first point of a path is absolute, however its command is written.
      const fixed = absolute || (start === 0 && at < 2);
      // Only absolute y values move, since relative ones are distances. "M12 21v-3" becomes
      // "M480-120v-120": 21 * 40 - 960 is -120, and -3 * 40 is -120 without a shift.
      const shift = fixed && axes[at % axes.length] === 'y' ? 960 : 0;
      return String(Math.round((Number(text) * 40 - shift) * 10) / 10);
    });
    return command + numbers.join(' ').replace(/ -/g, '-');
  });
}

const lines = NAMES.map((entry) => {
  const name = entry.replace('*', '');
  const kebab =
    OTHER_NAMES[name] ?? name.replace(/[A-Z]|\d/g, (letter) => `-${letter.toLowerCase()}`);
  const fill = published(`${kebab}-rounded`);
  // An icon published in one form only has no outline of its own, so its sole form serves as the
  // outline.
  const outline = published(`${kebab}-outline-rounded`) ?? fill;
  if (!outline) throw new Error(`Not published: ${kebab}`);
  // A star after the name asks for the filled form as well, and then that form must exist.
  if (!entry.endsWith('*')) return `  ${name}: { outline: '${toOwnGrid(outline)}' },`;
  if (!fill) throw new Error(`No filled form: ${kebab}`);
  return `  ${name}: {\n    outline: '${toOwnGrid(outline)}',\n    fill: '${toOwnGrid(fill)}',\n  },`;
});

writeFileSync(
  'src/ui/glyph-paths.ts',
  `/* eslint-disable prettier/prettier */
// Written by scripts/make-glyphs.ts. Material Symbols by Google, Apache License 2.0.
export const MS = {
${lines.join('\n')}
} as const satisfies Record<string, { outline: string; fill?: string }>;
`,
);
console.log(`${lines.length} glyphs`);
