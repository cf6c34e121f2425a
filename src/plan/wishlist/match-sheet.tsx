/*
 * Shows a wished book and one from home in a bottom sheet, in one of two forms. An open match asks
 * whether the two are the same, while a settled one offers to open the book at home. `match`
 * decides both the form and whether the sheet is visible, so closing means calling `onClose` and
 * relies on the parent to set it to null. `ownedEdition` builds the settled form from a wishlist
 * item.
 */
import { Pressable, View } from 'react-native';

import { useAction } from '@/lib/use-action';
import { type WishShelfMatch } from '@/store/wish-matches';
import { type WishItem } from '@/store/wishlist';
import { BottomSheet } from '@/ui/bottom-sheet';
import { CoverThumb } from '@/ui/cover-thumb';
import { openRoute } from '@/ui/open-route';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useAfterSheet } from '@/ui/use-after-sheet';
import { useStrings } from '@/ui/use-strings';

import { confirmSameWork, dismissSameWork } from './wish-actions';

export interface FoundMatch extends WishShelfMatch {
  /** The wished book and the one at home are known to be editions of one work. */
  settled?: boolean;
}

/** Another edition of the wished book, if the family has one at home. */
export function ownedEdition(item: WishItem): FoundMatch | null {
  const { other_edition: owned } = item;
  // Without another edition, the null passes straight through `&&` and becomes the result, which
  // as a `match` keeps the sheet hidden.
  return (
    owned && {
      wishBookId: item.book_id,
      wishTitle: item.title,
      wishPublisher: item.publisher,
      wishCover: item.cover_url,
      shelfBookId: owned.id,
      shelfTitle: owned.title,
      shelfPublisher: owned.publisher,
      shelfCover: owned.cover_url,
      settled: true,
    }
  );
}

interface MatchSheetProps {
  match: FoundMatch | null;
  onClose: () => void;
  /** Called when the user has said that the two books differ, so that the wishlist loads again. */
  onChanged: () => void;
}

/** Shows a wished book beside the one at home that may be the same. */
export function MatchSheet({ match, onClose, onChanged }: MatchSheetProps) {
  const s = useStyles();
  const { wishlistPage: t } = useStrings();
  const after = useAfterSheet();
  // Closes only after the answer has been saved. If saving throws, `onClose` is not reached and
  // the sheet stays open with its question.
  const confirm = useAction(async () => {
    if (!match) return;
    await confirmSameWork(match);
    onClose();
  });
  // Here the sheet closes first and the answer is saved behind it. `match` is still the one from
  // this render, even if the parent has cleared its own by then. `onChanged` has to come last, so
  // that the wishlist loads with the answer already stored; if saving throws, it is not called.
  const dismiss = useAction(async () => {
    if (!match) return;
    onClose();
    await dismissSameWork(match);
    onChanged();
  });
  // The page is queued before `onClose` and opens when the sheet reports through `onClosed` that
  // it has gone, so that the two movements don't overlap.
  const openOwned = () => {
    if (match) after.then(() => openRoute(`/book/${match.shelfBookId}`));
    onClose();
  };
  // A match that leaves `settled` out counts as open, and so does no match at all. In that last
  // case the sheet is given the confirming action, which returns at once without a match.
  const { settled = false } = match ?? {};
  // The button for saying that the books differ is there in both forms, so a settled pair can be
  // dismissed too.
  return (
    <BottomSheet
      visible={match !== null}
      onClose={onClose}
      onClosed={after.onClosed}
      action={
        settled
          ? { label: t.otherEditionOpen, icon: 'book', onPress: openOwned }
          : { label: t.matchYes, icon: 'check', busy: confirm.busy, onPress: confirm.run }
      }
    >
      {match && (
        <>
          <SheetTitle>{settled ? t.otherEditionTitle : t.matchTitle}</SheetTitle>
          <Text style={s.sub}>{settled ? t.otherEditionSub : t.matchSub}</Text>
          <View style={s.rows}>
            <BookRow
              label={t.matchWish}
              title={match.wishTitle}
              publisher={match.wishPublisher}
              cover={match.wishCover}
            />
            <BookRow
              label={t.matchShelf}
              title={match.shelfTitle}
              publisher={match.shelfPublisher}
              cover={match.shelfCover}
            />
          </View>
          <Pressable accessibilityRole="button" onPress={dismiss.run} style={s.no}>
            <Text style={s.noLabel}>{t.matchNo}</Text>
          </Pressable>
        </>
      )}
    </BottomSheet>
  );
}

interface BookRowProps {
  label: string;
  title: string;
  publisher: string | null;
  cover: string | null;
}

/**
 * An empty publisher is treated like null and replaced by the text for an unknown one. The title
 * may take two lines and the publisher one, which keeps both rows of similar height when the names
 * are long.
 */
function BookRow({ label, title, publisher, cover }: BookRowProps) {
  const s = useStyles();
  const { wishlistPage: t } = useStrings();
  return (
    <View style={s.row}>
      <CoverThumb uri={cover} title={title} width={48} radius={6} />
      <View style={s.texts}>
        <Text style={s.label}>{label}</Text>
        <Text numberOfLines={2} style={s.book}>
          {title}
        </Text>
        <Text numberOfLines={1} style={s.publisher}>
          {publisher || t.pubUnknown}
        </Text>
      </View>
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  sub: { marginTop: 6, fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink2 },
  rows: { gap: 8, marginTop: 16 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    padding: 12,
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
  },
  texts: { flex: 1, gap: 2 },
  label: { fontFamily: Font.medium, fontSize: 12, lineHeight: 17, color: c.accentText },
  book: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  publisher: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 17, color: c.ink3 },
  no: { alignSelf: 'center', marginTop: 10, paddingHorizontal: 16, paddingVertical: 10 },
  noLabel: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink3 },
}));
