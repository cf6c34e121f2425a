/*
 * Ties the page's `reaction` sheet to `saveReaction`: submitting runs it with the log fixed at
 * opening and the function that closes the sheet, while skipping only closes.
 */
import { ReactionSheet } from '@/log/reaction/reaction-sheet';

import { useBookPage, useSheet } from '../page/book-page';
import { saveReaction } from './reaction-actions';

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
