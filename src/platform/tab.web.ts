import { NoLibrary } from './no-library';
import { leaveNote, takeNote } from './tab-notes';

const LOCK = 'wrenfold';

// How long to wait for the lock, which lets only one tab open the library, the database file. After
// a reload, the former page may hold it for another moment.
const LET_GO_MS = 2000;

/** Notes for a tab that reloads: it has given the library to another tab, or has asked for it. */
const GIVEN = 'wrenfold-given';
const ASKED = 'wrenfold-asked';

const hasAsked = takeNote(ASKED);

let held: Promise<void> | undefined;

export const holdTab = (): Promise<void> => (held ??= take());

async function take(): Promise<void> {
  if (!isSecureContext) throw new NoLibrary('insecure');
  if (!navigator.locks) return;
  if (takeNote(GIVEN)) throw new NoLibrary('elsewhere');
  // Chrome may load the page in advance, while the user is still on another page of the app.
  if ((document as { prerendering?: boolean }).prerendering)
    await new Promise((seen) => document.addEventListener('prerenderingchange', seen));
  await new Promise<void>((resolve, reject) => {
    // Older iPads lack `AbortSignal.timeout`.
    const patience = new AbortController();
    setTimeout(() => patience.abort(), LET_GO_MS);
    const untilClosed = () => {
      resolve();
      giveWhenAsked();
      return new Promise<never>(() => {});
    };
    navigator.locks
      .request(LOCK, { signal: patience.signal }, untilClosed)
      .catch(async () => {
        // A slow start can use up this time although no other tab has the library. Then try again.
        const { held: locks = [] } = await navigator.locks.query();
        if (!locks.some(({ name }) => name === LOCK)) return take().then(resolve, reject);
        held = undefined;
        reject(new NoLibrary(hasAsked ? 'asleep' : 'elsewhere'));
      })
      // In a browser that blocks cookies, `query` fails just as `request` does.
      .catch(reject);
  });
}

let channel: BroadcastChannel | undefined;

/** One channel for the whole page. With a second one, the page would hear its own messages. */
const otherTabs = () => (channel ??= new BroadcastChannel(LOCK));

/**
 * Gives the library to another tab that asks for it. Only a reload surely closes the database file.
 */
function giveWhenAsked(): void {
  otherTabs().onmessage = () => {
    leaveNote(GIVEN);
    window.location.reload();
  };
}

/**
 * Asks the tab that has the library to give it away, and reloads this page, which then opens it.
 */
export function openHere(): void {
  otherTabs().postMessage('open here');
  leaveNote(ASKED);
  // Whatever the user typed from here on would be lost with this page.
  document.body.inert = true;
  window.location.reload();
}
