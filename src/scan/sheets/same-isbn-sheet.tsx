/*
 * Asks which of several books is in hand when they share one ISBN, and hands the chosen candidate
 * to the owner. The state prop drives it all: whether the sheet is open, how the candidates split
 * into two groups and which question heads them. Each group goes to a grid whose tiles report a
 * tap through onPick. The sheet keeps no state of its own, so it stays open until the owner sets
 * the state back to null.
 */
import { Pressable, View } from 'react-native';

import { type IsbnCandidate } from '@/jobs/isbn-candidates';
import { type UiStrings } from '@/strings';
import { useServiceOffers } from '@/sync/service-offers';
import { BottomSheet } from '@/ui/bottom-sheet';
import { CoverThumb } from '@/ui/cover-thumb';
import { FadeScroll } from '@/ui/fade-scroll';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { blackA, Font, themedStyles, useColors, WHITE } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type SameIsbnState } from '../visit/state';
import { SheetHead } from './sheet-head';

interface SameIsbnSheetProps {
  /** Null while the sheet is closed. */
  state: SameIsbnState | null;
  onPick: (candidate: IsbnCandidate) => void;
  /** Left out for a child where the only way on is to type a title. */
  onNoneOfThese?: () => void;
  onClose: () => void;
  onClosed: () => void;
}

/** One number on several books: which one is in hand? */
export function SameIsbnSheet(props: SameIsbnSheetProps) {
  const { state, onPick, onNoneOfThese, onClose, onClosed } = props;
  const { scan: t, byHand } = useStrings();
  const { readsPhotos } = useServiceOffers(state);
  // Only the label and icon depend on whether photos can be read. The press handler is
  // onNoneOfThese in both cases, so the owner has to lead on to the step that the label names.
  const none = readsPhotos
    ? ({ label: t.sameIsbnNone, icon: 'camera' } as const)
    : ({ label: byHand.noneOfThese, icon: 'next' } as const);
  const c = useColors();
  const s = useStyles();
  // Without others this stays empty, so the candidates form one group under no heading. With
  // others, a candidate whose families is missing or 0 lands here: of A with none and B with 3, A
  // is printed and B is scanned, with a heading between them.
  const printed = state?.others ? state.candidates.filter(({ families }) => !families) : [];
  // The rest, found by object identity. That works because filter keeps the same objects; copying
  // candidates above would show them twice.
  const scanned = state?.candidates.filter((book) => !printed.includes(book)) ?? [];
  // Null while closed. Being truthy also proves to TypeScript that state is set, which is why the
  // markup can read state.isbn without a check.
  const asked = state && questionOf(state, printed.length > 0, t);
  return (
    <BottomSheet
      visible={!!state}
      onClose={onClose}
      onClosed={onClosed}
      action={state && onNoneOfThese ? { ...none, onPress: onNoneOfThese } : null}
      closeX={!!state}
    >
      {asked && (
        <>
          <SheetHead title={asked.title} />
          <View style={s.code}>
            <MIcon name="barcode" size={18} color={c.ink3} />
            <Text style={s.isbn}>{state.isbn}</Text>
            <Text style={s.sub}>{asked.sub}</Text>
          </View>
          <FadeScroll showsVerticalScrollIndicator={false} containerStyle={s.scroll}>
            {printed.length > 0 && <BookGrid books={printed} onPick={onPick} />}
            {printed.length > 0 && scanned.length > 0 && (
              <Text style={s.section}>{t.othersSaidTitle}</Text>
            )}
            {scanned.length > 0 && <BookGrid books={scanned} onPick={onPick} />}
          </FadeScroll>
        </>
      )}
    </BottomSheet>
  );
}

/**
 * The order matters: hasPrinted can be true only when others is set, so the plain question comes
 * first and the last one is left for a list of scanned books alone.
 */
function questionOf({ others }: SameIsbnState, hasPrinted: boolean, t: UiStrings['scan']) {
  if (!others) return { title: t.sameIsbnTitle, sub: t.sameIsbnSub };
  if (hasPrinted) return { title: t.notThisRestTitle, sub: t.notThisRestSub };
  return { title: t.othersSaidTitle, sub: t.othersSaidSub };
}

interface BookGridProps {
  books: IsbnCandidate[];
  onPick: (candidate: IsbnCandidate) => void;
}

function BookGrid({ books, onPick }: BookGridProps) {
  const { scan: t } = useStrings();
  const s = useStyles();
  return (
    <View style={s.grid}>
      {books.map((book) => {
        const { id, title, publisher, author, families, on_shelf: onShelf } = book;
        // The shelf wins over the count: a book on the shelf with 4 families shows only the shelf
        // badge, one off it with 2 shows the count, and 0 or no families gives no badge.
        const badge = onShelf
          ? t.sameIsbnOnShelf
          : families
            ? t.othersSaidFamilies(families)
            : null;
        // The id is the key, so it must be unique within a grid. An empty publisher falls through
        // to the author, and with neither the line is dropped.
        return (
          <Pressable
            key={id}
            accessibilityRole="button"
            accessibilityLabel={title}
            onPress={() => onPick(book)}
            style={({ pressed }) => [s.cell, pressed && s.pressed]}
          >
            <View>
              <CoverThumb uri={book.cover_url} title={title} width={96} radius={8} />
              {badge && <Text style={s.badge}>{badge}</Text>}
            </View>
            <Text numberOfLines={2} style={s.title}>
              {title}
            </Text>
            {!!(publisher || author) && (
              <Text numberOfLines={1} style={s.by}>
                {publisher || author}
              </Text>
            )}
          </Pressable>
        );
      })}
    </View>
  );
}

/**
 * A cell is as wide as its cover, 96, so the title wraps under it; three columns take 3 × 96 + 2 ×
 * 14 = 316.
 */
const useStyles = themedStyles((c) => ({
  code: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: 8,
    marginBottom: 14,
  },
  isbn: {
    fontFamily: Font.medium,
    fontSize: 14,
    lineHeight: 20,
    color: c.ink2,
    fontVariant: ['tabular-nums'],
  },
  sub: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  scroll: { maxHeight: 420 },
  section: {
    marginTop: 20,
    marginBottom: 10,
    fontFamily: Font.semibold,
    fontSize: 14,
    lineHeight: 20,
    color: c.ink,
  },
  grid: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 14, rowGap: 18 },
  cell: { width: 96 },
  pressed: { opacity: 0.7 },
  badge: {
    position: 'absolute',
    left: 6,
    bottom: 6,
    paddingHorizontal: 6,
    paddingVertical: 2,
    borderRadius: 7,
    overflow: 'hidden',
    fontFamily: Font.semibold,
    fontSize: 10,
    lineHeight: 14,
    color: WHITE,
    backgroundColor: blackA(0.66),
  },
  title: { marginTop: 7, fontFamily: Font.medium, fontSize: 13, lineHeight: 17, color: c.ink },
  by: { marginTop: 1, fontFamily: Font.regular, fontSize: 11, lineHeight: 15, color: c.ink3 },
}));
