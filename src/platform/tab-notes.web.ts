/** What a tab remembers while it starts anew, also when the library can't keep it. */
export const leaveNote = (name: string): void => sessionStorage.setItem(name, 'true');

/** Whether there was one; it counts once. */
export function takeNote(name: string): boolean {
  const note = sessionStorage.getItem(name);
  sessionStorage.removeItem(name);
  return note !== null;
}
