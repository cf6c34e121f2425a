import { fireEvent, render, screen } from '@testing-library/react-native';

import { pickPhotos } from '@/platform/picker';
import { strings } from '@/strings';

import { OnPhone } from '../../../tests/support/on-phone';
import { PageShotsLayer } from './page-shots-layer';

const { pageEvidence: t, common } = strings('zh');

jest.mock('@/platform/picker');
jest.mock('@/platform/picture', () => ({ editPicture: async () => ({ base64: 'cGhvdG8=' }) }));
jest.spyOn(URL, 'createObjectURL').mockReturnValue('blob:after-the-start');
let taken = 0;
jest.mocked(pickPhotos).mockImplementation(async () => {
  taken += 1;
  const uri = taken === 2 ? 'blob:in-a-browser' : `file:///${taken}.jpg`;
  return { kind: 'ok', photos: [{ uri, width: 1, height: 1 }] };
});

/** The layer after a start of the app. */
function open(bookId = 'bear') {
  const none = () => undefined;
  const layer = { bookId, variant: 'pages', max: 10, onCancel: none, onSubmit: none } as const;
  return render(<PageShotsLayer visible {...layer} />, { wrapper: OnPhone });
}

test('photos of a book outlive an app that ends behind the camera, until they are given up', async () => {
  const before = open();
  for (const count of [1, 2]) {
    fireEvent.press(screen.getByText(t.shoot));
    await screen.findByText(t.shotCount(count, 10));
  }
  before.unmount();

  open('duck').unmount();
  const after = open();
  await screen.findByText(t.shotCount(2, 10));
  fireEvent.press(screen.getByLabelText(common.cancel));
  after.unmount();
  open();
  await new Promise((resolve) => setTimeout(resolve, 50));
  screen.getByText(t.shotCount(0, 10));
});
