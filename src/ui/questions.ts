import { currentScopeEpoch } from '@/lib/scope';
import { ask } from '@/platform/dialog';
import { currentStrings } from '@/strings';

interface Question {
  title: string;
  /** What it will do. */
  text?: string;
  label: string;
  /** In place of "Cancel". */
  stay?: string;
  /** Something is lost by it. */
  kind?: 'destructive';
}

/**
 * Asks before something changes that others would notice, or that can't be undone. A yes that comes
 * after a change of family was meant for the former one.
 */
export async function isSure({ title, text, label, stay, kind }: Question): Promise<boolean> {
  const { cancel } = currentStrings().common;
  const buttons = [
    { label: stay ?? cancel, answer: 'no', kind: 'cancel' as const },
    { label, answer: 'yes', kind },
  ];
  const epoch = currentScopeEpoch();
  const answer = await ask({ title, text, buttons });
  return answer === 'yes' && epoch === currentScopeEpoch();
}

/** Tells what only has to be read. */
export const tell = (title: string, text?: string) =>
  ask({ title, text, buttons: [{ label: currentStrings().common.ok, answer: 'ok' }] });
