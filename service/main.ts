import { networkInterfaces } from 'node:os';

import { mailServer } from './core/mail';
import { checkedModel } from './core/model';
import { SAMPLE_PHONE } from './sample/cast';
import { type ServiceOptions, startService } from './start';

const settings = process.env;
const PORT = 4000;

/** The usual port, or any free one when something else has it. */
const start = (options: ServiceOptions) =>
  startService({ ...options, port: Number(settings.PORT ?? PORT) }).catch((error) => {
    if (error.code !== 'EADDRINUSE' || settings.PORT) throw error;
    return startService({ ...options, port: 0 });
  });

/** What the app on a phone in the same network asks for. */
const addressesFor = (url: string): string[] =>
  Object.values(networkInterfaces())
    .flatMap((addresses) => addresses ?? [])
    .filter(({ family, internal }) => family === 'IPv4' && !internal)
    .map(({ address }) => `${url.replace('127.0.0.1', address)}/api`);

/** One that can't be read ends the start with a line that tells how it looks. */
function read<T>(setting: string | undefined, as: (setting: string) => T): T | undefined {
  if (!setting || setting === 'off') return undefined;
  try {
    return as(setting);
  } catch (error) {
    console.error((error as Error).message);
    process.exit(1);
  }
}

async function main() {
  const mail = read(settings.MAIL_SERVER, mailServer);
  const model = read(settings.MODEL, checkedModel);
  const dev = settings.NODE_ENV !== 'production';
  const { url, service, close } = await start({
    host: settings.HOST,
    data: settings.DATA ?? '.data/wrenfold.db',
    dev,
    signUpOpen: settings.SIGN_UP === 'open',
    mail,
    sample: dev,
    webRoot: settings.WEB_ROOT,
    openLibrary: settings.OPEN_LIBRARY === 'off' ? undefined : settings.OPEN_LIBRARY,
    model,
  });
  console.log(`\nWrenfold is at ${url}`);
  if (settings.HOST === '0.0.0.0') {
    console.log(`For the app on a phone: ${addressesFor(url).join(' or ')}`);
    console.log('Browsers on other machines need https: README.md tells how');
  }
  if (dev)
    console.log(`Sign in with the phone number ${SAMPLE_PHONE}; the code fills itself in.\n`);
  // Ctrl+C arrives twice: from the keyboard, and from whoever started this.
  let closing: Promise<void> | undefined;
  // A mail server that is silent would be waited for.
  const end = () => void (closing ??= close().then(() => process.exit()));
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, end);

  void service.model?.tried.then(console.log);
  // It may only be away for now, so the service runs on.
  await mail?.verify().then(
    () => console.log('The mail server takes the account: e-mail is sent'),
    ({ message }) => console.log(`The mail server doesn't take the account: ${message}`),
  );
}

void main();
