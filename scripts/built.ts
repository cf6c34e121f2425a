import { createHash } from 'node:crypto';
import { readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';

/** The files and folders that the app is built from. */
const SOURCES = [
  'app.config.ts',
  'app.json',
  'assets',
  'babel.config.js',
  'metro.config.js',
  'package.json',
  'public',
  'scripts/build.ts',
  'scripts/built.ts',
  'src',
  'tsconfig.json',
];

export const filesBelow = (path: string): string[] =>
  statSync(path).isDirectory()
    ? readdirSync(path)
        .sort()
        .flatMap((name) => filesBelow(`${path}/${name}`))
    : [path];

const hashOf = (content: string | Buffer) =>
  `sha256-${createHash('sha256').update(content).digest('base64')}`;

const hashOfFile = (path: string) => hashOf(readFileSync(path));

type Listed = Record<'dev' | 'optional' | 'devOptional', true | undefined> & { integrity: string };

/**
 * The packages that the app needs everywhere, from one of npm's own lists. Only a part of such a list
 * counts: each version of npm notes different things there, and each system has packages of its own.
 */
function packagesIn(list: string) {
  const { packages } = JSON.parse(readFileSync(list, 'utf8'));
  return Object.entries(packages as Record<string, Listed>).flatMap(([folder, listed]) => {
    const { dev, optional, devOptional, integrity } = listed;
    return dev || optional || devOptional ? [] : [[folder, integrity] as const];
  });
}

/** Lists what is really installed, which may not be what `package-lock.json` asks for. */
const INSTALLED = 'node_modules/.package-lock.json';

/** Whether the packages of this version are installed. After an update, `npm ci` may be missing. */
export function isInstalled(): boolean {
  const installed = new Map(packagesIn(INSTALLED));
  return packagesIn('package-lock.json').every(
    ([folder, integrity]) => installed.get(folder) === integrity,
  );
}

/**
 * A hash of all files, settings and packages that the app is built from, the same on any machine.
 */
export function sourceOf(settings: Record<string, string | undefined>): string {
  const asked = Object.entries(settings).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
  const more = readdirSync('.').filter((name) => name.startsWith('.env'));
  const files = [...SOURCES, ...more].flatMap(filesBelow);
  const made = [asked.sort(), packagesIn(INSTALLED), files.map((file) => [file, hashOfFile(file)])];
  return hashOf(JSON.stringify(made));
}

interface Built {
  source: string;
  /** The files that a browser stores, with the hashes that it checks. The app's page comes last. */
  files: Record<string, string>;
  /** The text of the app's page. The page itself may be changed on its way to the browser. */
  page: string;
}

const PAGE = '/';
const fileOf = (folder: string, address: string) =>
  folder + (address === PAGE ? '/index.html' : address);

/**
 * Notes in `files.json` what the folder holds and what it was built from. If this file is missing,
 * the build has broken off.
 */
export function noteBuilt(folder: string, source: string): void {
  const named = ['_expo', 'assets'].flatMap((name) => filesBelow(`${folder}/${name}`));
  // Browsers unpack the compressed copies, and store the unpacked files.
  const whole = named.filter((file) => !file.endsWith('.br'));
  const addresses = [...whole.map((file) => file.slice(folder.length)), PAGE];
  const files = addresses.map((address) => [address, hashOfFile(fileOf(folder, address))]);
  const page = readFileSync(fileOf(folder, PAGE), 'utf8');
  const built: Built = { source, files: Object.fromEntries(files), page };
  writeFileSync(`${folder}/files.json`, JSON.stringify(built));
}

/** Whether the folder holds a whole build of this source. */
export function isBuiltFrom(source: string, folder: string): boolean {
  try {
    const built = JSON.parse(readFileSync(`${folder}/files.json`, 'utf8')) as Built;
    const isWhole = ([address, hash]: [string, string]) =>
      hashOfFile(fileOf(folder, address)) === hash;
    return built.source === source && Object.entries(built.files).every(isWhole);
  } catch {
    return false;
  }
}
