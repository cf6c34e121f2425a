interface Wanted {
  /** The types and endings of the files, as an input element takes them. */
  accept: string;
  multiple?: boolean;
  /** Opens the camera instead, where the device has one. */
  camera?: boolean;
}

/** Lets the user choose files. None are given if the dialog is closed without a choice. */
export const chooseFiles = ({
  accept,
  multiple = false,
  camera = false,
}: Wanted): Promise<File[]> =>
  new Promise((resolve) => {
    const input = document.createElement('input');
    Object.assign(input, { type: 'file', accept, multiple, hidden: true });
    input.toggleAttribute('capture', camera);
    const end = () => {
      input.remove();
      resolve([...input.files!]);
    };
    input.addEventListener('change', end);
    input.addEventListener('cancel', end);
    document.body.append(input);
    openDialog(input);
  });

const cancel = (input: HTMLInputElement) => input.dispatchEvent(new Event('cancel'));
const isSafari15 = !('showPicker' in HTMLInputElement.prototype);

/**
 * The user has often chosen "From library" in a sheet, which closes first. Then Safari ignores a
 * `click()` on the input element, while `showPicker()` works for some seconds after a tap.
 */
function openDialog(input: HTMLInputElement): void {
  if (isSafari15) return void (waiting = input);
  try {
    input.showPicker();
  } catch {
    cancel(input);
  }
}

/** Opens its dialog with the next timer. */
let waiting: HTMLInputElement | null = null;

/** Safari 15 lets a timer open the dialog if a tap has set it less than a second before. */
function setTimers({ isTrusted }: Event): void {
  if (!isTrusted) return;
  waiting = null;
  const openWaiting = () => {
    waiting?.click();
    waiting = null;
  };
  for (let ms = 0; ms < 1000; ms += 50) setTimeout(openWaiting, ms);
}
if (isSafari15) window.addEventListener('click', setTimers, true);

/**
 * Chrome before 113 and Safari before 16.4 don't tell that a dialog was closed without a choice, but
 * the next tap on the page shows that. They are known by what they lack: later versions of Chrome
 * have `popover`, those of Safari `fromAsync`. There, a tap must end nothing, since an iPhone takes
 * a moment to hand over a chosen photo.
 */
const tellsOfClosing = 'popover' in HTMLElement.prototype || 'fromAsync' in Array;
function endAll({ isTrusted }: Event): void {
  if (isTrusted) document.querySelectorAll<HTMLInputElement>('input[type="file"]').forEach(cancel);
}
if (!tellsOfClosing) window.addEventListener('click', endAll, true);
