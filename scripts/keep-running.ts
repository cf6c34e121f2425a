import { type ChildProcess, spawn } from 'node:child_process';

/** What never ran for so long has a fault that another start won't mend, such as a taken port. */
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
      // Between a breakdown and the next start nobody is there to wait for.
      if (!child.kill()) process.exit();
    });
  start();
}
