import { act, screen, waitFor } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';

import { setUiLang } from '@/api/languages';

import { insert, insertBooks } from '../../../tests/support/rows';
import { checkReaction } from './ask';
import { ReactionHost } from './reaction-host';

test('the question about a reading makes way for the page that a notification opens', async () => {
  await setUiLang('en');
  await insertBooks({ id: 'moon' });
  await insert('children', { id: 'mia', name: 'Mia' });
  const Root = () => (
    <>
      <Stack />
      <ReactionHost />
    </>
  );
  const page = () => null;
  renderRouter({ _layout: Root, index: page, 'book/[id]': page }, { initialUrl: '/' });
  await act(() => checkReaction('log', 'moon', 'mia'));
  await screen.findByText(/Mia/);
  act(() => router.push('/book/5'));
  await waitFor(() => expect(screen.queryByText(/Mia/)).toBeNull());
});
