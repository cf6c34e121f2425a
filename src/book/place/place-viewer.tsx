import { Pressable, StyleSheet, useWindowDimensions } from 'react-native';
import Animated, { css } from 'react-native-reanimated';

import { WindowLayer } from '@/platform/window-layer';
import { PlacePhoto } from '@/places/photo/place-photo';
import { useOverlayLock } from '@/ui/overlay';
import { Text } from '@/ui/text';
import { Font, PHOTO_BG, themedStyles, WHITE } from '@/ui/theme';

import { useBookPage, useSheet } from '../page/book-page';
import { placeName } from './place-name';

/** The photo of where the book stands; a tap anywhere closes it. */
export function PlaceViewer() {
  const { visible, close } = useSheet('place');
  useOverlayLock(visible);
  if (!visible) return null;
  return (
    <WindowLayer open onBack={() => close()}>
      <Viewer onClose={() => close()} />
    </WindowLayer>
  );
}

function Viewer({ onClose }: { onClose: () => void }) {
  const { location, locationChain, t } = useBookPage();
  const s = useStyles();
  const { width, height } = useWindowDimensions();
  const photo = locationChain?.photo ?? location;
  const spot = locationChain?.spot;
  const name = placeName(locationChain, location?.name, t);
  return (
    <Animated.View style={[s.layer, FADE_IN]}>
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
    </Animated.View>
  );
}

const FADE_IN = {
  animationName: css.keyframes({ from: { opacity: 0 }, to: { opacity: 1 } }),
  animationDuration: 180,
};

const useStyles = themedStyles(() => ({
  layer: { ...StyleSheet.absoluteFill, backgroundColor: PHOTO_BG },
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
