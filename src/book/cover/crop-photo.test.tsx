/*
 * Draws a photo through the free cropper, its loupe and the framed cropper, and checks that each
 * image they render bypasses the cache.
 */
import { render, screen } from '@testing-library/react-native';
import { Image } from 'expo-image';

import { FRAME_START } from './crop-frame';
import { defaultQuad } from './crop-quad';
import { FreeCrop, Loupe } from './free-crop';
import { ShelfCrop } from './shelf-crop';

test('the cropper shows a book’s photo as it is now, not the former one at the same address', () => {
  const size = { width: 300, height: 400 };
  const of = { uri: 'file:///cover_edits/moon.jpg', shown: size };
  render(
    <>
      <FreeCrop {...of} quad={defaultQuad()} active={0} />
      <Loupe {...of} corner={defaultQuad()[0]} />
      <ShelfCrop {...of} photo={size} frame={size} view={{ get: () => FRAME_START } as never} />
    </>,
  );
  const shown = screen.UNSAFE_getAllByType(Image).map(({ props }) => props.cachePolicy);
  // Four images from three components, because ShelfCrop draws its picture twice: dimmed around
  // the frame and clear inside it.
  expect(shown).toEqual(Array(4).fill('none'));
});
