import { type ChildProcess, spawn } from 'node:child_process';

export interface Step {
  name: string;
  /** A script for Node.js, with its arguments. */
  args: string[];
  env?: Record<string, string>;
}

const running = new Set<ChildProcess>();

/**
 * When this process ends, so do the scripts and all that they have started. In Windows the console
 * sees to that.
 */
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

/** Runs one step. If others run at the same time, its output is printed in one piece at its end. */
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

/** Runs the steps, `atOnce` of them at a time. Returns those that have failed. */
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

/** Names the failed steps at the very end, so that nobody has to look for them in the output. */
export function tellEnd(failed: Step[]): void {
  if (failed.length === 0) return;
  console.log(`\nFailed: ${failed.map(({ name }) => name).join(', ')}`);
  process.exitCode = 1;
}
