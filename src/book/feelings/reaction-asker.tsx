import { ReactionSheet } from '@/log/reaction/reaction-sheet';

import { useBookPage, useSheet } from '../page/book-page';
import { ownReaction, saveReaction } from './reaction-actions';

/** Asks how the child liked the book. */
export function ReactionAsker() {
  const page = useBookPage();
  const { visible, close } = useSheet('reaction');
  return (
    <ReactionSheet
      visible={visible}
      uiLang={page.uiLang}
      childName={page.child?.name}
      initial={ownReaction(page)}
      onSubmit={(answer) => page.run(saveReaction, answer, close)}
      onSkip={() => close()}
    />
  );
}
