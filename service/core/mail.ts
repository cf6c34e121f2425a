import { createTransport, type NodemailerError, type Transporter } from 'nodemailer';

import { mayAttempt, takeAttemptBack } from './attempts';
import { networkOf } from './network-of';
import { Refusal } from './refusal';
import { type Device } from './routes';
import { type Service } from './service';
import { isUsedIn } from './sessions';

const DAY_MS = 86_400_000;
const PER_ADDRESS = 30;
const PER_NETWORK = 200;
/** Many mail providers block an account that sends more than about 500 letters a day. */
const IN_ALL = 450;
/** The app waits 30 seconds for the service's answer, so the mail server gets less. */
const LONGEST_MS = 20_000;
/**
 * A single, plain address. With a list, a name or a comment in it, the same person could be written
 * to in ever new ways, past the limits.
 */
const MAILBOX = /^(?!\.|.*\.[.@])[\w.!#$%&'*+/=?^`{|}~-]+@[a-z\d-]+(\.[a-z\d-]+)+$/i;
const HERE = /^(localhost|127\.0\.0\.1)$/i;

const UNREADABLE = `MAIL_SERVER can't be read. It looks like this:
  smtps://me@home.example:password@mail.example
with ?from=books@home.example behind it where the account's name is no address.
In the password, write % / ? and # as %25 %2F %3F and %23.`;

/** The account that letters are sent through. */
export function mailServer(setting: string): Transporter {
  try {
    const url = new URL(setting);
    const [user, pass] = [url.username, url.password].map(decodeURIComponent);
    // `searchParams` would turn a plus in the address into a space.
    const from = decodeURIComponent(url.search.replace('?from=', '')) || user;
    const isWhole = /^\/?(\?from=[^&#]*)?$/.test(url.pathname + url.search + url.hash);
    if (/^smtps?:$/.test(url.protocol) && url.hostname && isWhole && MAILBOX.test(from)) {
      const server = {
        host: url.hostname,
        port: Number(url.port),
        secure: url.protocol === 'smtps:',
        // A password is never sent in the clear.
        requireTLS: user !== '',
        // A mail server on this same machine may show any certificate: nobody can listen in
        // between, and the one that Debian creates by itself can't be verified.
        tls: { rejectUnauthorized: !HERE.test(url.hostname) },
        auth: user ? { user, pass } : undefined,
        connectionTimeout: LONGEST_MS,
        socketTimeout: LONGEST_MS,
      };
      return createTransport(server, { from });
    }
  } catch {
    // The error is dropped because it may contain the password.
  }
  throw new Error(UNREADABLE);
}

type Letter = {
  subject: string;
  text: string;
  attachments?: { filename: string; content: Buffer }[];
};

/**
 * Sends a letter, or throws a `Refusal` that says why not. A letter that couldn't be sent counts
 * only towards the limit of the network that asked for it. `onWay` is called once no limit speaks
 * against the letter.
 */
export async function sendMail(
  service: Service,
  to: string,
  { ip }: Device,
  letter: Letter,
  onWay = () => {},
): Promise<void> {
  if (!service.mail) throw new Refusal(503, 'no_mail_server');
  if (!MAILBOX.test(to)) throw new Refusal(400, 'email_invalid');
  // Letters to mum+books@… and to mum@… reach the same person.
  const reader = to.toLowerCase().replace(/\+.*@/, '@');
  const [byNetwork, byAddress] = [`mail-from:${networkOf(ip)}`, `mail-to:${reader}`];
  // Strangers can use up only two thirds of the letters. The rest is for requests from a network
  // where the account with this address has been used.
  const share = isUsedIn(service, to, ip) ? 1 : 2 / 3;
  // The network's limit is checked first. Otherwise a network that has used it up would go on using
  // up the letters that others need.
  const may =
    mayAttempt(service, byNetwork, PER_NETWORK, DAY_MS) &&
    mayAttempt(service, byAddress, PER_ADDRESS * share, DAY_MS) &&
    mayAttempt(service, 'mail', IN_ALL * share, DAY_MS);
  if (!may) throw new Refusal(429, 'code_daily_limit');
  onWay();
  try {
    await service.mail.sendMail({ ...letter, to, signal: AbortSignal.timeout(LONGEST_MS) });
  } catch (error) {
    takeAttemptBack(service, byAddress);
    takeAttemptBack(service, 'mail');
    const { code, command, responseCode, permanent } = error as NodemailerError;
    // Only the codes are logged: the whole error contains the recipient's address.
    console.error('A mail was not sent:', code, responseCode ?? '');
    if (command === 'RCPT TO' && permanent) throw new Refusal(400, 'email_invalid');
    throw new Refusal(502, 'export_send_failed');
  }
}
