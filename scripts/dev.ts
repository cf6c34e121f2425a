import { spawn } from 'node:child_process';

import { EXPO } from './run';

/**
 * The service and the bundler side by side. The bundler passes what begins with /api on to the
 * service, so that browser and phones need one address only.
 */
const PORT = process.env.PORT || '4100';

const start = (args: string[], env: Record<string, string>) =>
  spawn('node', args, { stdio: 'inherit', env: { ...process.env, ...env } });

const service = start(
  ['--watch', '--watch-preserve-output', '--import', 'tsx', 'service/main.ts'],
  { PORT, APP_ADDRESS: 'the address that the bundler shows' },
);
const bundler = start([EXPO, 'start', ...process.argv.slice(2)], {
  SERVICE_URL: `http://127.0.0.1:${PORT}`,
});
bundler.on('exit', (code) => {
  service.kill();
  process.exit(code ?? 0);
});
// Otherwise Ctrl+C would end this script before the bundler, and leave the service running.
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => bundler.kill());
