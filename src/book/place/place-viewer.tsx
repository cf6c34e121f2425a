/*
 * Shows the photo of a book's place with the name beneath it. PlaceViewer ties the fade layer to
 * the 'place' sheet, and Viewer takes the place from the book page. Going back and tapping the
 * content end in the same close.
 */
import { Pressable, useWindowDimensions } from 'react-native';

import { PlacePhoto } from '@/places/photo/place-photo';
import { FadeLayer } from '@/ui/fade-layer';
import { Text } from '@/ui/text';
import { Font, PHOTO_BG, themedStyles, WHITE } from '@/ui/theme';

import { useBookPage, useSheet } from '../page/book-page';
import { placeName } from './place-name';

/** The photo of where the book stands; a tap anywhere closes it. */
export function PlaceViewer() {
  // close can take a follow-up, so the handlers call it without arguments instead of passing a
  // press event on.
  const { visible, close } = useSheet('place');
  return (
    <FadeLayer visible={visible} onBack={() => close()} color={PHOTO_BG}>
      <Viewer onClose={() => close()} />
    </FadeLayer>
  );
}

function Viewer({ onClose }: { onClose: () => void }) {
  const { location, locationChain, t } = useBookPage();
  const s = useStyles();
  // The photo may fill 78% of the height, such as 624 of 800, which leaves room for the name.
  const { width, height } = useWindowDimensions();
  // Falls back to the location itself, which may have no picture, so the URLs are checked before
  // drawing.
  const photo = locationChain?.photo ?? location;
  const spot = locationChain?.spot;
  const name = placeName(locationChain, location?.name, t);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t.common.back}
      onPress={onClose}
      style={s.content}
    >
      {photo && (photo.photo_url || photo.local_photo) && (
        <PlacePhoto
          photo={photo}
          width={width}
          maxHeight={height * 0.78}
          radius={0}
          mode={spot ? 'mask' : 'view'}
          highlight={spot?.region}
        />
      )}
      <Text style={s.name}>{name}</Text>
    </Pressable>
  );
}

const useStyles = themedStyles(() => ({
  content: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 18 },
  name: {
    paddingHorizontal: 24,
    textAlign: 'center',
    fontFamily: Font.semibold,
    fontSize: 16,
    lineHeight: 23,
    color: WHITE,
  },
}));
