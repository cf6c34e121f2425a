/*
 * Tests the photo layer through what the user sees, with the picker, the picture editor and the
 * cover cutting replaced by mocks. The first test unmounts and reopens the layer to act out an app
 * that ended; the others hold the cutting back to look at the cropper in between.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { View } from 'react-native';

import { pickPhotos } from '@/platform/picker';
import { strings } from '@/strings';

import { OnPhone } from '../../../tests/support/on-phone';
import { applyCropToCover, prepareRawShot } from './cover-shot';
import { PageShotsLayer } from './page-shots-layer';
import { type CroppedCoverShot, type ShotsVariant } from './shots';

const { pageEvidence: t, coverCrop, common } = strings('zh');

jest.mock('@/platform/picker');
jest.mock('@/platform/picture', () => ({ editPicture: async () => ({ base64: 'cGhvdG8=' }) }));
jest.mock('./cover-shot');
jest.spyOn(URL, 'createObjectURL').mockReturnValue('blob:after-the-start');
/**
 * Counts across all tests, so each photo gets its own address. Only the second is a blob, which in
 * a browser doesn't outlive its page; the first test therefore keeps both kinds.
 */
let taken = 0;
jest.mocked(pickPhotos).mockImplementation(async () => {
  taken += 1;
  const uri = taken === 2 ? 'blob:in-a-browser' : `file:///${taken}.jpg`;
  return { kind: 'ok', photos: [{ uri, width: 1, height: 1 }] };
});

/** The layer after a start of the app. */
function open(bookId = 'bear', variant: ShotsVariant = 'pages') {
  const none = () => undefined;
  const layer = { bookId, variant, max: 10, onCancel: none, onSubmit: none };
  return render(<PageShotsLayer visible {...layer} />, { wrapper: OnPhone });
}

test('photos of a book outlive an app that ends behind the camera, until they are given up', async () => {
  const before = open();
  // Waiting for each count makes sure that a photo has arrived before the next press.
  for (const count of [1, 2]) {
    fireEvent.press(screen.getByText(t.shoot));
    await screen.findByText(t.shotCount(count, 10));
  }
  before.unmount();

  // Opening another book in between must not touch the photos kept for the first.
  open('duck').unmount();
  const after = open();
  await screen.findByText(t.shotCount(2, 10));
  fireEvent.press(screen.getByLabelText(common.cancel));
  after.unmount();
  open();
  // Kept photos come back asynchronously, so a count of 0 right after opening would prove nothing.
  // The pause gives photos that were wrongly kept time to appear.
  await new Promise((resolve) => setTimeout(resolve, 50));
  screen.getByText(t.shotCount(0, 10));
});

const raw = { uri: 'file:///raw.jpg', width: 900, height: 1200 };
const cover = { uri: 'file:///cover.jpg', rawUri: raw.uri } as CroppedCoverShot;

test.each<[string, () => Promise<CroppedCoverShot>, string]>([
  ['is cut', async () => cover, t.shootColophon],
  ['can’t be cut', () => Promise.reject(new Error('no memory')), t.shootCover],
  [
    'is given up',
    async () => {
      // Cancels while the cutting is still pending and then delivers the cover anyway. The late
      // result must be ignored, so the page still asks for a cover.
      fireEvent.press(screen.getByText(common.cancel));
      return cover;
    },
    t.shootCover,
  ],
])('the cropper lies over the page until the cover %s', async (how, finish, next) => {
  jest.mocked(prepareRawShot).mockResolvedValue(raw);
  let end!: (cut: Promise<CroppedCoverShot>) => void;
  // `end` settles the cutting later, which leaves time to check the screen while it runs.
  jest.mocked(applyCropToCover).mockReturnValue(new Promise((resolve) => (end = resolve)));
  // The case's name serves as the book's id, so no case finds photos kept by another.
  open(how, 'identify');
  fireEvent.press(screen.getByText(t.shootCover));
  await screen.findByText(coverCrop.reset);
  // The canvas has no label, so it is found as the last View that handles both layout and moves.
  // The test renderer measures nothing, which is why the layout event is sent by hand.
  const canvas = screen
    .UNSAFE_getAllByType(View)
    .findLast(({ props: p }) => p.onLayout && p.onResponderMove)!;
  const layout = { x: 0, y: 0, width: 390, height: 600 };
  fireEvent(canvas, 'layout', { nativeEvent: { layout } });
  fireEvent.press(screen.getByLabelText(coverCrop.use));
  // The reset button goes as soon as the cover is confirmed, while the cropper's title stays until
  // the cutting ends.
  await waitFor(() => expect(screen.queryByText(coverCrop.reset)).toBeNull());
  screen.getByText(coverCrop.titleFree);

  end(finish());
  await waitFor(() => expect(screen.queryByText(coverCrop.titleFree)).toBeNull());
  await screen.findByText(next);
});
