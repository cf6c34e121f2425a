/*
 * Renders `CoverThumb` under a share context and reads from the serialized tree which image folder
 * its address names. Both the gate and the width decide: on a card, 150 is above the limit of 80
 * and takes `covers`, while 80 itself is not above it and stays with `thumbs`.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';

import { getServerUrl, setServerUrl } from '@/api/server';

import { CoverThumb } from './cover-thumb';
import { Image } from './image';
import { ShareReadyContext } from './share-ready';

const card = { add: () => () => {} };

test.each([
  ['on the screen', null, 150, 'thumbs'],
  ['on a card for sharing', card, 150, 'covers'],
  ['where it is small on such a card', card, 80, 'thumbs'],
])('%s, a cover takes the image that is sharp there', async (_, gate, width, image) => {
  await setServerUrl('https://books.example');
  await getServerUrl();
  render(
    <ShareReadyContext value={gate}>
      <CoverThumb uri="/covers/moon.webp" width={width} />
    </ShareReadyContext>,
  );
  expect(JSON.stringify(screen.toJSON())).toContain(`/${image}/moon.webp`);
});

test('without a connection, a card for sharing has the cover that the screen has shown', () => {
  render(
    <ShareReadyContext value={card}>
      <CoverThumb uri="/covers/moon.webp" width={150} />
    </ShareReadyContext>,
  );
  // The failed load makes the component give up the large image and render again with the small
  // one.
  fireEvent(screen.UNSAFE_getByType(Image), 'error');
  expect(JSON.stringify(screen.toJSON())).toContain('/thumbs/moon.webp');
});
