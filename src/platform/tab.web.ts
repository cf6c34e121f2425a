/** The database file serves one tab at a time; the others are told so. */
export class OpenInAnotherTab extends Error {}

const LOCK = 'wrenfold';

// A reloaded page asks while the one before it is still letting go.
const LET_GO_MS = 2000;

/** Tells a tab, after its reload, that it gave the library away. */
const GIVEN = 'wrenfold-given';

let held: Promise<void> | undefined;

export const holdTab = (): Promise<void> => (held ??= take());

async function take(): Promise<void> {
  if (!navigator.locks) return;
  if (sessionStorage.getItem(GIVEN)) {
    sessionStorage.removeItem(GIVEN);
    throw new OpenInAnotherTab();
  }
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
        reject(new OpenInAnotherTab());
      });
  });
}

let channel: BroadcastChannel | undefined;

/** One for the whole page: it would hear what it says through another one. */
const otherTabs = () => (channel ??= new BroadcastChannel(LOCK));

/** Only a reload lets go of the file for certain. */
function giveWhenAsked(): void {
  otherTabs().onmessage = () => {
    sessionStorage.setItem(GIVEN, 'true');
    window.location.reload();
  };
}

/** Takes the library from the tab that has it; it opens as the page loads. */
export function openHere(): void {
  otherTabs().postMessage('open here');
  window.location.reload();
}
