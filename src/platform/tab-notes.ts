/** These do nothing: only a browser's tab leaves notes for itself before it reloads. */
export const leaveNote = (_name: string): void => {};
export const takeNote = (_name: string): boolean => false;
