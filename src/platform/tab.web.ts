import { NoLibrary } from './no-library';
import { leaveNote, takeNote } from './tab-notes';

const LOCK = 'wrenfold';

// A reloaded page asks while the one before it is still letting go.
const LET_GO_MS = 2000;

/** Tell a tab, after its reload, that it gave the library away, or asked for it. */
const GIVEN = 'wrenfold-given';
const ASKED = 'wrenfold-asked';

const hasAsked = takeNote(ASKED);

let held: Promise<void> | undefined;

export const holdTab = (): Promise<void> => (held ??= take());

async function take(): Promise<void> {
  if (!isSecureContext) throw new NoLibrary('insecure');
  if (!navigator.locks) return;
  if (takeNote(GIVEN)) throw new NoLibrary('elsewhere');
  await new Promise<void>((resolve, reject) => {
    const untilClosed = () => {
      resolve();
      giveWhenAsked();
      return new Promise<never>(() => {});
    };
    navigator.locks
      .request(LOCK, { signal: AbortSignal.timeout(LET_GO_MS) }, untilClosed)
      .catch(async () => {
        // A slow start can use the time up although nobody else has the library.
        const { held: locks = [] } = await navigator.locks.query();
        if (!locks.some(({ name }) => name === LOCK)) return take().then(resolve, reject);
        held = undefined;
        reject(new NoLibrary(hasAsked ? 'asleep' : 'elsewhere'));
      })
      // Without cookies a browser answers no question at all.
      .catch(reject);
  });
}

let channel: BroadcastChannel | undefined;

/** One for the whole page: it would hear what it says through another one. */
const otherTabs = () => (channel ??= new BroadcastChannel(LOCK));

/** Only a reload lets go of the file for certain. */
function giveWhenAsked(): void {
  otherTabs().onmessage = () => {
    leaveNote(GIVEN);
    window.location.reload();
  };
}

/** Takes the library from the tab that has it; it opens as the page loads. */
export function openHere(): void {
  otherTabs().postMessage('open here');
  leaveNote(ASKED);
  // What is entered from here on would go with this page.
  document.body.inert = true;
  window.location.reload();
}
