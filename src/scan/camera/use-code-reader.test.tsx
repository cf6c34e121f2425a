/*
 * Reads one barcode twice around a question with two answers, and checks that the choice made in
 * between arrives once.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';

import { useOptionSheet } from '@/ui/option-sheet';

import { OnPhone } from '../../../tests/support/on-phone';
import { useCodeReader } from './use-code-reader';

test('which of two books it is has been said, also while its barcode lies under the camera', async () => {
  const chosen: string[] = [];
  // Each render puts the current reader here, so a later call sees the latest `isFree`.
  let read = (_code: string, _type: string) => {};
  const Page = () => {
    const options = useOptionSheet();
    const ask = ['Hen', 'Cock'].map((label) => ({ label, onPress: () => chosen.push(label) }));
    // Reading stops while the question is open.
    read = useCodeReader({
      isFree: !options.visible,
      onBook: async () => options.show({ title: 'Which one?', options: ask }),
      onOther: () => {},
      pauseMs: 0,
    });
    return options.element;
  };
  render(<Page />, { wrapper: OnPhone });
  // The async `act` lets the promises and renders that a read sets off settle first.
  const see = () => act(async () => read('9780000000002', 'ean13'));
  await see();
  fireEvent.press(await screen.findByText('Cock'));
  await see();
  await waitFor(() => expect(chosen).toEqual(['Cock']));
});
