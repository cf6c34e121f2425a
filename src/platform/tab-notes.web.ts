/** What a tab remembers while it starts anew, also when the library can't keep it. */
export const leaveNote = (name: string): void => notes()?.setItem(name, 'true');

/** Whether there was one; it counts once. */
export function takeNote(name: string): boolean {
  const note = notes()?.getItem(name);
  notes()?.removeItem(name);
  return note != null;
}

/** A browser that blocks cookies refuses them with an error. */
function notes(): Storage | null {
  try {
    return sessionStorage;
  } catch {
    return null;
  }
}
