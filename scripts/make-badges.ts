/*
 * Draws pictures as SVG text, has sharp turn them into WebP files, and writes a TypeScript module
 * that requires the badges among them. `main` first saves two single pictures, then goes through
 * `BADGES` one by one: it finds the emoji's file, embeds it as base64 and draws it into an earned
 * and a locked badge. Both share the outlines, which are computed once when the script loads, and
 * the places of the pearls. A badge's key ties everything together, as it names the files as well
 * as the entry in the module.
 */
import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

import sharp from 'sharp';

import { type BadgeArt, BADGES, coloursOf } from './pictures/badges';
import { openBook, wren } from './pictures/wren';

/**
 * Draws the badges into assets/, each earned and locked: rounded hexagons that stand on a corner and
 * fill the height of their square, so that several fit together like a honeycomb. Their ground is
 * transparent, since the app makes rings and shadows from their outline.
 */
const OUT = 'assets/images/milestones';
/**
 * This path and `OUT` are relative, so the script has to be started from the root of the project.
 */
const PICTURES = 'node_modules/@lobehub/fluent-emoji-3d/assets';
const SIZE = 512;
const MIDDLE = SIZE / 2;

/** The colours of the rim, from the first step of a series to its last. */
const RIMS = [
  ['#F6C08F', '#B96F37', '#E3A06A'],
  ['#F3F7FB', '#8494A6', '#C3CFDB'],
  ['#FFF0A8', '#D98C06', '#FFCB3D'],
  ['#FF9FD0', '#63A8FF', '#FFD65C'],
];
/**
 * Belongs to `RIMS` by index: both are read with the same grade, so they need the same length.
 */
const RIM_INK = ['#8A4F22', '#5F6F80', '#9A6200', '#7A4FC0'];

const pathOf = (points: string[]) => `${points.join('')}Z`;

/**
 * `radius` reaches to the sharp corners, and `cut` is how far from a corner, along the side, its
 * rounding begins.
 */
function hexagon(radius: number, cut: number): string {
  const corner = (at: number) => {
    const angle = (at * 60 - 90) * (Math.PI / 180);
    return [MIDDLE + radius * Math.cos(angle), MIDDLE + radius * Math.sin(angle)];
  };
  // In a regular hexagon a side is as long as the radius, so this is the part of a side that each
  // rounding takes. From one half on, neighbouring roundings would cross.
  const share = cut / radius;
  return pathOf(
    Array.from({ length: 6 }, (_, at) => {
      const [x, y] = corner(at);
      // The neighbours -1 and 6 need no special care, because their angles simply go round the
      // circle to corners 5 and 0.
      const towards = (next: number) =>
        corner(next).map((to, axis) => [x, y][axis] + (to - [x, y][axis]) * share);
      return `${at ? 'L' : 'M'}${towards(at - 1).join(' ')}Q${x} ${y} ${towards(at + 1).join(' ')}`;
    }),
  );
}

/**
 * A radius above the half of 256 puts the sharp tip at -7, outside the picture. The rounding
 * starts at 29 and its curve peaks at 11, so nothing is cut off.
 */
const OUTLINE = hexagon(263, 72);
const EDGE = hexagon(260, 71);
const GROOVE = hexagon(225, 62);
const FIELD = hexagon(217, 58);

/**
 * Twelve wedges of 14 degrees, one every 30. They reach beyond the field and rely on the clip in
 * `earned`. Being one path, they share a single gradient that fades from the middle.
 */
const RAYS = Array.from({ length: 12 }, (_, at) => {
  const [from, to] = [at * 30 - 7, at * 30 + 7].map((degrees) => {
    const angle = degrees * (Math.PI / 180);
    return `${MIDDLE + 300 * Math.cos(angle)} ${MIDDLE + 300 * Math.sin(angle)}`;
  });
  return `M${MIDDLE} ${MIDDLE}L${from}L${to}Z`;
}).join('');

/** One pearl for each step, set into the lower rim from its corner outwards. */
const pearls = (count: number) =>
  Array.from({ length: count }, (_, at) => {
    // Centres the row: three pearls get -43, 0 and 43.
    const along = (at - (count - 1) / 2) * 43;
    const x = MIDDLE + along * Math.cos(Math.PI / 6);
    // Follows the rim, which rises by half of `along`, but never goes below 480, where the corner
    // is rounded off. Of three pearls, the outer ones lie at 475.5 and the middle one at 480
    // instead of 497.
    const y = Math.min(480, 497 - Math.abs(along) / 2);
    return { x, y };
  });

/**
 * The files are named after the emoji's code points in hex, joined by hyphens. The sign fe0f may
 * be present in only one of emoji and file name, so the name is tried as it is, without it, and
 * with it added. An emoji without a file stops the run.
 */
const picturePath = (emoji: string): string => {
  const points = [...emoji].map((sign) => sign.codePointAt(0)!.toString(16).padStart(4, '0'));
  const names = [points, points.filter((point) => point !== 'fe0f'), [...points, 'fe0f']];
  const path = names.map((name) => join(PICTURES, `${name.join('-')}.webp`)).find(existsSync);
  if (!path) throw new Error(`No picture for ${emoji}`);
  return path;
};

/**
 * Centred across, but 13 above the middle, which leaves room for the pearls.
 */
const image = (data: string, more = '') =>
  `<image href="data:image/png;base64,${data}" x="109" y="96" width="294" height="294" ${more}/>`;

const svg = (drawing: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${SIZE} ${SIZE}">${drawing}</svg>`;

function earned({ ground, level, step }: BadgeArt, picture: string): string {
  // Turns a level from 0 to 1 into a grade from 0 to 3; a third gives 1. The small addition keeps
  // a level that rounding left just short of a step from falling a grade lower. Levels beyond this
  // range would find no rim.
  const grade = Math.floor(level * 3 + 0.01);
  const [light, dark, shine] = RIMS[grade];
  const [bright, deep] = coloursOf(ground);
  return svg(`
    <defs>
      <linearGradient id="rim" x1="0.1" y1="0" x2="0.9" y2="1">
        <stop stop-color="${light}"/><stop offset="0.45" stop-color="${shine}"/>
        <stop offset="1" stop-color="${dark}"/>
      </linearGradient>
      <linearGradient id="groove" x1="0.1" y1="0" x2="0.9" y2="1">
        <stop stop-color="${RIM_INK[grade]}" stop-opacity="0.75"/>
        <stop offset="1" stop-color="${light}"/>
      </linearGradient>
      <radialGradient id="field" cy="0.36" r="0.72">
        <stop stop-color="${bright}"/><stop offset="1" stop-color="${deep}"/>
      </radialGradient>
      <radialGradient id="rays"><stop stop-color="#fff" stop-opacity="0.42"/>
        <stop offset="1" stop-color="#fff" stop-opacity="0.04"/></radialGradient>
      <clipPath id="inside"><path d="${FIELD}"/></clipPath>
      <filter id="drop" x="-20%" y="-20%" width="140%" height="150%">
        <feDropShadow dx="0" dy="12" stdDeviation="9" flood-color="#241B0E" flood-opacity="0.34"/>
      </filter>
    </defs>
    <path d="${OUTLINE}" fill="url(#rim)"/>
    <path d="${EDGE}" fill="none" stroke="${RIM_INK[grade]}" stroke-opacity="0.4" stroke-width="6"/>
    <path d="${GROOVE}" fill="url(#groove)"/>
    <path d="${FIELD}" fill="url(#field)"/>
    <g clip-path="url(#inside)">
      <path d="${RAYS}" fill="url(#rays)"/>
      <ellipse cx="256" cy="398" rx="128" ry="22" fill="#241B0E" opacity="0.13"/>
    </g>
    ${image(picture, 'filter="url(#drop)"')}
    ${pearls(step)
      .map(
        ({ x, y }) =>
          `<circle cx="${x}" cy="${y}" r="14" fill="${RIM_INK[grade]}" opacity="0.55"/>
           <circle cx="${x}" cy="${y}" r="11" fill="#fff"/>
           <circle cx="${x}" cy="${y + 1}" r="9" fill="${bright}"/>
           <circle cx="${x - 3}" cy="${y - 3}" r="3" fill="#fff"/>`,
      )
      .join('')}`);
}

/** The badge before it is earned: a quiet hint that suits a light and a dark ground. */
function locked({ step }: BadgeArt, picture: string): string {
  // The first three rows of the matrix weigh red, green and blue alike, which removes the colour,
  // and then add a warm, light tint; the last row lowers the opacity to .74. The grade isn't used,
  // so all locked badges have the same rim.
  return svg(`
    <defs>
      <filter id="faded">
        <feColorMatrix values=".1 .25 .05 0 .66  .1 .25 .05 0 .62  .1 .25 .05 0 .53  0 0 0 .74 0"/>
      </filter>
    </defs>
    <path d="${OUTLINE}" fill="#8F8470" fill-opacity="0.4"/>
    <path d="${FIELD}" fill="#8F8470" fill-opacity="0.42"/>
    ${image(picture, 'filter="url(#faded)"')}
    ${pearls(step)
      .map(({ x, y }) => `<circle cx="${x}" cy="${y}" r="10" fill="#fff" opacity="0.4"/>`)
      .join('')}`);
}

/** The ground of the newest badge's card: a honeycomb that fades away to the left. */
function comb(): string {
  const cells = [0, 1, 2, 3, 4].flatMap((column) =>
    [0, 1, 2].map((row) => {
      // Every other row moves by 74, half the distance of two cells, so that the rows interlock.
      const x = 110 + column * 148 + (row % 2) * 74;
      const y = 40 + row * 128;
      const colour = ['#F5A623', '#F7D296', '#F3B95A'][(column * 2 + row) % 3];
      // The outline shrinks from 512 to about 144, so moving it back by 72 centres it on the
      // point. The opacity grows from .05 in the first column to .39 in the last.
      return `<path transform="translate(${x - 72} ${y - 72}) scale(.281)" d="${OUTLINE}" fill="${colour}" fill-opacity="${0.05 + column * 0.085}"/>`;
    }),
  );
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 760 340">${cells.join('')}
    <g fill="#FFF" fill-opacity=".75">${[
      [560, 70, 9],
      [690, 150, 13],
      [610, 262, 8],
      [470, 190, 6],
    ]
      .map(
        ([x, y, r]) =>
          `<path d="M${x} ${y - r * 2}Q${x} ${y} ${x + r * 2} ${y}Q${x} ${y} ${x} ${y + r * 2}Q${x} ${y} ${x - r * 2} ${y}Q${x} ${y} ${x} ${y - r * 2}Z"/>`,
      )
      .join('')}</g></svg>`;
}

/** The bird is back at its book, and the sun is out. */
const welcomeBack = () =>
  svg(`
    <circle cx="356" cy="150" r="92" fill="#F7D296"/>
    <circle cx="356" cy="150" r="62" fill="#F5A623"/>
    <ellipse cx="256" cy="470" rx="196" ry="14" fill="#7E4520" opacity=".16"/>
    <g transform="translate(28 44) scale(.9)">${openBook()}${wren(undefined, { legs: '#8A5A2E' })}</g>
    <path d="M92 96c-16-22-48-8-42 18c4 18 24 30 42 42c18-12 38-24 42-42c6-26-26-40-42-18Z" fill="#D9573A"/>`);

/**
 * Only the width is given, and the height follows in proportion.
 */
const save = (drawing: string, name: string, width: number, quality: number) =>
  sharp(Buffer.from(drawing), { density: 96 })
    .resize(width)
    .webp({ quality, alphaQuality: 80, effort: 6 })
    .toFile(`${OUT}/milestone-${name}.webp`);

async function main() {
  mkdirSync(OUT, { recursive: true });
  await save(comb(), 'hero-bg', 760, 82);
  await save(welcomeBack(), 'welcome-back', 360, 86);
  for (const [key, art] of Object.entries(BADGES)) {
    const picture = await sharp(picturePath(art.picture)).png().toBuffer();
    const data = picture.toString('base64');
    await save(earned(art, data), key, 448, 82);
    await save(locked(art, data), `${key}-lock`, 288, 70);
  }
  // Comes last, so if a picture fails, the former module stays as it was.
  nameAll();
}

/** Writes a file that names each picture, since the bundler only includes those that code names. */
function nameAll() {
  // Must build the same names as `save`, `-lock` included. The two steps up lead from
  // `src/milestones` to the root.
  const file = (name: string) => `require('../../${OUT}/milestone-${name}.webp')`;
  const lines = Object.keys(BADGES).map(
    (key) => `  '${key}': { on: ${file(key)}, off: ${file(`${key}-lock`)} },`,
  );
  // Replaces the whole file on each run, so changes by hand get lost.
  writeFileSync(
    'src/milestones/badge-art.ts',
    `/* eslint-disable prettier/prettier */
// Written by scripts/make-badges.ts.
export const BADGE_ART: Record<string, { on: number; off: number } | undefined> = {
${lines.join('\n')}
};
`,
  );
}

void main();
