import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs';
import { dirname, relative, resolve } from 'node:path';

/**
 * Finds files that import each other in a circle. Which of them runs first would depend on which
 * one is imported first. Types count, too, although they are gone when the app runs: nobody could
 * understand one of these files without the other.
 *
 * `npm run circles -- --folders` also names folders that import from each other, which is allowed.
 */
const IMPORT = /^(?:import|export)\s+(?:[^'";]*?\s*from\s+)?'([^']+)'/gm;
const ENDINGS = ['', '.ts', '.tsx', '/index.ts', '/index.tsx'];

const named = (path: string) => relative('.', path);
const isFile = (path: string) => existsSync(path) && statSync(path).isFile();

function importsOf(file: string): string[] {
  const found: string[] = [];
  for (const [, from] of readFileSync(file, 'utf8').matchAll(IMPORT)) {
    if (!/^(\.|@\/)/.test(from!)) continue;
    const path = from!.startsWith('@/')
      ? resolve('src', from!.slice(2))
      : resolve(dirname(file), from!);
    const ending = ENDINGS.find((one) => isFile(path + one));
    if (ending !== undefined) found.push(path + ending);
  }
  return found;
}

/** What each file imports. */
type Imports = Map<string, string[]>;

function readImports(folders: string[]): Imports {
  const files = folders.flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .filter((name) => /\.tsx?$/.test(name))
      .map((name) => resolve(folder, name)),
  );
  return new Map(files.map((file) => [file, importsOf(file)]));
}

function findCircles(imports: Imports): string[][] {
  const circles: string[][] = [];
  const done = new Set<string>();
  const way: string[] = [];
  const follow = (file: string) => {
    const at = way.indexOf(file);
    if (at >= 0) circles.push([...way.slice(at), file]);
    if (at >= 0 || done.has(file)) return;
    way.push(file);
    for (const next of imports.get(file) ?? []) follow(next);
    way.pop();
    done.add(file);
  };
  for (const file of imports.keys()) follow(file);
  return circles;
}

/** Folders that import from each other. It doesn't count if one of them lies in the other. */
function findPairs(imports: Imports): string[] {
  const ways = new Set<string>();
  for (const [file, found] of imports) {
    const from = dirname(file);
    for (const to of found.map(dirname)) {
      const isInside = `${from}/`.startsWith(`${to}/`) || `${to}/`.startsWith(`${from}/`);
      if (!isInside && !/\.test\./.test(file)) ways.add(`${named(from)} ↔ ${named(to)}`);
    }
  }
  const back = (way: string) => way.split(' ↔ ').reverse().join(' ↔ ');
  return [...ways].filter((way) => way < back(way) && ways.has(back(way))).sort();
}

const imports = readImports(['src', 'service']);
if (process.argv.includes('--folders')) {
  for (const pair of findPairs(imports)) console.log(`Need each other: ${pair}`);
}
const circles = findCircles(imports);
for (const circle of circles) console.log(`Circle: ${circle.map(named).join(' → ')}`);
if (circles.length > 0) process.exit(1);
