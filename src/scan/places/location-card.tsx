/*
 * Draws a pressable card for the place where the current batch goes, or an invitation to choose
 * one while there is none. It keeps no state: place, count and tap handler come in as props, and
 * the texts are derived from them at each render. `Thumb` decides by its own rule between photo
 * and icon, so a place with a name may still show no photo.
 */
import { Pressable, View } from 'react-native';

import { ShelfPhoto } from '@/places/photo/shelf-photo';
import { IconMapPin, IconShelf } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors, WHITE, whiteA } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type BatchPlace } from './batch-place';

/**
 * Used twice, as the box that `ShelfPhoto` covers and as the frame that clips it, so both change
 * together.
 */
const PHOTO = { w: 42, h: 58 };

interface LocationCardProps {
  place: BatchPlace | null;
  scanned: number;
  onPress: () => void;
}

/** Where the scanned books go; a tap changes it. */
export function LocationCard({ place, scanned, onPress }: LocationCardProps) {
  const t = useStrings();
  const s = useStyles();
  const { shelfSpots: words, scan } = t;
  // A home place without a `shelfId` gets the same words as a lender, since there is no bookcase
  // in which to change the spot. Home with `shelfId` 'b1' gives `changeSpot`; home without it
  // gives `changeLoc`.
  const button = !place
    ? words.notePlace
    : place.kind === 'home' && place.shelfId
      ? words.changeSpot
      : scan.changeLoc;
  return (
    <Pressable accessibilityRole="button" onPress={onPress} style={s.card}>
      <Thumb place={place} />
      <View style={s.texts}>
        {place ? (
          <>
            <Text style={s.label}>{place.kind === 'lender' ? words.batchFrom : words.batchTo}</Text>
            <Text numberOfLines={1} style={s.name}>
              {place.name || scan.locUnnamed}
            </Text>
            <Text style={s.label}>{words.scannedN(scanned)}</Text>
          </>
        ) : (
          <Text style={s.name}>{words.noPlace}</Text>
        )}
      </View>
      <Text style={s.button}>{button}</Text>
    </Pressable>
  );
}

function Thumb({ place }: { place: BatchPlace | null }) {
  const c = useColors();
  const s = useStyles();
  // Both are needed, since the photo is drawn from its source and its key. With a region the photo
  // is shown in mask mode with that spot highlighted, and without one as a plain thumb.
  if (place?.thumb && place.photoKey) {
    return (
      <View style={s.photo}>
        <ShelfPhoto
          photoKey={place.photoKey}
          source={place.thumb}
          cover={PHOTO}
          mode={place.region ? 'mask' : 'thumb'}
          highlight={place.region}
        />
      </View>
    );
  }
  // A lender gets the shelf icon too; the pin stands only for no place at all.
  const Icon = place ? IconShelf : IconMapPin;
  return (
    <View style={s.icon}>
      <Icon size={22} color={c.scanLine} />
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 8,
    paddingRight: 12,
    borderRadius: 16,
    backgroundColor: whiteA(0.09),
  },
  photo: { width: PHOTO.w, height: PHOTO.h, borderRadius: 9, overflow: 'hidden' },
  icon: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1, gap: 1 },
  label: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: whiteA(0.7) },
  name: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: WHITE },
  button: {
    paddingHorizontal: 12,
    paddingVertical: 7,
    borderRadius: Radius.pill,
    overflow: 'hidden',
    fontFamily: Font.semibold,
    fontSize: 13,
    lineHeight: 18,
    color: c.scanLine,
    backgroundColor: 'rgba(245,166,35,0.16)',
  },
}));
