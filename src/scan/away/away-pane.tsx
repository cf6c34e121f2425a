/*
 * Draws the part of the page below the barcode camera: first the question why the books leave,
 * then what has left so far, with an undo for each book. Neither component keeps state of its own.
 * The visit's state comes in through props, taps go out through callbacks, and the screen changes
 * the visit, which brings the new state back here.
 */
import { Pressable, ScrollView, View } from 'react-native';

import { type UiStrings } from '@/strings';
import { shownTitle } from '@/strings/shown-title';
import { CoverThumb } from '@/ui/cover-thumb';
import { IconCamera, IconChevronRight, IconSearch } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors, WHITE, whiteA } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { EntryButton } from '../camera/entry-button';
import { ScanBanner } from '../camera/scan-banner';
import { reasonOptions } from './away-options';
import { type AwayMark, type AwayState, type Leaving } from './away-visit';

/** Asks what happens to the books, before anything is scanned. */
export function ReasonPicker({ onPick }: { onPick: (reason: Leaving) => void }) {
  const t = useStrings();
  const c = useColors();
  const s = useStyles();
  // These are the same options as in the sheet that changes the reason later. Null marks none of
  // them as chosen, and tapping one is the answer itself, so there is no button to confirm.
  return (
    <View style={s.reasons}>
      <Text accessibilityRole="header" style={s.heading}>
        {t.awayBatch.reasonTitle}
      </Text>
      {reasonOptions(t, null, onPick).map(({ label, sub, onPress }) => (
        <Pressable
          key={label}
          accessibilityRole="button"
          onPress={onPress}
          style={({ pressed }) => [s.reason, pressed && s.pressed]}
        >
          <View style={s.texts}>
            <Text style={s.reasonLabel}>{label}</Text>
            <Text style={s.sub}>{sub}</Text>
          </View>
          <IconChevronRight size={18} color={c.scanLine} />
        </Pressable>
      ))}
    </View>
  );
}

/** What is still to be returned, lender by lender. */
function progressOf({ lanes, marks }: AwayState, { awayBatch: t }: UiStrings): string | null {
  // A string adds one part and an empty array adds none. With 2 books left at one lender, none
  // left at a second who has a mark, and none at a third without a mark, the line has two parts.
  const parts = lanes.flatMap(({ lender: { id, name }, rest }) => {
    if (rest.length > 0) return t.progressPart(name, rest.length);
    // An empty `rest` alone doesn't mean that all is returned, because lanes start out empty while
    // their books are loading. A mark of this visit for the lender is needed as well.
    return marks.some(({ lenderId }) => lenderId === id) ? t.progressPartClear(name) : [];
  });
  // Null rather than an empty line, so that the pane leaves out the whole text.
  return parts.length > 0 ? t.progressLine(parts.join(' · ')) : null;
}

/**
 * The screen draws this pane once a reason is chosen, so `state.reason` is expected to be set.
 */
interface AwayPaneProps {
  state: AwayState;
  onChangeReason: () => void;
  /**
   * Must get the very object from `state.marks`, since takeBack removes it from the list by
   * identity.
   */
  onUndo: (mark: AwayMark) => void;
  onShootCover: () => void;
  onSearch: () => void;
}

/** What has left the shelf so far, and buttons to find a book without its barcode. */
export function AwayPane(props: AwayPaneProps) {
  const { state, onChangeReason, onUndo, onShootCover, onSearch } = props;
  const { reason, marks, banner } = state;
  const t = useStrings();
  const s = useStyles();
  const words = t.awayBatch;
  // Books given away go to no lender, so there is nothing to count down for them.
  const progress = reason === 'returned' ? progressOf(state, t) : null;
  // The status block takes all the height that is left. A long list therefore scrolls inside it,
  // and the two entry buttons stay in place at the bottom. The banner sits above the list and
  // outside the scroll view, so it stays in sight however far the list is scrolled.
  return (
    <View style={s.pane}>
      <Pressable accessibilityRole="button" onPress={onChangeReason} style={s.reasonRow}>
        <Text style={s.reasonNow}>{reason === 'given' ? words.ctxGiven : words.ctxReturned}</Text>
        <Text style={s.link}>{words.change}</Text>
      </Pressable>
      {progress && (
        <Text numberOfLines={2} style={s.progress}>
          {progress}
        </Text>
      )}
      <View style={s.status}>
        {banner && <ScanBanner banner={banner} />}
        {marks.length > 0 && (
          <>
            <Text style={s.count}>{words.countLine(marks.length)}</Text>
            <ScrollView showsVerticalScrollIndicator={false} contentContainerStyle={s.marks}>
              {marks.map((mark) => (
                <MarkRow key={mark.key} mark={mark} onUndo={() => onUndo(mark)} />
              ))}
            </ScrollView>
          </>
        )}
      </View>
      <View style={s.entries}>
        <EntryButton
          label={words.coverEntry}
          icon={<IconCamera size={18} color={WHITE} />}
          onPress={onShootCover}
        />
        <EntryButton
          label={words.searchEntry}
          icon={<IconSearch size={18} color={WHITE} />}
          onPress={onSearch}
        />
      </View>
    </View>
  );
}

/**
 * One book that has left, with its undo. The whole row isn't pressable, so a touch while scrolling
 * the list can't put a book back by accident.
 */
function MarkRow({ mark, onUndo }: { mark: AwayMark; onUndo: () => void }) {
  const { awayBatch: t } = useStrings();
  const s = useStyles();
  // The spoken label adds the title to the word for undo, because a screen reader would otherwise
  // read the same word for every row. The hit slop enlarges the touch area of the small text.
  return (
    <View style={s.mark}>
      <CoverThumb uri={mark.cover} title={mark.title} width={34} radius={4} />
      <View style={s.texts}>
        <Text numberOfLines={1} style={s.markTitle}>
          {mark.title}
        </Text>
        <Text numberOfLines={1} style={s.sub}>
          {mark.sub}
        </Text>
      </View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${t.undo}: ${shownTitle(mark)}`}
        hitSlop={12}
        onPress={onUndo}
      >
        <Text style={s.link}>{t.undo}</Text>
      </Pressable>
    </View>
  );
}

/**
 * Texts are white in every theme because they lie on the immersive colour of the scan page; the
 * links take the theme's scan line colour. `texts` needs its flex of 1 so that long titles are cut
 * off instead of pushing the undo out of the row.
 */
const useStyles = themedStyles((c) => ({
  reasons: { gap: 10, paddingHorizontal: 22, paddingTop: 8 },
  heading: {
    marginBottom: 6,
    fontFamily: Font.semibold,
    fontSize: 17,
    lineHeight: 24,
    color: WHITE,
    textAlign: 'center',
  },
  reason: {
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 18,
    borderRadius: Radius.card,
    backgroundColor: whiteA(0.1),
  },
  reasonLabel: { fontFamily: Font.semibold, fontSize: 16, lineHeight: 22, color: WHITE },
  sub: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: whiteA(0.7) },
  texts: { flex: 1, gap: 1 },
  pressed: { opacity: 0.7 },
  pane: { flex: 1, gap: 8 },
  reasonRow: {
    alignSelf: 'center',
    minHeight: 36,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 16,
    borderRadius: Radius.pill,
    backgroundColor: whiteA(0.1),
  },
  reasonNow: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 19, color: WHITE },
  link: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 19, color: c.scanLine },
  progress: {
    paddingHorizontal: 22,
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 19,
    color: whiteA(0.8),
    textAlign: 'center',
  },
  status: { flex: 1, gap: 8, paddingHorizontal: 22 },
  count: { fontFamily: Font.medium, fontSize: 13, lineHeight: 19, color: whiteA(0.85) },
  marks: { gap: 10, paddingBottom: 10 },
  mark: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  markTitle: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 19, color: WHITE },
  entries: { flexDirection: 'row', gap: 10, paddingHorizontal: 22 },
}));
