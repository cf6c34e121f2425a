import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs';
import { dirname, join, relative, resolve } from 'node:path';

/**
 * Finds files that import each other in a circle: which of them runs first would then depend on who
 * asks first. Types count too, although they are gone by then: neither file could be read by itself.
 */
const IMPORT = /^(?:import|export)\s+(?:[^'";]*?\s*from\s+)?'([^']+)'/gm;
const ENDINGS = ['', '.ts', '.tsx', '/index.ts', '/index.tsx'];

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

export function findCircles(folders: string[]): string[][] {
  const files = folders.flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .filter((name) => /\.tsx?$/.test(name))
      .map((name) => resolve(folder, name)),
  );
  const imports = new Map(files.map((file) => [file, importsOf(file)]));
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
  files.forEach(follow);
  return circles;
}

if (require.main === module) {
  const circles = findCircles(['src', 'service']);
  const named = (file: string) => relative(join('.'), file);
  for (const circle of circles) console.log(`Circle: ${circle.map(named).join(' → ')}`);
  if (circles.length > 0) process.exit(1);
}
