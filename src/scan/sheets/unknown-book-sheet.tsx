/*
 * Offers ways on when a scanned code has led to no book: photograph the cover, type a title or
 * read it without a name. One way becomes the main button, chosen by whether photos can be read
 * and whether the sheet is for a child; the others still open to this user become rows below. Each
 * way only calls back to the owner, who also closes the sheet by setting unknown to null.
 */
import { type ReactElement } from 'react';
import { Pressable, View } from 'react-native';

import { useServiceOffers } from '@/sync/service-offers';
import { BottomSheet } from '@/ui/bottom-sheet';
import { IconBookOpen, IconChevronRight, IconSearch } from '@/ui/icons';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { isBookishCode } from '../codes/codes';
import { type UnknownScan } from '../visit/state';
import { SheetHead } from './sheet-head';

interface UnknownBookSheetProps {
  /** Null while the sheet is closed. */
  unknown: UnknownScan | null;
  /**
   * Also called by the skip button in the head, so skipping the book and closing the sheet are the
   * same event to the owner.
   */
  onClose: () => void;
  onClosed: () => void;
  onSearchByTitle: () => void;
  onShootCover: () => void;
  /**
   * Left out, reading without a name is offered neither as the button nor as a row.
   */
  onReadAnyway?: () => void;
  forChild?: boolean;
}

/** The barcode's book was not found: find it by cover or title, or read it without a name? */
export function UnknownBookSheet(props: UnknownBookSheetProps) {
  const { unknown, onClose, onClosed, onShootCover, onReadAnyway, forChild = false } = props;
  const { lookup: t, byHand } = useStrings();
  const { readsPhotos } = useServiceOffers(unknown);
  const c = useColors();
  const s = useStyles();
  const isbn = unknown?.isbn ?? null;
  // A scan without a number does not count as another kind of product, so it gets the book hint.
  const isOther = isbn !== null && !isBookishCode(isbn);
  // Both sets have the same three keys, so the hint below is picked without asking about photos
  // again. There the child's text comes first, even for a code that is not a book's.
  const says = readsPhotos
    ? { child: t.unknownChild, other: t.unknownNonBook, book: t.unknownSub }
    : { child: byHand.sheetForChild, other: byHand.sheetOther, book: byHand.sheetSub };
  const byCover = { label: t.photoEntry, icon: 'camera', onPress: onShootCover } as const;
  const byTitle = { label: byHand.type, icon: 'next', onPress: props.onSearchByTitle } as const;
  // Undefined without onReadAnyway, which the two uses below rely on.
  const asItIs =
    onReadAnyway && ({ label: t.readAnyway, icon: 'book', onPress: onReadAnyway } as const);
  // Typing a title is never the child's button. With no photo reading and no onReadAnyway, a child
  // gets no button at all and can only skip or close.
  const action = readsPhotos ? byCover : forChild ? asItIs : byTitle;
  // Compared by identity, which holds because each way is built once per render. A grown-up with
  // photo reading gets the cover button and a title row; without it, typing is the button and the
  // row goes.
  const offersTitle = !forChild && action !== byTitle;
  // Keeps reading from showing twice. For a child without photo reading it is already the button,
  // so no rows are left and their box is not drawn.
  const offersReading = asItIs && action !== asItIs;
  return (
    <BottomSheet
      visible={!!unknown}
      onClose={onClose}
      onClosed={onClosed}
      action={unknown && action}
      closeX={!!unknown}
    >
      {unknown && (
        <>
          <SheetHead
            title={t.unknownTitle}
            end={
              <Pressable accessibilityRole="button" hitSlop={10} onPress={onClose}>
                <Text style={s.skip}>{t.skipBook}</Text>
              </Pressable>
            }
          />
          {isbn !== null && (
            <View style={s.code}>
              <MIcon name="barcode" size={18} color={c.ink3} />
              <Text style={s.isbn}>{isbn}</Text>
            </View>
          )}
          <Text style={s.hint}>{forChild ? says.child : isOther ? says.other : says.book}</Text>
          {(offersTitle || offersReading) && (
            <View style={s.rows}>
              {offersTitle && (
                <WayRow
                  icon={<IconSearch size={20} color={c.ink2} />}
                  label={t.searchEntry}
                  sub={t.searchEntrySub}
                  onPress={props.onSearchByTitle}
                />
              )}
              {offersTitle && offersReading && <View style={s.line} />}
              {offersReading && (
                <WayRow
                  icon={<IconBookOpen size={20} color={c.ink2} />}
                  label={t.readAnyway}
                  sub={t.readAnywaySub}
                  onPress={asItIs.onPress}
                />
              )}
            </View>
          )}
        </>
      )}
    </BottomSheet>
  );
}

interface WayRowProps {
  icon: ReactElement;
  label: string;
  sub: string;
  onPress: () => void;
}

/**
 * The whole row is one button, so the chevron is only a sign and needs no handler.
 */
function WayRow({ icon, label, sub, onPress }: WayRowProps) {
  const c = useColors();
  const s = useStyles();
  return (
    <Pressable accessibilityRole="button" onPress={onPress} style={s.row}>
      {icon}
      <View style={s.rowTexts}>
        <Text style={s.rowLabel}>{label}</Text>
        <Text style={s.rowSub}>{sub}</Text>
      </View>
      <IconChevronRight size={16} color={c.chevron} />
    </Pressable>
  );
}

/**
 * The line between rows starts where their text does: 16 of padding, a 20 wide icon and a gap of
 * 14 make its left margin of 50. Change one of these and the margin must follow.
 */
const useStyles = themedStyles((c) => ({
  skip: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.accentText },
  code: { flexDirection: 'row', alignItems: 'center', gap: 8, marginBottom: 8 },
  isbn: {
    fontFamily: Font.medium,
    fontSize: 14,
    lineHeight: 20,
    color: c.ink2,
    fontVariant: ['tabular-nums'],
  },
  hint: { fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink2 },
  rows: { marginTop: 16, borderRadius: Radius.inner, backgroundColor: c.surface },
  row: {
    minHeight: 62,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingHorizontal: 16,
  },
  rowTexts: { flex: 1, gap: 1 },
  rowLabel: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 20, color: c.ink },
  rowSub: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  line: { height: 1, marginLeft: 50, backgroundColor: c.line },
}));
