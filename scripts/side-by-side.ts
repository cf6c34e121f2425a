import { type ChildProcess, spawn } from 'node:child_process';

export interface Step {
  name: string;
  /** A script for Node.js, with its arguments. */
  args: string[];
  env?: Record<string, string>;
}

const running = new Set<ChildProcess>();

/** Whatever the scripts have started goes with them; in Windows the console sees to that. */
process.on('exit', () => {
  for (const { pid } of running) {
    try {
      // Browsers close at this signal, and their tests end.
      process.kill(-pid!, 'SIGINT');
    } catch {
      // It has just ended by itself.
    }
  }
});
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => process.exit(130));

/** What it says comes in one piece, unless nothing else runs that could speak in between. */
async function runStep({ name, args, env }: Step, isAlone: boolean): Promise<boolean> {
  console.log(`\n> ${name}`);
  const start = Date.now();
  const speaks = isAlone ? 'inherit' : 'pipe';
  const child = spawn(process.execPath, args, {
    detached: process.platform !== 'win32',
    stdio: ['ignore', speaks, speaks],
    env: { ...process.env, ...(process.stdout.isTTY && { FORCE_COLOR: '1' }), ...env },
  });
  running.add(child);
  const said: Buffer[] = [];
  for (const stream of [child.stdout, child.stderr]) stream?.on('data', (part) => said.push(part));
  const code = await new Promise((ended) => child.on('close', ended));
  running.delete(child);
  process.stdout.write(Buffer.concat(said));
  const seconds = Math.round((Date.now() - start) / 1000);
  console.log(`\n> ${name}: ${code === 0 ? 'done' : 'failed'} after ${seconds} seconds`);
  return code === 0;
}

/** Runs steps, so many at once, and tells which of them have failed. */
export async function sideBySide(steps: Step[], atOnce = steps.length): Promise<Step[]> {
  const left = [...steps];
  const failed: Step[] = [];
  const work = async () => {
    for (let step = left.shift(); step; step = left.shift()) {
      if (!(await runStep(step, atOnce === 1))) failed.push(step);
    }
  };
  await Promise.all(Array.from({ length: atOnce }, work));
  return failed;
}

/** The last word of a run: whoever reads it need not look for the failures. */
export function tellEnd(failed: Step[]): void {
  if (failed.length === 0) return;
  console.log(`\nFailed: ${failed.map(({ name }) => name).join(', ')}`);
  process.exitCode = 1;
}
