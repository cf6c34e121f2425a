import { ask } from '@/platform/dialog';
import { currentStrings } from '@/strings';

interface Change {
  title: string;
  /** What it does to the books. */
  text: string;
  label: string;
  kind?: 'destructive';
}

/** Asks before something changes for the whole family. */
export async function isSure({ title, text, label, kind }: Change): Promise<boolean> {
  const { cancel } = currentStrings().common;
  const buttons = [
    { label: cancel, answer: 'no', kind: 'cancel' as const },
    { label, answer: 'yes', kind },
  ];
  return (await ask({ title, text, buttons })) === 'yes';
}
