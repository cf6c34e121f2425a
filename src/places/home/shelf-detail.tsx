/*
 * Shows one bookcase with its name, its row of photos and a list of the spots in those photos.
 * After a drop it rearranges the photos locally at once and passes the ids to the parent for
 * saving. This local order is tied to the bookcase object it was made for, so it lapses by itself
 * when the parent passes another one. Photos, spots and counts are all derived from the same
 * rearranged bookcase and can't disagree with each other.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { hexA, spotColor } from '@/constants/palette';
import { type Bookcase } from '@/store/locations';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { spotLabel } from '../place-path';
import { type ShelfSpot, withPhotos } from '../spots/spot-board';
import { PhotoRow } from './photo-row';

interface ShelfDetailProps {
  shelf: Bookcase;
  canEdit: boolean;
  /**
   * The width of the whole column; 48 is taken off before it reaches the photo row.
   */
  width: number;
  /** True in a low window, where the photos are smaller. */
  short: boolean;
  onMenu: () => void;
  onPhoto: (photoId: string) => void;
  onAddPhoto: () => void;
  onOpenSpot: (spotId: string) => void;
  /**
   * Gets the whole spot, while onOpenSpot needs just its id.
   */
  onSpotMenu: (spot: ShelfSpot) => void;
  onReorder: (ids: string[]) => void;
}

/**
 * Rebuilds the bookcase with its photos in the given order: with photos a, b, c and the order c,
 * a, b it holds c, a, b. An id without a photo adds nothing, because flatMap flattens the empty
 * array away. A photo missing from the order would be left out, so the order must name all of
 * them.
 */
const inOrder = (shelf: Bookcase, order: string[]): Bookcase =>
  withPhotos(
    shelf,
    order.flatMap((id) => shelf.photos.find((photo) => photo.id === id) ?? []),
  );

/** One bookcase: its photos, and what its spots are called. */
export function ShelfDetail({ shelf: stored, canEdit, width, short, ...props }: ShelfDetailProps) {
  const s = useStyles();
  const t = useStrings();
  // The object serves as the key for the order, and it is compared by identity and not by id. A
  // reloaded bookcase with the same id is a different object, so the dropped order no longer
  // applies and needs no resetting. The parent also keys this component by bookcase id, so the
  // state doesn't carry over to another bookcase.
  const [dropped, setDropped] = useState<{ in: Bookcase; order: string[] } | null>(null);
  // Until the stored order is loaded, the photos stay in the order in which the user dropped them.
  const shelf = dropped?.in === stored ? inOrder(stored, dropped.order) : stored;
  const { photos } = shelf;
  // Follows the order of the photos, so the list below rearranges together with the row after a
  // drop.
  const spots = photos.flatMap((photo) => photo.spots);
  return (
    <>
      <View style={s.head}>
        <View style={s.texts}>
          <Text accessibilityRole="header" numberOfLines={2} style={s.name}>
            {shelf.name || t.locationUnnamed}
          </Text>
          <Text style={s.meta}>
            {t.shelfSpots.rowMeta(photos.length, spots.length, shelf.count)}
          </Text>
        </View>
        {canEdit && <DotsButton of={shelf.name || t.locationUnnamed} onPress={props.onMenu} />}
      </View>
      <PhotoRow
        photos={photos}
        width={width - 48}
        short={short}
        canEdit={canEdit}
        onPhoto={props.onPhoto}
        onAddPhoto={props.onAddPhoto}
        onReorder={(ids) => {
          // Set together with the call to the parent, so the photo doesn't jump back to its old
          // place while the new order is being saved.
          setDropped({ in: stored, order: ids });
          props.onReorder(ids);
        }}
      />
      {spots.length > 0 && (
        <View style={s.card}>
          {spots.map((spot, at) => {
            // The photo row derives its colors from the same ordinal, so a swatch matches the
            // outlined region in the photo.
            const color = spotColor(spot.ordinal);
            return (
              <View key={spot.id} style={[s.row, at > 0 && s.line]}>
                <Pressable
                  accessibilityRole="button"
                  onPress={() => props.onOpenSpot(spot.id)}
                  style={s.spot}
                >
                  <View
                    style={[s.swatch, { borderColor: color, backgroundColor: hexA(color, 0.25) }]}
                  />
                  <Text numberOfLines={1} style={s.label}>
                    {spotLabel(spot, t)}
                  </Text>
                  <Text style={s.count}>{t.locationPickCount(spot.count)}</Text>
                </Pressable>
                {canEdit && (
                  <DotsButton of={spotLabel(spot, t)} onPress={() => props.onSpotMenu(spot)} />
                )}
              </View>
            );
          })}
        </View>
      )}
    </>
  );
}

/**
 * The menu button for the bookcase and for each spot. Its label joins the action with the name, as
 * several of these buttons can be on the screen and would sound alike to a screen reader. In a
 * spot's row it sits beside the pressable area and not inside it, so a tap on it doesn't open the
 * spot.
 */
function DotsButton({ of, onPress }: { of: string; onPress: () => void }) {
  const s = useStyles();
  const c = useColors();
  const { rename } = useStrings().locationsPage;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${rename} · ${of}`}
      hitSlop={6}
      onPress={onPress}
      style={s.dots}
    >
      <MIcon name="moreHoriz" size={20} color={c.ink3} />
    </Pressable>
  );
}

/**
 * The spot's area stretches over the height of its row and takes the free width, so the whole row
 * up to the dots can be tapped.
 */
const useStyles = themedStyles((c) => ({
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: 12 },
  texts: { flex: 1, gap: 3 },
  name: { fontFamily: Font.bold, fontSize: 22, lineHeight: 30, color: c.ink },
  meta: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink3 },
  dots: { width: 36, height: 36, alignItems: 'center', justifyContent: 'center' },
  card: { marginTop: 16, borderRadius: Radius.card, backgroundColor: c.surface },
  row: { minHeight: 52, flexDirection: 'row', alignItems: 'center', paddingRight: 8 },
  line: { borderTopWidth: 1, borderTopColor: c.line },
  spot: {
    flex: 1,
    alignSelf: 'stretch',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingLeft: 16,
    paddingRight: 8,
  },
  swatch: { width: 14, height: 14, borderRadius: 4, borderWidth: 2 },
  label: { flex: 1, fontFamily: Font.medium, fontSize: 15, lineHeight: 20, color: c.ink },
  count: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink3 },
}));
