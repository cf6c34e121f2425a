/**
 * Leaves a note that this tab finds again after it has reloaded. It doesn't need the database,
 * which may be closed.
 */
export const leaveNote = (name: string): void => notes()?.setItem(name, 'true');

/** Whether this tab has left itself such a note. Also removes the note. */
export function takeNote(name: string): boolean {
  const note = notes()?.getItem(name);
  notes()?.removeItem(name);
  return note != null;
}

/** Null if the browser blocks cookies: even asking for the storage then throws an error. */
function notes(): Storage | null {
  try {
    return sessionStorage;
  } catch {
    return null;
  }
}
