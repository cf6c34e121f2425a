import { type ChildProcess, spawn } from 'node:child_process';

/** If the script has never run for this long, another start won't help: its port may be taken. */
const SOUND_MS = 30_000;
const PAUSE_MS = 1000;

/** Starts a script again after each breakdown, until it ends by itself or somebody ends it. */
export function keepRunning(args: string[], env: Record<string, string>): void {
  let child: ChildProcess;
  let isSound = false;
  let isEnding = false;

  const start = () => {
    const startedAt = Date.now();
    child = spawn('node', args, { stdio: 'inherit', env: { ...process.env, ...env } });
    child.on('exit', (code) => {
      isSound ||= Date.now() - startedAt >= SOUND_MS;
      if (isEnding || code === 0 || !isSound) process.exit(code ?? 1);
      console.log('\nThe service broke down and starts again');
      setTimeout(start, PAUSE_MS);
    });
  };
  for (const signal of ['SIGINT', 'SIGTERM'])
    process.on(signal, () => {
      isEnding = true;
      // Between a breakdown and the next start, there is no child that would have to end first.
      if (!child.kill()) process.exit();
    });
  start();
}
