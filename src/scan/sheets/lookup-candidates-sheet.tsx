/*
 * Lists the catalogue's books that may be the photographed one. Unlike in `CoverMatchSheet`, a
 * press on a card only looks at the book, and a separate button at its end picks it. The sheet can
 * therefore stay open under the book's page, which `suspended` tells it. Below the list, the
 * fallback leads to a deeper search or to typing.
 */
import { Pressable, View } from 'react-native';

import { type CoverCandidate } from '@/api/scanning';
import { BottomSheet } from '@/ui/bottom-sheet';
import { Text } from '@/ui/text';
import { ChipHeight, Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type LookupMatches } from '../visit/state';
import { CandidateBadge, CandidateCard, ShelfBadge } from './candidate-card';
import { CandidateFallback } from './candidate-fallback';
import { CandidateList } from './candidate-list';
import { SheetHead } from './sheet-head';

interface LookupCandidatesSheetProps {
  /** Null while the sheet is closed. */
  lookupCands: LookupMatches | null;
  onClose: () => void;
  onClosed: () => void;
  /** Looks at a book; its page lies over the sheet. */
  onPeek: (candidate: CoverCandidate) => void;
  /**
   * Called by the button at the card's end, not by the card itself.
   */
  onPick: (candidate: CoverCandidate) => void;
  onDeep: () => void;
  /**
   * Leaving it out hides the button for typing. If the service reads no photos either, nothing is
   * shown below the list.
   */
  onManual?: () => void;
  /** True while another page lies over the sheet. */
  suspended?: boolean;
  /** Shows the tag "Scan to read", for when the scanner is in another mode. */
  showLookupTag?: boolean;
}

/** Which of the catalogue's books was photographed? */
export function LookupCandidatesSheet(props: LookupCandidatesSheetProps) {
  const { lookupCands, onClose, onClosed, onPeek, onPick, onDeep, onManual } = props;
  const { lookup: t } = useStrings();
  const s = useStyles();
  // Undefined while the sheet is closed or when no title was read; the head then uses the plain
  // text, as it does for an empty title.
  const read = lookupCands?.extracted?.title;
  // `CandidateCard` draws `end` outside its pressable part, so a press on the pick button doesn't
  // open the book's page as well. As that button takes the card's end, `ShelfBadge` moves down to
  // the other badges here. The button's accessibility label adds the title, since otherwise all
  // the pick buttons would sound the same.
  return (
    <BottomSheet
      visible={!!lookupCands}
      onClose={onClose}
      onClosed={onClosed}
      inline
      scroll
      suspended={props.suspended}
    >
      {lookupCands && (
        <>
          <SheetHead
            title={t.matchTitle}
            sub={read ? t.matchSubExtracted(read) : t.matchSubPlain}
            end={props.showLookupTag && <CandidateBadge label={t.matchLookupTag} quiet />}
          />
          <CandidateList count={lookupCands.candidates.length}>
            {lookupCands.candidates.map((candidate) => (
              <CandidateCard
                key={candidate.book_id}
                book={candidate}
                onPress={() => onPeek(candidate)}
                badges={
                  <View style={s.badges}>
                    <ShelfBadge book={candidate} />
                    {candidate.other_edition && (
                      <CandidateBadge label={t.matchOtherEdition} quiet />
                    )}
                  </View>
                }
                end={
                  <Pressable
                    accessibilityRole="button"
                    accessibilityLabel={`${t.matchPick}: ${candidate.title}`}
                    hitSlop={8}
                    onPress={() => onPick(candidate)}
                    style={({ pressed }) => [s.pick, pressed && s.pressed]}
                  >
                    <Text style={s.pickText}>{t.matchPick}</Text>
                  </Pressable>
                }
              />
            ))}
          </CandidateList>
          <CandidateFallback onDeep={onDeep} onManual={onManual} />
        </>
      )}
    </BottomSheet>
  );
}

/**
 * `badges` sets its own row, because the card's text column would put the two badges one below the
 * other.
 */
const useStyles = themedStyles((c) => ({
  badges: { flexDirection: 'row', gap: 6 },
  pick: {
    height: ChipHeight,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderRadius: Radius.pill,
    backgroundColor: c.accent,
  },
  pressed: { opacity: 0.7 },
  pickText: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.onAccent },
}));
