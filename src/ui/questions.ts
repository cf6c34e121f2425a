import { currentScopeEpoch } from '@/lib/scope';
import { ask, type Question as Dialog } from '@/platform/dialog';
import { currentStrings } from '@/strings';

interface Question {
  title: string;
  /** Says what a yes will do. */
  text?: string;
  label: string;
  /** The label for no, in place of "Cancel". */
  stay?: string;
  /** Set when the user loses something by a yes. */
  kind?: 'destructive';
}

let open = 0;
/** Whether a question of this module is open. A sheet that opens after a wait must not cover it. */
export const isAsking = () => open > 0;

/** Asks a question that has other answers than yes and no. */
export async function answerTo<Answer extends string>(
  question: Dialog<Answer>,
): Promise<Answer | null> {
  open += 1;
  try {
    return await ask(question);
  } finally {
    open -= 1;
  }
}

/**
 * Asks before something changes that others would notice, or that can't be undone. If the phone
 * changes to another family while the question is open, a yes was meant for the former family, and
 * counts as no.
 */
export async function isSure({ title, text, label, stay, kind }: Question): Promise<boolean> {
  const { cancel } = currentStrings().common;
  const buttons = [
    { label: stay ?? cancel, answer: 'no', kind: 'cancel' as const },
    { label, answer: 'yes', kind },
  ];
  const epoch = currentScopeEpoch();
  const answer = await answerTo({ title, text, buttons });
  return answer === 'yes' && epoch === currentScopeEpoch();
}

/** Shows a message that the user only has to read. */
export const tell = (title: string, text?: string) =>
  answerTo({ title, text, buttons: [{ label: currentStrings().common.ok, answer: 'ok' }] });
