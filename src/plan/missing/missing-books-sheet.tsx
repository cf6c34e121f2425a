/*
 * Puts the missing books in a bottom sheet and ties the hook's two ways out to closing it. After
 * adding, it reports the change and closes. When the user leaves for another page, the function
 * that opens it waits in `next` until the sheet has closed.
 */
import { useRef } from 'react';

import { BottomSheet } from '@/ui/bottom-sheet';

import { MissingBooksBody } from './missing-books-body';
import { useMissingBooks } from './use-missing-books';

interface MissingBooksSheetProps {
  visible: boolean;
  listId: string | null;
  listTitle: string;
  childId: string | null;
  onClose: () => void;
  onClosed?: () => void;
  /** Books went to the wishlist. */
  onChanged?: () => void;
}

/** Lets the user put missing books of a list on the wishlist. */
export function MissingBooksSheet(props: MissingBooksSheetProps) {
  const { visible, listId, childId, onClose, onChanged } = props;
  const next = useRef<(() => void) | null>(null);
  // A hidden sheet passes no list, for which the hook's loader returns no books.
  const missing = useMissingBooks({
    listId: visible ? listId : null,
    childId,
    onDone() {
      onChanged?.();
      onClose();
    },
    onLeave(go) {
      next.current = go;
      onClose();
    },
  });
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      onClosed={() => {
        const go = next.current;
        // Cleared before the call, so that a later plain close doesn't open the page again.
        next.current = null;
        go?.();
        props.onClosed?.();
      }}
      closeX
      scroll
      action={missing.action}
    >
      <MissingBooksBody m={missing} listTitle={props.listTitle} />
    </BottomSheet>
  );
}
