import { spawn } from 'node:child_process';
import { parseArgs } from 'node:util';

import { EXPO } from './run';

/**
 * The service and the bundler side by side. The bundler passes what begins with /api on to the
 * service, so that browser and phones need one address only.
 */
const SERVICE_PORT = process.env.SERVICE_PORT ?? '4100';
const options = { port: { type: 'string', short: 'p', default: '8081' } } as const;
const { port } = parseArgs({ options, strict: false }).values;

const start = (args: string[], env: Record<string, string>) =>
  spawn('node', args, { stdio: 'inherit', env: { ...process.env, ...env } });

const service = start(
  ['--watch', '--watch-preserve-output', '--import', 'tsx', 'service/main.ts'],
  { PORT: SERVICE_PORT, BUNDLER_URL: `http://localhost:${port}` },
);
const bundler = start([EXPO, 'start', ...process.argv.slice(2)], {
  SERVICE_URL: `http://127.0.0.1:${SERVICE_PORT}`,
});
bundler.on('exit', (code) => {
  service.kill();
  process.exit(code ?? 0);
});
// Otherwise Ctrl+C would end this script before the bundler, and leave the service running.
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => bundler.kill());
