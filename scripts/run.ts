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
