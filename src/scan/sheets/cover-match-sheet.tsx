/*
 * Shows the catalogue's books that may be the one photographed or typed, and lets the user pick
 * one or go on without them. A press on a card picks the book at once. The head and the fallback
 * both follow `typedTitle`: if it is set, the only way on is to create that book.
 */
import { type CoverCandidate } from '@/api/scanning';
import { type UiStrings } from '@/strings';
import { BottomSheet } from '@/ui/bottom-sheet';
import { useStrings } from '@/ui/use-strings';

import { type CoverMatches } from '../visit/state';
import { CandidateBadge, CandidateCard, ShelfBadge } from './candidate-card';
import { CandidateFallback } from './candidate-fallback';
import { CandidateList } from './candidate-list';
import { SheetHead } from './sheet-head';

interface CoverMatchSheetProps {
  /** Null while the sheet is closed. */
  matches: CoverMatches | null;
  onClose: () => void;
  onClosed: () => void;
  onPick: (candidate: CoverCandidate) => void;
  /**
   * `typesTitle`: the user wants to type the title. Otherwise the search goes on online, or the
   * `typedTitle` of `matches` becomes a new book.
   */
  onEscalate: (typesTitle: boolean) => void;
  /**
   * Makes no difference while `typedTitle` is set, since the fallback then shows just its create
   * button.
   */
  allowManual?: boolean;
}

/** Is the photographed book one of the catalogue's? */
export function CoverMatchSheet(props: CoverMatchSheetProps) {
  const { matches, onClose, onClosed, onPick, onEscalate, allowManual = true } = props;
  const { lookup: t } = useStrings();
  // Both fallback buttons end in `onEscalate`, told apart by the flag. `onManual` has to be
  // undefined, not an empty function, when typing isn't allowed: the fallback shows the button for
  // any function it gets.
  return (
    <BottomSheet visible={!!matches} onClose={onClose} onClosed={onClosed} scroll>
      {matches && (
        <>
          <SheetHead title={t.matchTitle} sub={subOf(matches, t)} />
          <CandidateList count={matches.candidates.length}>
            {matches.candidates.map((candidate) => (
              <CandidateCard
                key={candidate.book_id}
                book={candidate}
                onPress={() => onPick(candidate)}
                badges={
                  candidate.other_edition && <CandidateBadge label={t.matchOtherEdition} quiet />
                }
                end={<ShelfBadge book={candidate} />}
              />
            ))}
          </CandidateList>
          <CandidateFallback
            createTitle={matches.typedTitle}
            onDeep={() => onEscalate(false)}
            onManual={allowManual ? () => onEscalate(true) : undefined}
          />
        </>
      )}
    </BottomSheet>
  );
}

/**
 * A typed title goes before one read off the photo, and the plain text is used if there is
 * neither. Empty titles count as missing.
 */
function subOf({ typedTitle, extracted }: CoverMatches, t: UiStrings['lookup']): string {
  if (typedTitle) return t.matchSubTyped(typedTitle);
  return extracted?.title ? t.matchSubExtracted(extracted.title) : t.matchSubPlain;
}
