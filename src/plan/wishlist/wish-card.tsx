/*
 * Draws one wish in one of two shapes, chosen by `picked`: a checkbox row while wishes are being
 * tidied, otherwise a card that opens on a tap and goes to `onRemove` on a long press. The helpers
 * in ./wishes decide from the item whether it is settled, waiting or granted, and Offers stands
 * beside the text only for granted wishes. Offers in turn shows one of three things: the book is
 * at home, another edition is, or the ways to get it. Touches go back to the parent through
 * callbacks that receive the item, so the card keeps no state.
 */
import { memo, type ReactNode } from 'react';
import { Linking, Pressable, View } from 'react-native';

import { useMyAccess } from '@/api/access';
import { unbroken } from '@/lib/unbroken';
import { type WishItem } from '@/store/wishlist';
import { CoverThumb } from '@/ui/cover-thumb';
import { IconCheck, IconPlus } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors, WHITE } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { buysOtherEdition, primaryBuyUrl } from '../affiliate';
import { Tick } from '../tick';
import { isAsked, isGranted, isSettled, reviewLine, wishMeta, type Wishes } from './wishes';

/** The bookstore's own red. */
const STORE_RED = '#E93B3D';

/**
 * Each callback takes the item, so a list can pass the same functions to all its cards. Wrapping
 * them for each card would give every render new props and defeat the memo.
 */
interface WishTouches {
  onOpen: (item: WishItem) => void;
  onRemove: (item: WishItem) => void;
  onShelve: (item: WishItem) => void;
  /** Compares the wished book with one on the shelf. */
  onMatch: (item: WishItem) => void;
}

interface WishCardProps extends WishTouches {
  item: WishItem;
  /**
   * Only wishMeta uses it, to judge whether the book suits the child's age; with null the ages are
   * shown without a verdict.
   */
  child: Wishes['child'];
  names: Wishes['names'];
  /** A book on the shelf may be the same. */
  matched: boolean;
  /** `undefined` unless wishes are being tidied. */
  picked?: boolean;
  /**
   * Required even when nothing is being tidied, though only the checkbox shape calls it.
   */
  onPick: (item: WishItem) => void;
}

/**
 * `memo` compares the props one by one with Object.is: a new `item` object or a new callback draws
 * the card again, while an item changed in place would not.
 */
export const WishCard = memo(function WishCard(props: WishCardProps) {
  const { item, child, names, matched, picked, onOpen, onRemove, onMatch, onPick } = props;
  const s = useStyles();
  const t = useStrings();
  const { isChild, isManager } = useMyAccess();
  // Strikes the title through in both shapes, but dims only the ordinary card.
  const settled = isSettled(item);
  // Null for a wish that neither waits nor was declined, and once the book is on the shelf; the
  // line is then left out.
  const review = reviewLine(item, { names, isChild, isManager }, t);

  // Shared by both shapes, so a wish reads the same while tidying. Only the cover shrinks, from 52
  // to 44, where the tick stands beside it.
  const texts = (
    <>
      <CoverThumb
        uri={item.cover_url}
        title={item.title}
        width={picked === undefined ? 52 : 44}
        radius={7}
      />
      <View style={s.texts}>
        <Text numberOfLines={2} style={[s.title, settled && s.struck]}>
          {item.title}
        </Text>
        <Text numberOfLines={4} style={s.meta}>
          {unbroken(wishMeta(item, child, t))}
        </Text>
        {!!item.note && (
          <Text numberOfLines={1} style={s.note}>
            {t.common.quoted(item.note)}
          </Text>
        )}
        {review && (
          <Text numberOfLines={2} style={s.review}>
            {review}
          </Text>
        )}
      </View>
    </>
  );
  // Compared with `undefined` and not tested for truth: false means that tidying is on and this
  // wish isn't picked, which still needs the checkbox.
  if (picked !== undefined) {
    // A request that waits for an answer can't be picked. useTidy leaves such wishes out of its
    // count and its removal as well, so the two must keep the same rule.
    const waits = isAsked(item);
    return (
      <Pressable
        accessibilityRole="checkbox"
        accessibilityLabel={item.title}
        accessibilityState={{ checked: picked, disabled: waits }}
        aria-checked={picked}
        disabled={waits}
        onPress={() => onPick(item)}
        style={[s.card, s.book, waits && s.waiting, picked && s.picked]}
      >
        <Tick on={picked} />
        {texts}
      </Pressable>
    );
  }
  // The offers and the match chip are siblings of the pressable text, not inside it, so their taps
  // don't open the wish. The chip doesn't depend on isGranted, so a waiting request can show it
  // too.
  return (
    <View style={[s.card, settled && s.settled]}>
      <View style={s.main}>
        <Pressable
          accessibilityRole="button"
          onPress={() => onOpen(item)}
          onLongPress={() => onRemove(item)}
          style={[s.book, s.beside]}
        >
          {texts}
        </Pressable>
        {isGranted(item) && <Offers {...props} />}
      </View>
      {matched && !item.on_shelf && (
        <Pressable
          accessibilityRole="button"
          hitSlop={6}
          onPress={() => onMatch(item)}
          style={s.match}
        >
          <Text style={s.matchLabel}>{t.wishlistPage.matchChip}</Text>
        </Pressable>
      )}
    </View>
  );
});

/** What can be done to get the book, or that it is there. */
function Offers({ item, onShelve, onMatch }: Pick<WishCardProps, 'item' | keyof WishTouches>) {
  const s = useStyles();
  const c = useColors();
  const { wishlistPage: t } = useStrings();
  const { isChild, perms, pending } = useMyAccess();
  // A function because the same tick and label go into a plain view when the book is at home, and
  // into a button when another edition is.
  const done = (label: string): ReactNode => (
    <>
      <IconCheck size={14} color={c.success} strokeWidth={2.6} />
      <Text style={s.doneLabel}>{label}</Text>
    </>
  );
  // Tested first: a book that is on the shelf and also has another edition there gets the plain
  // label, which can't be tapped.
  if (item.on_shelf) return <View style={s.done}>{done(t.onShelf)}</View>;
  // Having another edition replaces the offers to shelve or buy; a tap leads to the comparison of
  // the two books.
  if (item.other_edition) {
    return (
      <Pressable
        accessibilityRole="button"
        hitSlop={8}
        onPress={() => onMatch(item)}
        style={s.done}
      >
        {done(t.otherEditionChip)}
      </Pressable>
    );
  }
  // Null hides the button, so children never get the link to a shop, whatever links the book has.
  const buyUrl = isChild ? null : primaryBuyUrl(item.buy_links);
  // Used for the visible text and for the accessibility label, so both say when the link leads to
  // another edition.
  const buyLabel = buysOtherEdition(item.buy_links) ? t.buyLinkOther : t.buyLink;
  // The two buttons are independent: shelving needs the inventory permission and access that isn't
  // pending, buying needs a link. With neither, this view stays empty.
  return (
    <View style={s.offers}>
      {perms.inventory && !pending && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${t.addShelf} · ${item.title}`}
          hitSlop={4}
          onPress={() => onShelve(item)}
          style={[s.button, s.shelve]}
        >
          <IconPlus size={12} color={c.tintInk} strokeWidth={2.8} />
          <Text style={s.shelveLabel}>{t.addShelf}</Text>
        </Pressable>
      )}
      {buyUrl && (
        <Pressable
          accessibilityRole="link"
          accessibilityLabel={`${buyLabel} · ${item.title}`}
          hitSlop={4}
          onPress={() => void Linking.openURL(buyUrl).catch(() => undefined)}
          style={[s.button, s.buy]}
        >
          <View aria-hidden style={s.store}>
            <Text style={s.storeSign}>当</Text>
          </View>
          <Text style={s.buyLabel}>{buyLabel}</Text>
        </Pressable>
      )}
    </View>
  );
}

/**
 * The card has a transparent border from the start, so picking it only changes a colour and moves
 * nothing. `beside` sets where the offers wrap: with offers at their full 120, the row needs 170 +
 * 10 + 120 = 300. Padding and borders add 27, so a card narrower than 327 puts them below the
 * text.
 */
const useStyles = themedStyles((c, shadows) => ({
  card: {
    padding: 12,
    borderWidth: 1.5,
    borderColor: 'transparent',
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  settled: { opacity: 0.55 },
  waiting: { opacity: 0.4 },
  picked: { borderColor: c.accent },
  main: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 10 },
  book: { flexGrow: 1, flexDirection: 'row', alignItems: 'center', gap: 12 },
  /** On a narrow phone, the offers go below. */
  beside: { flexBasis: 170 },
  texts: { flex: 1, gap: 3 },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  struck: { textDecorationLine: 'line-through' },
  meta: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 17, color: c.ink3 },
  note: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 17, color: c.ink2 },
  review: { fontFamily: Font.medium, fontSize: 12.5, lineHeight: 17, color: c.accentText },
  match: {
    alignSelf: 'flex-start',
    marginTop: 10,
    paddingHorizontal: 11,
    paddingVertical: 5,
    borderRadius: Radius.pill,
    backgroundColor: c.tintSoft,
  },
  matchLabel: { fontFamily: Font.medium, fontSize: 12, lineHeight: 17, color: c.tintInk },
  done: { maxWidth: 104, marginLeft: 'auto', flexDirection: 'row', alignItems: 'center', gap: 4 },
  doneLabel: {
    flexShrink: 1,
    fontFamily: Font.medium,
    fontSize: 12,
    lineHeight: 16,
    color: c.success,
  },
  offers: { maxWidth: 120, marginLeft: 'auto', alignItems: 'stretch', gap: 8 },
  button: {
    minHeight: 32,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    paddingHorizontal: 10,
    borderRadius: Radius.pill,
  },
  shelve: { backgroundColor: c.tint },
  shelveLabel: { fontFamily: Font.semibold, fontSize: 12, lineHeight: 16, color: c.tintInk },
  buy: { borderWidth: 1, borderColor: c.hairline },
  buyLabel: { fontFamily: Font.medium, fontSize: 12, lineHeight: 16, color: c.ink2 },
  store: {
    width: 16,
    height: 16,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 8,
    backgroundColor: STORE_RED,
  },
  storeSign: { fontFamily: Font.semibold, fontSize: 9, lineHeight: 12, color: WHITE },
}));
