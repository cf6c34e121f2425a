import { isChildAccount, signerLabel } from '@/api/family-members';

import { useBookPage, useSheet } from '../page/book-page';
import { FeelingsSheet } from './feelings-sheet';
import { askForReaction, reactionLogId, reactionRows } from './reaction-actions';

/** The feelings about the page's book; changing one leads on to the question about them. */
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
