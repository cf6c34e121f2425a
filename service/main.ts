import { networkInterfaces } from 'node:os';

import { mailServer } from './core/mail';
import { checkedModel } from './core/model';
import { NoStart } from './may-start';
import { SAMPLE_PHONE } from './sample/cast';
import { mayStart, type ServiceOptions, startService } from './start';

const settings = process.env;
const PORT = '4000';
const LATE_MS = 10_000;

/** Whether the machine's language is Chinese. If so, the sample family speaks Chinese, too. */
const isChinese = Intl.DateTimeFormat().resolvedOptions().locale.startsWith('zh');

/**
 * When another program has the usual port, or Windows has reserved it (`EACCES`), the sample family
 * gets any free one. For a family's own data, or with `PORT` set, the start fails instead.
 */
const onFreePort = <T>(options: ServiceOptions, act: (options: ServiceOptions) => Promise<T>) =>
  act(options).catch((error) => {
    const isTaken = ['EADDRINUSE', 'EACCES'].includes(error.cause?.code);
    if (!isTaken || settings.PORT || !options.sample) throw error;
    return act({ ...options, port: 0 });
  });

/**
 * The addresses of the service for phones in the same network. An app that was built without an
 * address asks for one when somebody signs in.
 */
const addressesFor = (url: string): string[] =>
  Object.values(networkInterfaces())
    .flatMap((addresses) => addresses ?? [])
    .filter(({ family, internal }) => family === 'IPv4' && !internal)
    .map(({ address }) => `${url.replace('127.0.0.1', address)}/api`);

/** A setting that can't be read ends the start, with a line that shows how it should look. */
function read<T>(setting: string | undefined, as: (setting: string) => T): T | undefined {
  if (!setting || /^off$/i.test(setting)) return undefined;
  try {
    return as(setting);
  } catch (error) {
    throw new NoStart((error as Error).message);
  }
}

const readLike = (name: string, look: RegExp, meaning: string) =>
  read(settings[name], (setting) => {
    if (look.test(setting)) return setting;
    throw new Error(`${name} can't be read. It is ${meaning}`);
  });

async function main() {
  const mail = read(settings.MAIL_SERVER, mailServer);
  const model = read(settings.MODEL, checkedModel);
  // In Windows, `set NODE_ENV=production && npm start` leaves a space behind the value.
  const dev = settings.NODE_ENV?.trim() !== 'production';
  const options: ServiceOptions = {
    port: Number(readLike('PORT', /^\d+$/, `a number, such as ${PORT}`) ?? PORT),
    host: settings.HOST || undefined,
    data: settings.DATA || '.data/wrenfold.db',
    dev,
    signUpOpen: readLike('SIGN_UP', /^open$/i, '"open" or "off"') !== undefined,
    mail,
    sample: dev,
    sampleLang: isChinese ? 'zh' : 'en',
    webRoot: settings.WEB_ROOT,
    openLibrary: readLike(
      'OPEN_LIBRARY',
      /^https?:\/\/\S+$/i,
      '"off" or an address, such as https://openlibrary.org',
    ),
    model,
  };
  if (process.argv.includes('--may-start')) return onFreePort(options, mayStart);
  const { url, service, close } = await onFreePort(options, startService);
  // With `npm run dev`, the bundler serves the app's pages. The service's own address shows an error.
  console.log(`\nWrenfold is at ${settings.APP_ADDRESS ?? url}`);
  if (dev && !isChinese) console.log('Its first page is in Chinese; EN in its corner changes that');
  if (settings.HOST === '0.0.0.0') {
    console.log(`For the app on a phone: ${addressesFor(url).join(' or ')}`);
    console.log('Browsers on other machines need https: HOSTING.md tells how');
  }
  if (dev)
    console.log(`Sign in with the phone number ${SAMPLE_PHONE}; the code fills itself in.\n`);
  // Ctrl+C arrives twice: from the terminal, and from the script that started this process.
  let closing: Promise<void> | undefined;
  // Without `exit`, the process would wait for a mail server that doesn't answer.
  const end = () => void (closing ??= close().then(() => process.exit()));
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, end);

  if (service.model) {
    const late = setTimeout(() => console.log("The language model hasn't answered yet"), LATE_MS);
    void service.model.tried.then((line) => {
      clearTimeout(late);
      console.log(line);
    });
  }
  // The mail server may only be out of reach for the moment, so the service runs on.
  await mail?.verify().then(
    () => console.log('The mail server takes the account: e-mail is sent'),
    ({ message }) => console.log(`The mail server doesn't take the account: ${message}`),
  );
}

main().catch((error) => {
  if (!(error instanceof NoStart)) throw error;
  console.error(error.message);
  process.exit(1);
});
