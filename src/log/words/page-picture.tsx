/*
 * Shows a photographed page as a thumbnail that a tap enlarges to the whole screen, and a
 * placeholder for when there is no photo. The photo is turned into an image source first, from the
 * phone's own file where there is one and otherwise from its path at the service. `PagePicture`
 * passes that same source on to `Zoom`, which is mounted only while the photo is enlarged.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

import { privatePhotoSource } from '@/api/images';
import { usePhoto } from '@/platform/photo-source';
import { Image } from '@/ui/image';
import { useOverlayLock } from '@/ui/overlay';
import { ON_DARK, PHOTO_BG, Radius, themedStyles } from '@/ui/theme';
import { WindowLayer } from '@/ui/window-layer';

export interface PagePhotoRef {
  /** Where the service keeps the photo. */
  path: string;
  /** The file, while it is on this phone. */
  uri: string | null;
}

/** The photo as a source for `Image`; null if it can't be loaded, for example while signed out. */
export const usePagePhoto = (photo: PagePhotoRef | null) =>
  usePhoto(photo && (photo.uri ? { uri: photo.uri } : privatePhotoSource(photo.path)));

interface PagePictureProps {
  photo: PagePhotoRef;
  label: string;
}

/** The photographed page, small; a tap fills the screen with it. */
export function PagePicture({ photo, label }: PagePictureProps) {
  const s = useStyles();
  const source = usePagePhoto(photo);
  const [zoomed, setZoomed] = useState(false);
  // This return has to stay below the hooks, so that they run in the same order with and without a
  // source.
  if (!source) return null;
  return (
    <>
      <Pressable
        accessibilityRole="imagebutton"
        accessibilityLabel={label}
        onPress={() => setZoomed(true)}
      >
        <Image source={source} contentFit="cover" style={s.thumb} />
      </Pressable>
      {zoomed && <Zoom source={source} label={label} onClose={() => setZoomed(false)} />}
    </>
  );
}

interface ZoomProps {
  source: { uri: string };
  label: string;
  onClose: () => void;
}

function Zoom({ source, label, onClose }: ZoomProps) {
  const s = useStyles();
  // Always `true`, because this component exists only while the photo fills the screen.
  useOverlayLock(true);
  const shown = useSharedValue(0);
  // The opacity goes from 0 to 1 in 120 ms after mounting. Closing has no fade, since the parent
  // unmounts the component at once.
  useEffect(() => shown.set(withTiming(1, { duration: 120 })), [shown]);
  const style = useAnimatedStyle(() => ({ opacity: shown.get() }));
  return (
    <WindowLayer open onBack={onClose}>
      <Animated.View style={[s.zoom, style]}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={label}
          onPress={onClose}
          style={s.fill}
        >
          <Image source={source} contentFit="contain" style={s.fill} />
        </Pressable>
      </Animated.View>
    </WindowLayer>
  );
}

/** The empty place for a photo. */
export const NoPicture = ({ children }: { children: ReactNode }) => (
  <View style={useStyles().none}>{children}</View>
);

/**
 * `thumb` and `none` are both 72 by 96, so the layout stays put when a photo is added or removed.
 */
const useStyles = themedStyles(() => ({
  thumb: { width: 72, height: 96, borderRadius: Radius.chip },
  none: {
    width: 72,
    height: 96,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: Radius.chip,
    backgroundColor: ON_DARK.fill,
  },
  zoom: { ...StyleSheet.absoluteFill, backgroundColor: PHOTO_BG },
  fill: { flex: 1 },
}));
