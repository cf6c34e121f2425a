/*
 * Two sheets that explain the cards of the reading mode: where the page cards come from, and how
 * questions are fitted to a child's age. Both take their texts and the book or child from the
 * session, and the owner alone decides whether they are visible. The first can also lead on to a
 * report on the book's page. The second marks the level that the current tip deck uses.
 */
import { View } from 'react-native';

import { formatAge } from '@/api/current-child';
import { openRoute } from '@/ui/open-route';
import { BottomSheet } from '@/ui/bottom-sheet';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, ON_DARK, Radius, themedStyles } from '@/ui/theme';
import { useAfterSheet } from '@/ui/use-after-sheet';

import { useSession } from '../session';
import { Initial } from './note-card';
import { useTipDeck } from './tip-section';

interface SheetProps {
  visible: boolean;
  onClose: () => void;
}

/** Explains where the cards about the book's own pages come from. */
export function SourceSheet({ visible, onClose }: SheetProps) {
  const s = useStyles();
  const { t, bookId } = useSession();
  const { coread } = t;
  // Keeps the next step until the sheet reports that it has closed, so that the page does not open
  // underneath it.
  const after = useAfterSheet();
  return (
    <BottomSheet
      dark
      visible={visible}
      onClose={onClose}
      onClosed={after.onClosed}
      action={{
        label: coread.pagesInfoReport,
        icon: 'next',
        // The route is handed over before the sheet is told to close, so it is already waiting
        // when `onClosed` runs.
        onPress: () => {
          after.then(() => openRoute(`/book/${bookId}?report=1`));
          onClose();
        },
      }}
      secondary={{ label: t.gotIt, onPress: onClose }}
    >
      <SheetTitle dark>{coread.pagesInfoTitle}</SheetTitle>
      <Text style={s.text}>{coread.pagesInfoBody}</Text>
    </BottomSheet>
  );
}

/** Explains why a child of this age gets these questions. */
export function LevelsSheet({ visible, onClose }: SheetProps) {
  const s = useStyles();
  const { t, uiLang, child } = useSession();
  const { coread, blankLevels } = t;
  const deck = useTipDeck();
  // Only a deck of the kind `blank` has a level. With any other deck this is null, the child's own
  // row is left out and no level is marked as the current one.
  const level = deck.kind === 'blank' ? deck.level : null;
  // The child's row needs an age as well as a level, so it is also left out when no age can be
  // formed from the birthday.
  const age = formatAge(child?.birthday, uiLang);
  return (
    <BottomSheet
      dark
      scroll
      visible={visible}
      onClose={onClose}
      action={{ label: t.gotIt, icon: 'check', onPress: onClose }}
    >
      <SheetTitle dark>{coread.levelsTitle(child?.name)}</SheetTitle>
      <Text style={s.text}>{coread.levelsIntro}</Text>
      {child && age && level && (
        <View style={[s.row, s.own, s.child]}>
          <Initial of={child.name} />
          <View style={s.rowTexts}>
            <Text style={s.rowTitle}>{coread.levelChild(child.name, age)}</Text>
            <Text style={s.rowText}>{coread.levelFalls(level, blankLevels[level] ?? '')}</Text>
          </View>
        </View>
      )}
      {coread.levelRows.map((row, at) => {
        // Levels count from 1 and the list from 0, so level 3 marks the row at index 2. The marked
        // row shows `levelNow` in place of its age range.
        const isNow = at + 1 === level;
        return (
          <View key={row.age} style={[s.row, isNow && s.own]}>
            <View style={s.rowTexts}>
              <View style={s.rowHead}>
                <Text style={s.rowTitle}>{`${at + 1} · ${blankLevels[at + 1]}`}</Text>
                <Text style={s.rowText}>{isNow ? coread.levelNow : row.age}</Text>
              </View>
              <Text style={s.rowText}>{`${row.desc} · ${row.example}`}</Text>
            </View>
          </View>
        );
      })}
      <Text style={s.text}>{coread.levelsFooter}</Text>
    </BottomSheet>
  );
}

/**
 * Each `row` has a transparent border of the same width as the coloured one in `own`, so marking a
 * row does not shift its contents.
 */
const useStyles = themedStyles((c) => ({
  text: {
    marginVertical: 10,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 22,
    color: ON_DARK.ink2,
  },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginTop: 8,
    padding: 14,
    borderRadius: Radius.inner,
    borderWidth: 1,
    borderColor: 'transparent',
    backgroundColor: ON_DARK.fill,
  },
  own: { borderColor: c.accent },
  child: { marginBottom: 10 },
  rowTexts: { flex: 1, gap: 3 },
  rowHead: { flexDirection: 'row', justifyContent: 'space-between', gap: 10 },
  rowTitle: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: ON_DARK.ink },
  rowText: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: ON_DARK.ink2 },
}));
