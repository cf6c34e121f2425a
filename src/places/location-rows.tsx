/*
 * Shows bookcases as a horizontal row of cards to choose from, with an optional first card for
 * photographing a new one. The last used bookcase is moved to the front, and the others keep the
 * order in which they came. Selection belongs to the parent: a press only reports the bookcase,
 * and the ring follows from the ids that are passed in. Each card combines the first photo, the
 * name and a line of facts, and reads them out as one label.
 */
import { Pressable, ScrollView, View } from 'react-native';

import { blackA } from '@/constants/palette';
import { asChosen } from '@/platform/as-chosen';
import { type Bookcase } from '@/store/locations';
import { type UiStrings } from '@/strings';
import { IconCamera } from '@/ui/icons';
import { KeepSwipe } from '@/ui/swipes';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors, WHITE } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { PlacePhoto } from './photo/place-photo';

/**
 * The size of the photo in a card. The card for a new bookcase, the ring and the crop of the photo
 * derive from it, so changing it here keeps them aligned.
 */
const CARD = { w: 106, h: 152 };

interface LocationRowsProps {
  items: Bookcase[];
  /** The bookcase that is marked with a ring. */
  selectedId?: string | null;
  /** This bookcase comes first, and has the ring when none is selected. */
  lastUsedId?: string | null;
  onPick: (bookcase: Bookcase) => void;
  /** Photographs a new bookcase. Undefined when the user may not add one. */
  onNew?: () => void;
}

/**
 * The spots of all photos, though the card shows only the first photo.
 */
const spotsOf = ({ photos }: Bookcase) => photos.flatMap(({ spots }) => spots);

/**
 * The text for "not boxed" needs both numbers to be 0. A bookcase with 12 books and no spots still
 * gets the usual line with its counts.
 */
function meta(bookcase: Bookcase, { shelfSpots }: UiStrings): string {
  const { photos, count } = bookcase;
  const spots = spotsOf(bookcase).length;
  return spots || count ? shelfSpots.rowMeta(photos.length, spots, count) : shelfSpots.notBoxed;
}

/** The family's bookcases side by side, to choose one. */
export function LocationRows({ items, selectedId, lastUsedId, onPick, onNew }: LocationRowsProps) {
  const s = useStyles();
  const c = useColors();
  const t = useStrings();
  // The text for an empty list appears only when nothing can be added either. With onNew, the card
  // for a new bookcase stands alone in the row.
  if (items.length === 0 && !onNew) return <Text style={s.empty}>{t.locationPickEmpty}</Text>;

  // Empty when no id is given or the bookcase no longer exists, and then the order is simply that
  // of the items.
  const lastUsed = items.filter(({ id }) => id === lastUsedId);
  // The exact opposite of the filter above, so no bookcase is lost or shown twice: a, b, c with b
  // last used becomes b, a, c.
  const others = items.filter(({ id }) => id !== lastUsedId);
  return (
    <KeepSwipe style={s.row}>
      <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={s.cards}>
        {onNew && (
          <Pressable accessibilityRole="button" onPress={onNew} style={s.fresh}>
            <IconCamera size={26} color={c.accentText} />
            <Text style={s.freshLabel}>{t.shelfSpots.newPlace}</Text>
          </Pressable>
        )}
        {[...lastUsed, ...others].map((bookcase) => (
          <BookcaseCard
            key={bookcase.id}
            bookcase={bookcase}
            ringed={bookcase.id === (selectedId || lastUsedId)}
            lastUsed={bookcase.id === lastUsedId}
            onPress={() => onPick(bookcase)}
          />
        ))}
      </ScrollView>
    </KeepSwipe>
  );
}

interface BookcaseCardProps {
  bookcase: Bookcase;
  /**
   * True for the selected bookcase. The last used one has the ring only while selectedId is null,
   * undefined or empty.
   */
  ringed: boolean;
  /**
   * Independent of the ring: once another bookcase is selected, this one keeps its tag and its
   * first place but not the ring.
   */
  lastUsed: boolean;
  onPress: () => void;
}

function BookcaseCard({ bookcase, ringed, lastUsed, onPress }: BookcaseCardProps) {
  const s = useStyles();
  const t = useStrings();
  // Undefined for a bookcase without photos. The frame keeps its size then and stays empty, so the
  // names in the row remain level.
  const photo = bookcase.photos[0];
  const name = bookcase.name || t.locationUnnamed;
  const facts = meta(bookcase, t);
  // False unless this is the last used bookcase. The accessibility label filters it out, so no
  // stray separator is read.
  const tag = lastUsed && t.shelfSpots.lastUsed;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={[name, facts, tag].filter(Boolean).join(t.common.listSep)}
      {...asChosen(ringed)}
      onPress={onPress}
      style={s.card}
    >
      <View style={s.photo}>
        {photo && (
          <PlacePhoto
            photo={photo}
            small
            cover={CARD}
            mode="thumb"
            spots={photo.spots.map(({ id, region }) => ({ id, region, label: '' }))}
          />
        )}
        {tag && <Text style={s.tag}>{tag}</Text>}
      </View>
      {ringed && <View style={s.ring} />}
      <Text numberOfLines={1} style={s.name}>
        {name}
      </Text>
      <Text numberOfLines={2} style={s.meta}>
        {facts}
      </Text>
    </Pressable>
  );
}

/**
 * The ring is 106 + 8 = 114 wide and 152 + 8 = 160 high and starts at -4, so it stands out by 4 on
 * each side. It lies beside the photo and not inside it, because the photo cuts off its overflow.
 * The vertical padding of 4 in the row leaves room for it, and the negative margin takes that
 * space back from the layout.
 */
const useStyles = themedStyles((c) => {
  const box = { width: CARD.w, height: CARD.h, borderRadius: Radius.inner } as const;
  return {
    empty: { fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink3 },
    // Up to the edges of the sheet, and with room for the ring.
    row: { marginHorizontal: -24, marginVertical: -4 },
    cards: { gap: 12, paddingHorizontal: 24, paddingVertical: 4 },
    fresh: {
      ...box,
      alignItems: 'center',
      justifyContent: 'center',
      gap: 10,
      paddingHorizontal: 8,
      borderWidth: 1.5,
      borderStyle: 'dashed',
      borderColor: c.chevron,
    },
    freshLabel: {
      fontFamily: Font.semibold,
      fontSize: 13,
      lineHeight: 18,
      color: c.accentText,
      textAlign: 'center',
    },
    card: { width: CARD.w },
    photo: { ...box, overflow: 'hidden' },
    ring: {
      ...box,
      position: 'absolute',
      left: -4,
      top: -4,
      width: CARD.w + 8,
      height: CARD.h + 8,
      borderRadius: Radius.inner + 4,
      borderWidth: 2,
      borderColor: c.accent,
    },
    tag: {
      position: 'absolute',
      left: 6,
      top: 6,
      paddingHorizontal: 7,
      paddingVertical: 2,
      borderRadius: 8,
      overflow: 'hidden',
      backgroundColor: blackA(0.6),
      fontFamily: Font.semibold,
      fontSize: 11,
      lineHeight: 15,
      color: WHITE,
    },
    name: { marginTop: 8, fontFamily: Font.semibold, fontSize: 14, lineHeight: 19, color: c.ink },
    meta: { marginTop: 1, fontFamily: Font.regular, fontSize: 12, lineHeight: 16, color: c.ink3 },
  };
});
