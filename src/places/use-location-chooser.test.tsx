/*
 * Runs the chooser hook inside a small page, from taking a photo to a stored bookcase and a chosen
 * place. The picker, the picture size and sync are mocked, while bookcases are read back from the
 * local store. The hook's callbacks add what they are told to one shared list, so the tests can
 * compare both the texts and their order.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Text } from 'react-native';

import { resetLocalData } from '@/store/db';
import { listShelves } from '@/store/locations';
import { strings } from '@/strings';

import { OnPhone } from '../../tests/support/on-phone';
import { photoFile, plainPhoto } from '../../tests/support/photos';
import { useLocationChooser } from './use-location-chooser';

const mockPick = jest.fn();
jest.mock('@/platform/picker', () => ({ pickPhotos: () => mockPick() }));
jest.mock('@/platform/picture-size', () => ({
  pictureSize: async () => ({ width: 3, height: 4 }),
}));
jest.mock('@/sync', () => ({ sync: async () => undefined }));

const t = strings('zh');
const told: string[] = [];
/**
 * Adds its line only when the default implementation runs. A rejection queued with
 * `mockRejectedValueOnce` replaces it for one call, so a failed call leaves no `created` entry.
 */
const created = jest.fn(async (id: string) => void told.push(`created ${id}`));

function Page() {
  const { shoot, element } = useLocationChooser({
    canEdit: true,
    current: null,
    onChosen: (id) => told.push(`chosen ${id}`),
    onCreated: created,
    onRetake: () => told.push('again'),
    onFail: (text) => told.push(text),
  });
  return (
    <>
      <Text onPress={() => shoot('camera')}>shoot</Text>
      {element}
    </>
  );
}

/**
 * Several elements can share a label; the last one in the tree is pressed.
 */
const press = (label: string) => fireEvent.press(screen.getAllByLabelText(label).at(-1)!);
const hears = (...texts: string[]) => waitFor(() => expect(told).toEqual(texts));

beforeEach(async () => {
  told.length = 0;
  await resetLocalData();
  render(<Page />, { wrapper: OnPhone });
});

test('what goes wrong with the camera is told', async () => {
  mockPick.mockResolvedValueOnce({ kind: 'denied' }).mockRejectedValueOnce(new Error('broken'));
  fireEvent.press(screen.getByText('shoot'));
  await hears(t.needCameraPerm);
  fireEvent.press(screen.getByText('shoot'));
  await hears(t.needCameraPerm, expect.stringContaining('broken'));
  // The file exists but holds plain text, so picking succeeds and the failure comes from the
  // editing step after it.
  const uri = await photoFile(Promise.resolve('no picture'));
  mockPick.mockResolvedValueOnce({ kind: 'ok', photos: [{ uri }] });
  fireEvent.press(screen.getByText('shoot'));
  await waitFor(() => expect(told.at(-1)).toBe(t.coverUpload.processFail));
});

test('a bookcase that is saved again is not made twice, and gets the newest name', async () => {
  mockPick.mockResolvedValue({ kind: 'ok', photos: [{ uri: await photoFile(plainPhoto()) }] });
  created.mockRejectedValueOnce(new Error('busy'));
  fireEvent.press(screen.getByText('shoot'));
  const name = await screen.findByPlaceholderText(t.locationEditor.namePlaceholder);
  fireEvent.changeText(name, 'Hall');
  press(t.locationSave);
  // The bookcase is already stored here, because `onCreated` runs after `createLocation`. The hook
  // remembers its id, so the second save renames that bookcase.
  await hears(expect.stringContaining('busy'));
  fireEvent.changeText(name, 'Kitchen');
  press(t.locationSave);
  await screen.findByLabelText(t.shelfSpots.wholePlace);
  const [bookcase, ...others] = await listShelves();
  expect([bookcase!.name, others]).toEqual(['Kitchen', []]);
  press(t.shelfSpots.wholePlace);
  await waitFor(() => expect(told.at(-1)).toBe(`chosen ${bookcase!.id}`));
});

test('a bookcase gets what it was photographed for, although the page is left at once', async () => {
  mockPick.mockResolvedValue({ kind: 'ok', photos: [{ uri: await photoFile(plainPhoto()) }] });
  fireEvent.press(screen.getByText('shoot'));
  await screen.findByPlaceholderText(t.locationEditor.namePlaceholder);
  press(t.locationSave);
  // Unmounting while the save is under way doesn't stop it: `save` asks whether the page is still
  // live only after `onCreated` is done.
  screen.unmount();
  await waitFor(() => expect(told).toHaveLength(1));
  const [bookcase] = await listShelves();
  expect(told).toEqual([`created ${bookcase!.id}`]);
});
