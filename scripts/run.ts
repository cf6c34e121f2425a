import { spawnSync } from 'node:child_process';

/** The tools' own scripts, which Node.js runs. Windows can't start `npx` like a program. */
export const EXPO = 'node_modules/expo/bin/cli';
export const JEST = 'node_modules/jest/bin/jest.js';

/** Runs a script with Node.js, and shows its output. If it fails, this process ends, too. */
export function run(args: string[], env: Record<string, string> = {}): void {
  console.log(`\n> node ${args.join(' ')}`);
  const { status } = spawnSync('node', args, {
    stdio: 'inherit',
    env: { ...process.env, ...env },
  });
  if (status !== 0) process.exit(status ?? 1);
}

/** Runs a script like `run`, but only prints `what`. Shows the script's output only if it fails. */
export function runQuietly(what: string, args: string[], env: Record<string, string> = {}): void {
  console.log(`\n> ${what}`);
  const { status, signal, stdout, stderr, error } = spawnSync('node', args, {
    encoding: 'utf8',
    maxBuffer: Infinity,
    env: { ...process.env, ...env },
  });
  if (status === 0) return;
  console.log(error ?? `${stdout}\n${stderr}`);
  if (signal === 'SIGKILL' || signal === 'SIGABRT')
    console.log('This machine has too little memory: HOSTING.md tells what helps a small one');
  process.exit(status ?? 1);
}
