/*
 * Draws the row over the top of the photo: a back button, the title and a strip of small pictures
 * that ends in an optional button for adding one. It keeps no state; the caller says which photo
 * is current and changes it through `onPhoto`. A small picture answers to a tap or a hold
 * depending on whether it is the current one. The row lies over a dark gradient, so white text
 * stays readable on bright photos.
 */
import { Pressable, ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { blackA, whiteA } from '@/constants/palette';
import { asChosen } from '@/platform/as-chosen';
import { heldTouch } from '@/platform/browser-styles';
import { Gradient } from '@/ui/gradient';
import { IconChevronLeft, IconPlus } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, themedStyles, WHITE } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { PlacePhoto } from '../photo/place-photo';
import { type ShelfPicture } from './spot-board';

/**
 * Shared by the small pictures and the add button, so that they line up in the strip.
 */
const THUMB = { w: 28, h: 40 };

interface SpotsHeaderProps {
  title: string;
  onBack: () => void;
  /** Empty when there is only one photo, or while a spot is being named. */
  photos: ShelfPicture[];
  /**
   * Compared by identity, so it has to be the very object from `photos`. With a copy, no picture
   * would be marked, and a hold would do nothing.
   */
  current: ShelfPicture | undefined;
  /**
   * Gets the index in `photos`, counted from 0, while the spoken label counts from 1: the second
   * of three passes 1 and is read as 2 of 3.
   */
  onPhoto: (page: number) => void;
  /** Called when the user holds the small picture of the photo that is shown. */
  onHold?: () => void;
  /**
   * Without it the add button is left out. With it the strip appears even when `photos` is empty.
   */
  onAdd?: () => void;
}

/** The way back, the bookcase's name, and its photos side by side. */
export function SpotsHeader({ title, onBack, photos, current, ...props }: SpotsHeaderProps) {
  const s = useStyles();
  const t = useStrings();
  // The row is pushed down by the inset plus 8, while the gradient starts at the very top and so
  // also darkens the area behind the status bar.
  const { top } = useSafeAreaInsets();
  // Tap and hold exclude each other: a tap acts only on a picture that isn't shown, a hold only on
  // the one that is. Holding another picture therefore can't remove it by mistake, and a tap on
  // the current one doesn't load it again.
  return (
    <View style={s.header}>
      <View style={s.shade}>
        <Gradient color="#000000" stops={[0.62, 0.36, 0]} />
      </View>
      <View style={[s.row, { marginTop: top + 8 }]}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t.common.back}
          hitSlop={8}
          onPress={onBack}
          style={s.back}
        >
          <IconChevronLeft size={20} color={WHITE} />
        </Pressable>
        <Text accessibilityRole="header" numberOfLines={1} style={s.title}>
          {title}
        </Text>
        {(photos.length > 0 || props.onAdd) && (
          <ScrollView
            horizontal
            showsHorizontalScrollIndicator={false}
            style={s.strip}
            contentContainerStyle={s.photos}
          >
            {photos.map((photo, page) => (
              <Pressable
                key={photo.id}
                accessibilityRole="button"
                accessibilityLabel={t.shelfSpots.photoOf(page + 1, photos.length)}
                {...asChosen(photo === current)}
                hitSlop={{ top: 8, bottom: 8 }}
                onPress={() => photo !== current && props.onPhoto(page)}
                onLongPress={() => photo === current && props.onHold?.()}
                style={[s.thumb, heldTouch, photo === current ? s.current : s.other]}
              >
                <PlacePhoto photo={photo} small cover={THUMB} mode="thumb" />
              </Pressable>
            ))}
            {props.onAdd && (
              <Pressable
                accessibilityRole="button"
                accessibilityLabel={t.shelfSpots.addPhoto}
                hitSlop={{ top: 8, bottom: 8, right: 8 }}
                onPress={props.onAdd}
                style={[s.thumb, s.add]}
              >
                <IconPlus size={14} strokeWidth={2.2} color={WHITE} />
              </Pressable>
            )}
          </ScrollView>
        )}
      </View>
    </View>
  );
}

/**
 * `header` and `row` pass on touches that miss their buttons, so the photo can be used between
 * them. `shade` reaches 24 below the header, which lets the gradient fade out under the row. The
 * strip takes just the width it needs, up to 52%, and scrolls beyond that: five pictures need 5 *
 * 28 + 4 * 6 = 164. `current` draws its outline 2 inwards, within the picture's own bounds, so
 * that the ring isn't cut off at the strip's edge.
 */
const useStyles = themedStyles(() => ({
  header: { position: 'absolute', top: 0, left: 0, right: 0, pointerEvents: 'box-none' },
  shade: { position: 'absolute', top: 0, left: 0, right: 0, bottom: -24, pointerEvents: 'none' },
  row: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    pointerEvents: 'box-none',
  },
  back: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: blackA(0.45),
  },
  title: { flex: 1, fontFamily: Font.bold, fontSize: 17, lineHeight: 24, color: WHITE },
  strip: { flexGrow: 0, maxWidth: '52%' },
  photos: { gap: 6, alignItems: 'center' },
  thumb: { borderRadius: 6, overflow: 'hidden' },
  current: { outlineWidth: 2, outlineStyle: 'solid', outlineColor: WHITE, outlineOffset: -2 },
  other: { opacity: 0.6 },
  add: {
    width: THUMB.w,
    height: THUMB.h,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: whiteA(0.7),
    backgroundColor: blackA(0.35),
  },
}));
