/** Only a browser takes the library from an app that runs. */
export const leaveNote = (_name: string): void => {};
export const takeNote = (_name: string): boolean => false;
