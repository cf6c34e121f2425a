import { SAMPLE_PHONE } from './sample/family';
import { startService } from './start';

const settings = process.env;

async function main() {
  const dev = settings.NODE_ENV !== 'production';
  const { url, close } = await startService({
    port: Number(settings.PORT ?? 4000),
    host: settings.HOST,
    data: settings.DATA ?? '.data/wrenfold.db',
    dev,
    sample: dev,
    webRoot: settings.WEB_ROOT,
  });
  console.log(`\nWrenfold is at ${url}`);
  if (dev)
    console.log(`Sign in with the phone number ${SAMPLE_PHONE}; the code fills itself in.\n`);
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => void close());
}

void main();
