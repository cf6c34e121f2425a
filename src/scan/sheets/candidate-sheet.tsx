/*
 * Asks whether the one book read off a cover is right. Yes is the sheet's main action; the links
 * below the card say no, and tell the caller whether a new photo or a typed title comes next. The
 * sheet keeps no state: a candidate opens it, and null closes it.
 */
import { Pressable, View } from 'react-native';

import { BottomSheet } from '@/ui/bottom-sheet';
import { IconCheckCircle } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type DeepCandidate } from '../visit/state';
import { CandidateCard } from './candidate-card';
import { SheetHead } from './sheet-head';

interface CandidateSheetProps {
  /** Null while the sheet is closed. */
  candidate: DeepCandidate | null;
  onClose: () => void;
  onClosed: () => void;
  /**
   * Names no book, so the caller must still know which candidate it passed in.
   */
  onAccept: () => void;
  /** `typesTitle`: the user wants to type the title, not to take another photo. */
  onReject: (typesTitle: boolean) => void;
  /**
   * Only an explicit false hides the link for typing; the one for a new photo stays in any case.
   */
  allowManual?: boolean;
  /** A yes puts the book on the shelf. */
  shelves: boolean;
}

/** The one book that was read off the cover: is it right? */
export function CandidateSheet(props: CandidateSheetProps) {
  const { candidate, onClose, onClosed, onAccept, onReject, allowManual = true, shelves } = props;
  const t = useStrings();
  const c = useColors();
  const s = useStyles();
  // The action, the close button and the content all depend on `candidate`, because the sheet is
  // rendered while closed, too, when there is no book to read from.
  return (
    <BottomSheet
      visible={!!candidate}
      onClose={onClose}
      onClosed={onClosed}
      action={candidate && { label: t.scan.candAccept, icon: 'check', onPress: onAccept }}
      closeX={!!candidate}
    >
      {candidate && (
        <>
          <SheetHead title={t.lookup.aiFoundTitle} sub={shelves ? t.scan.candSub : null} />
          <CandidateCard
            book={candidate.book}
            end={<IconCheckCircle size={24} color={c.accentText} />}
          />
          <View style={s.links}>
            <Link label={t.scan.candRetake} onPress={() => onReject(false)} />
            {allowManual && <Link label={t.lookup.matchManual} onPress={() => onReject(true)} />}
          </View>
        </>
      )}
    </BottomSheet>
  );
}

/**
 * The text is low, so `hitSlop` widens the area that takes the press.
 */
function Link({ label, onPress }: { label: string; onPress: () => void }) {
  const s = useStyles();
  return (
    <Pressable accessibilityRole="button" hitSlop={10} onPress={onPress} style={s.link}>
      <Text style={s.linkText}>{label}</Text>
    </Pressable>
  );
}

/**
 * Long labels may not fit side by side; `flexWrap` then moves the second link to its own line.
 */
const useStyles = themedStyles((c) => ({
  links: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'center',
    gap: 26,
    marginTop: 18,
  },
  link: { minHeight: 24, justifyContent: 'center' },
  linkText: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.accentText },
}));
