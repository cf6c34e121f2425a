import { isChildAccount, signerLabel } from '@/api/family-members';

import { useBookPage, useSheet } from '../page/book-page';
import { FeelingsSheet } from './feelings-sheet';
import { askForReaction, reactionLogId, reactionRows } from './reaction-actions';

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
