import { leaveNote, readNote } from '@/platform/tab-notes';

import { type Mode } from './modes';

const AWAITED = 'wrenfold-awaited-code';

/**
 * Notes for what a code was sent, and to which address. While the user looks into their mail, a
 * phone may unload the page, and with it all that was typed.
 */
export const noteAwaitedCode = (mode: Mode, address: string): void =>
  leaveNote(AWAITED, `${mode} ${address}`);

export const forgetAwaitedCode = (): void => leaveNote(AWAITED, '');

export function awaitedCode(): { mode: Mode; address: string } | null {
  const [mode, address] = readNote(AWAITED).split(' ');
  return address ? { mode: mode as Mode, address } : null;
}
