import { isChildAccount } from '@/api/family-members';
import { changedIn } from '@/lib/changed-in';
import { reactionLabel } from '@/log/reaction/texts';
import { type ReactionAnswer } from '@/log/reaction/reaction-sheet';
import { answerOf, type ReactionLog, saveReadingFeedback } from '@/store/reactions';
import { sync } from '@/sync';

import { type BookPage } from '../page/book-page';
import { bookReceipt } from '../page/receipt';
import { type SheetNeeds } from '../page/sheets';

/**
 * Whether an answer by the user `userId` also stands for the current user: a child answers for
 * itself, and the grown-ups together for the family.
 */
const isOwnSide = ({ access, myUserId }: BookPage, userId: string | null): boolean =>
  access.isChild ? !!myUserId && userId === myUserId : !isChildAccount(userId);

/** The reactions that the user may see: a child its own, a grown-up everybody's. */
export const reactionRows = (page: BookPage): ReactionLog[] =>
  page.access.isChild
    ? page.reactionLogs.filter((log) => isOwnSide(page, log.user_id))
    : page.reactionLogs;

const ownReaction = (page: BookPage): ReactionLog | null =>
  page.reactionLogs.find((log) => isOwnSide(page, log.user_id)) ?? null;

/**
 * The id of the reading log that takes the user's answer. Null if there is no such log; then there
 * is nothing to ask about.
 */
export function reactionLogId(page: BookPage): string | null {
  const { access, myUserId, child, ownLogs } = page;
  const mayChange = (userId: string | null) =>
    access.isChild || access.isManager || !userId || userId === myUserId;
  const answered = ownReaction(page);
  if (answered && mayChange(answered.user_id)) return answered.id;
  const log = ownLogs.find(
    ({ child_id: childId, user_id: userId }) =>
      (!child || childId === child.id) &&
      isOwnSide(page, userId) &&
      (access.isManager || userId === myUserId),
  );
  return log?.id ?? null;
}

/**
 * Asks how the child liked the book. The log and the former answer are fixed when the sheet opens,
 * since the other parent may answer meanwhile.
 */
export function askForReaction(page: BookPage): void {
  const log = page.logs.find(({ id }) => id === reactionLogId(page));
  if (!log) return;
  page.sheets.open('reaction', { logId: log.id, initial: answerOf(log) ?? ownReaction(page) });
}

export async function saveReaction(
  page: BookPage,
  { logId, initial }: SheetNeeds['reaction'],
  answer: ReactionAnswer,
  close: () => void,
): Promise<void> {
  const { child, access, t } = page;
  // The sheet may open with the answer to another reading. Then all of it is new for this log.
  const before = initial?.id === logId ? initial : {};
  await saveReadingFeedback(logId, changedIn(answer, before));
  close();
  const label = answer.reaction && reactionLabel(t, answer.reaction, access.isChild);
  const extra = [child?.name, label].filter(Boolean).join(t.common.colon);
  bookReceipt(page, t.reaction.savedToast, { extra });
  void sync();
}
