/*
 * Draws the row of evidence photos and the buttons that add to it. Nothing here stores photos or
 * opens a camera: the tiles show the strings they are given and report a removal by index, and the
 * buttons pass on the press. Both buttons take the same props and share one style sheet with the
 * tiles.
 */
import { type ReactNode } from 'react';
import { Pressable, View } from 'react-native';

import { type PhotoOrigin } from '@/platform/picker';
import { IconCamera, IconClose, IconPhoto } from '@/ui/icons';
import { Image } from '@/ui/image';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors, WHITE } from '@/ui/theme';

/**
 * One size for the photos and the add button, so that they line up in the wrapping row.
 */
const TILE = 72;

interface PhotoTilesProps {
  /**
   * Bare base64 without a data prefix, which the tile puts in front itself.
   */
  photos: string[];
  removeLabel: string;
  /**
   * Gets the index in photos as drawn. After a removal the later photos move down by one, so an
   * index mustn't be kept.
   */
  onRemove: (at: number) => void;
  /**
   * Drawn after the last photo in the same wrapping row, which is the place for an add button.
   */
  children?: ReactNode;
}

/** The photos that were taken, each with a way to drop it. */
export function PhotoTiles({ photos, removeLabel, onRemove, children }: PhotoTilesProps) {
  const s = useStyles();
  return (
    <View style={s.tiles}>
      {photos.map((photo, at) => (
        <View key={at} style={s.tile}>
          <Image
            source={{ uri: `data:image/jpeg;base64,${photo}` }}
            contentFit="cover"
            style={s.photo}
          />
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={removeLabel}
            hitSlop={8}
            onPress={() => onRemove(at)}
            style={s.remove}
          >
            <IconClose size={12} strokeWidth={2.4} color={WHITE} />
          </Pressable>
        </View>
      ))}
      {children}
    </View>
  );
}

interface PhotoButtonProps {
  /**
   * Decides only the icon here. Opening the camera or the library is up to onPress.
   */
  from: PhotoOrigin;
  label: string;
  onPress: () => void;
  disabled?: boolean;
}

/** The small button that stands among the photos. */
export function PhotoTileButton({ from, label, onPress }: PhotoButtonProps) {
  const s = useStyles();
  const c = useColors();
  const Icon = from === 'camera' ? IconCamera : IconPhoto;
  return (
    <Pressable accessibilityRole="button" onPress={onPress} style={[s.tile, s.addTile]}>
      <Icon size={18} color={c.accentText} />
      <Text style={s.addText}>{label}</Text>
    </Pressable>
  );
}

export function PhotoButton({ from, label, onPress, disabled = false }: PhotoButtonProps) {
  const s = useStyles();
  const c = useColors();
  const Icon = from === 'camera' ? IconCamera : IconPhoto;
  return (
    <Pressable
      accessibilityRole="button"
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [s.button, (disabled || pressed) && s.faint]}
    >
      <Icon size={18} color={c.accentText} />
      <Text numberOfLines={2} style={s.label}>
        {label}
      </Text>
    </Pressable>
  );
}

/**
 * The remove button hangs 6 over the corner of its tile. With a gap of 10, that leaves 4 before
 * the next tile, so a larger overhang needs a larger gap.
 */
const useStyles = themedStyles((c) => ({
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  tile: { width: TILE, height: TILE },
  photo: { width: TILE, height: TILE, borderRadius: 12 },
  remove: {
    position: 'absolute',
    top: -6,
    right: -6,
    width: 22,
    height: 22,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 11,
    backgroundColor: 'rgba(36,27,14,0.78)',
  },
  addTile: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    borderRadius: 12,
    backgroundColor: c.surface,
  },
  addText: { fontFamily: Font.medium, fontSize: 11, lineHeight: 15, color: c.ink2 },
  button: {
    flexGrow: 1,
    minWidth: 130,
    minHeight: 50,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    paddingVertical: 8,
    paddingHorizontal: 12,
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
  },
  faint: { opacity: 0.5 },
  label: { flexShrink: 1, fontFamily: Font.semibold, fontSize: 13.5, lineHeight: 19, color: c.ink },
}));
