import { isChildAccount, signerLabel } from '@/api/family-members';
import { ReactionSheet } from '@/log/reaction/reaction-sheet';

import { useBookPage, useSheet } from '../page/book-page';
import { FeelingsSheet } from './feelings-sheet';
import { askForReaction, reactionLogId, reactionRows, saveReaction } from './reaction-actions';

/**
 * The sheet with the feelings about the page's book. To change one, the app asks again how the
 * child liked the book.
 */
export function Feelings() {
  const page = useBookPage();
  const { access, child, members } = page;
  const { visible, close } = useSheet('feelings');
  return (
    <FeelingsSheet
      visible={visible}
      mode={access.isChild ? 'child' : 'parent'}
      childName={child?.name}
      rows={reactionRows(page)}
      isChildRow={(row) => access.isChild || isChildAccount(row.user_id)}
      whoOf={(row) => signerLabel(row, members)}
      canEdit={access.canLog && !!reactionLogId(page)}
      onEdit={() => close(() => askForReaction(page))}
      onClose={() => close()}
    />
  );
}

/** Asks how the child liked the book. */
export function ReactionAsker() {
  const page = useBookPage();
  const { visible, need, close } = useSheet('reaction');
  return (
    <ReactionSheet
      visible={visible}
      uiLang={page.uiLang}
      childName={page.child?.name}
      initial={need?.initial}
      onSubmit={(answer) => page.run(saveReaction, need, answer, close)}
      onSkip={() => close()}
    />
  );
}
