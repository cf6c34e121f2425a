/** The database file serves one tab at a time; the others are told so. */
export class OpenInAnotherTab extends Error {}

const LOCK = 'wrenfold';

// A reloaded page asks while the one before it is still letting go.
const LET_GO_MS = 2000;

let held: Promise<void> | undefined;

export const holdTab = (): Promise<void> => (held ??= take());

async function take(): Promise<void> {
  if (!navigator.locks) return;
  await new Promise<void>((resolve, reject) => {
    const untilClosed = () => {
      resolve();
      return new Promise<never>(() => {});
    };
    navigator.locks
      .request(LOCK, { signal: AbortSignal.timeout(LET_GO_MS) }, untilClosed)
      .catch(() => {
        held = undefined;
        reject(new OpenInAnotherTab());
      });
  });
}

/** The library opens as the page loads. */
export const openHere = (): void => window.location.reload();

/** The chosen language lies in the library, which this tab cannot read. */
export const languageElsewhere = (): string =>
  navigator.language.toLowerCase().startsWith('zh') ? 'zh' : 'en';
