/*
 * Draws a circle that holds a photo, an icon or the first letter of the name. What `usePhoto`
 * returns decides between the image and the plain view; selection puts a ring around the first and
 * recolours the second.
 */
import { type ReactElement } from 'react';
import { View } from 'react-native';

import { avatarSource } from '@/api/images';
import { usePhoto } from '@/platform/photo-source';

import { Image } from './image';
import { Text } from './text';
import { Font, themedStyles } from './theme';

interface AvatarProps {
  name: string;
  size?: number;
  selected?: boolean;
  /** In place of a photo or an initial. */
  icon?: ReactElement | null;
  photo?: string | null;
}

/** A person's photo or initial in a circle. Screen readers skip it: the name stands beside it. */
export function Avatar({ name, size = 24, selected = false, icon, photo }: AvatarProps) {
  const s = useStyles();
  // The hook must run on every render, so an icon passes null to it instead of skipping the call.
  // Only a null source leads to the plain view below; undefined still takes the image branch.
  const source = usePhoto(icon ? null : avatarSource(photo));
  const circle = { width: size, height: size, borderRadius: size / 2 };
  if (source !== null) {
    return (
      <Image
        aria-hidden
        source={source}
        recyclingKey={source?.uri}
        contentFit="cover"
        cachePolicy="memory-disk"
        style={[s.photo, circle, selected && s.ring]}
      />
    );
  }
  // Spreading the name splits it by code point, so a leading emoji isn't cut in half, and an empty
  // name gives '?'. At the default size of 24 the font size is 10.56.
  return (
    <View aria-hidden style={[s.initial, circle, selected && s.selected]}>
      {icon ?? (
        <Text style={[s.letter, { fontSize: size * 0.44 }, selected && s.selectedLetter]}>
          {([...name][0] ?? '?').toUpperCase()}
        </Text>
      )}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  photo: { backgroundColor: c.chip },
  ring: { borderWidth: 2, borderColor: c.accent },
  initial: { alignItems: 'center', justifyContent: 'center', backgroundColor: c.chip },
  selected: { backgroundColor: c.accent },
  letter: { fontFamily: Font.semibold, color: c.ink3 },
  selectedLetter: { color: c.onAccent },
}));
