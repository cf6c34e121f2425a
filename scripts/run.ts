import { spawnSync } from 'node:child_process';

/** Runs a command in the open, and ends with its failure. */
export function run(command: string, args: string[], env: Record<string, string> = {}): void {
  console.log(`\n> ${[command, ...args].join(' ')}`);
  const { status } = spawnSync(command, args, {
    stdio: 'inherit',
    env: { ...process.env, ...env },
  });
  if (status !== 0) process.exit(status ?? 1);
}

/** Names what goes on; how a command went is only of interest when it fails. */
export function runQuietly(
  what: string,
  command: string,
  args: string[],
  env: Record<string, string> = {},
): void {
  console.log(`\n> ${what}`);
  const { status, stdout, stderr } = spawnSync(command, args, {
    encoding: 'utf8',
    maxBuffer: Infinity,
    env: { ...process.env, ...env },
  });
  if (status === 0) return;
  console.log(stdout, stderr);
  process.exit(status ?? 1);
}
