/** These do nothing: only a browser's tab leaves notes for itself before it reloads. */
export const leaveNote = (_name: string, _text?: string): void => {};
export const readNote = (_name: string): string => '';
export const takeNote = (_name: string): boolean => false;
