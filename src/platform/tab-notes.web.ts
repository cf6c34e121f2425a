/**
 * Leaves a note that this tab finds again after it has reloaded. It doesn't need the database,
 * which may be closed. An empty text removes the note.
 */
export function leaveNote(name: string, text = 'true'): void {
  if (text) notes()?.setItem(name, text);
  else notes()?.removeItem(name);
}

/** What the note says; empty if there is none. */
export const readNote = (name: string): string => notes()?.getItem(name) ?? '';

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
