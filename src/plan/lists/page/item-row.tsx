/*
 * Draws one book of a list as a row, in one form for grown-ups and one for a child. The functions
 * of `item-badges` decide which texts, badges and offers suit the state of the item, and the rows
 * lay out the result. A tap on the book opens its page directly, while wishing, reading and
 * removing go back to the parent through callbacks that receive the item. Both rows are memoised,
 * which helps only as long as the parent passes props of stable identity.
 */
import { memo, type ReactNode } from 'react';
import { Pressable, View } from 'react-native';

import { useMyAccess } from '@/api/access';
import { unbroken } from '@/lib/unbroken';
import { type Child } from '@/store/children';
import { canAddWish, type ListItem } from '@/store/list-items';
import { CoverThumb } from '@/ui/cover-thumb';
import { openRoute } from '@/ui/open-route';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type Badge, childBadge, childOffer, itemBadges, itemMeta } from './item-badges';

interface RowProps {
  item: ListItem;
  /**
   * Without it, `ItemRow` leaves out its wish button.
   */
  onWish?: (item: ListItem) => void;
}

interface ItemRowProps extends RowProps {
  /**
   * The number shown before the cover, counted from 1: the parent passes its index plus one.
   */
  no: number;
  kids: readonly Child[];
  /**
   * Set on the one row that is the child's next book, null on the others.
   */
  nextOf: string | null;
  /** True for a list of the service. Its books show their summary when they have no note. */
  official: boolean;
  /**
   * Left undefined where the book may not be taken off the list; the row then has no long press at
   * all.
   */
  onLongPress?: (item: ListItem) => void;
}

/** A book of a list, as grown-ups see it. */
export const ItemRow = memo(function ItemRow(props: ItemRowProps) {
  const { item, no, kids, nextOf, official, onWish, onLongPress } = props;
  const s = useStyles();
  const t = useStrings();
  const { isManager } = useMyAccess();
  const meta = itemMeta(item, t);
  // The note comes first, and the summary stands in for it only on an official list. On a family's
  // own list, a book without a note shows no text here even if it has a summary.
  const about = item.note ?? (official ? item.summary : null);
  // `isManager` affects nothing but the wording of the badge for a pending wish.
  const badges = itemBadges(item, kids, nextOf, isManager, t);
  // The wish button stands beside the inner `Pressable` and not within it, so that pressing it
  // doesn't count as a tap on the book. It needs both a callback from the parent and the consent
  // of `canAddWish`.
  return (
    <View style={s.row}>
      <Pressable
        accessibilityRole="button"
        onPress={() => openRoute(`/book/${item.book_id}`)}
        onLongPress={onLongPress && (() => onLongPress(item))}
        style={s.book}
      >
        <Text style={s.no}>{no}</Text>
        <CoverThumb uri={item.cover_url} title={item.title} width={48} radius={6} />
        <View style={s.texts}>
          <Text numberOfLines={5} style={s.title}>
            {item.title}
          </Text>
          {meta !== '' && (
            <Text numberOfLines={3} style={s.meta}>
              {unbroken(meta)}
            </Text>
          )}
          {!!about && (
            <Text numberOfLines={2} style={s.about}>
              {about}
            </Text>
          )}
          {badges.length > 0 && (
            <View style={s.badges}>
              {badges.map((badge) => (
                <BadgeText key={badge.label} {...badge} />
              ))}
            </View>
          )}
        </View>
      </Pressable>
      {onWish && canAddWish(item) && (
        <SmallButton label={t.bookLists.addWish} of={item} withPlus onPress={() => onWish(item)} />
      )}
    </View>
  );
});

interface ChildRowProps extends RowProps {
  onRead: (item: ListItem) => void;
}

/** A book of a list, as a child sees it on its own device. */
export const ChildItemRow = memo(function ChildItemRow({ item, onWish, onRead }: ChildRowProps) {
  const s = useStyles();
  const t = useStrings();
  // Null means that the book is missing and no wish for it is pending, granted or declined. The
  // row then shows a plain text where the badge would be.
  const badge = childBadge(item, t);
  const offer = childOffer(item);
  // Has a text for each answer of `childOffer` except null, for which no button is drawn. A new
  // answer needs its text here too.
  const labels = {
    continue: t.bookLists.childContinue,
    start: t.bookLists.childStart,
    want: t.bookLists.childWant,
    askAgain: t.wishReview.askAgain,
  };
  // Splits the four offers between two callbacks: `continue` and `start` go to `onRead`, `want`
  // and `askAgain` to `onWish`. A missing book whose wish was declined gives `askAgain`, so
  // `reads` is false and the tap sends the wish again.
  const reads = offer === 'continue' || offer === 'start';
  return (
    <View style={[s.row, item.state === 'done' && s.done]}>
      <Pressable
        accessibilityRole="button"
        onPress={() => openRoute(`/book/${item.book_id}`)}
        style={s.book}
      >
        <CoverThumb uri={item.cover_url} title={item.title} width={48} radius={6} />
        <View style={s.texts}>
          <Text numberOfLines={2} style={s.title}>
            {item.title}
          </Text>
          {badge ? (
            <View style={s.badges}>
              <BadgeText {...badge} />
            </View>
          ) : (
            <Text style={s.meta}>{t.bookLists.childNotHome}</Text>
          )}
        </View>
      </Pressable>
      {offer && (
        <SmallButton
          label={labels[offer]}
          of={item}
          accent={offer === 'continue'}
          onPress={() => (reads ? onRead(item) : onWish?.(item))}
        />
      )}
    </View>
  );
});

/**
 * Keeps to one line, and the style limits it to the width of its row, so a long name in a badge is
 * cut off and doesn't run out of the row.
 */
function BadgeText({ label, accent = false }: Badge) {
  const s = useStyles();
  return (
    <Text numberOfLines={1} style={[s.badge, accent && s.accentBadge]}>
      {label}
    </Text>
  );
}

interface SmallButtonProps {
  label: string;
  /**
   * Needed only for the spoken label; the press itself is bound to the item by the caller.
   */
  of: ListItem;
  withPlus?: boolean;
  accent?: boolean;
  onPress: () => void;
}

function SmallButton({ label, of, withPlus = false, accent = false, onPress }: SmallButtonProps) {
  const s = useStyles();
  const { tintInk } = useColors();
  const content: ReactNode = (
    <>
      {withPlus && <MIcon name="add" size={14} color={tintInk} />}
      <Text numberOfLines={1} style={[s.buttonLabel, accent && s.accentLabel]}>
        {label}
      </Text>
    </>
  );
  // Many rows carry the same button text, so the spoken label adds the title, as in "label ·
  // title", to tell them apart. The button is at least 32 high, and `hitSlop` adds 8 on each side,
  // which makes at least 48 to hit.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${label} · ${of.title}`}
      hitSlop={8}
      onPress={onPress}
      style={[s.button, accent && s.accentButton]}
    >
      {content}
    </Pressable>
  );
}

/**
 * The accent styles come second in their style arrays, so their colours win over the plain ones.
 * `button` takes at most 40% of the row and its label may shrink, which leaves the title room
 * beside a long label.
 */
const useStyles = themedStyles((c) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingVertical: 11 },
  done: { opacity: 0.55 },
  book: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12 },
  no: {
    minWidth: 18,
    fontFamily: Font.semibold,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink3,
    textAlign: 'center',
  },
  texts: { flex: 1, gap: 3 },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  meta: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 17, color: c.ink3 },
  about: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink2 },
  badges: { flexDirection: 'row', flexWrap: 'wrap', gap: 5, marginTop: 2 },
  badge: {
    maxWidth: '100%',
    paddingHorizontal: 7,
    paddingVertical: 2,
    borderRadius: Radius.pill,
    overflow: 'hidden',
    backgroundColor: c.chipSoft,
    fontFamily: Font.medium,
    fontSize: 11,
    lineHeight: 15,
    color: c.ink2,
  },
  accentBadge: { backgroundColor: c.tint, color: c.tintInk },
  button: {
    maxWidth: '40%',
    minHeight: 32,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 3,
    paddingHorizontal: 11,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  buttonLabel: {
    flexShrink: 1,
    fontFamily: Font.semibold,
    fontSize: 12,
    lineHeight: 16,
    color: c.tintInk,
  },
  accentButton: { backgroundColor: c.accent },
  accentLabel: { color: c.onAccent },
}));
