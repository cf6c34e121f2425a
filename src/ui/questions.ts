import { currentScopeEpoch } from '@/lib/scope';
import { ask, type Question as Dialog } from '@/platform/dialog';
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

let open = 0;
/** Whether one of these is on the screen: what has been waited for must not rise over it. */
export const isAsking = () => open > 0;

/** For a question with answers of its own. */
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
  const answer = await answerTo({ title, text, buttons });
  return answer === 'yes' && epoch === currentScopeEpoch();
}

/** Tells what only has to be read. */
export const tell = (title: string, text?: string) =>
  answerTo({ title, text, buttons: [{ label: currentStrings().common.ok, answer: 'ok' }] });
