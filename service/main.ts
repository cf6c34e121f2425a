import { startService } from './start';

const settings = process.env;

async function main() {
  const { url, close } = await startService({
    port: Number(settings.PORT ?? 4000),
    host: settings.HOST,
    data: settings.DATA ?? '.data/wrenfold.db',
    dev: settings.NODE_ENV !== 'production',
    webRoot: settings.WEB_ROOT,
  });
  console.log(`\nWrenfold is at ${url}\n`);
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => void close());
}

void main();
