import { act } from '@testing-library/react-native';
import * as Linking from 'expo-linking';
import { router, Stack, useNavigationContainerRef } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';

import { readStack, setStackContainer } from '@/ui/stack';

import { redirectSystemPath } from './native-intent';

function Root() {
  setStackContainer(useNavigationContainerRef());
  return <Stack />;
}

const page = () => null;

test('a link’s page takes the place of sheets that were left open', async () => {
  const links = jest.spyOn(Linking, 'addEventListener');
  const pages = { index: page, family: page, 'member/[id]': page, 'book/[id]': page };
  const intent = { redirectSystemPath } as never;
  renderRouter({ _layout: Root, '+native-intent': intent, ...pages }, { initialUrl: '/' });
  act(() => router.push('/family'));
  act(() => router.push('/member/3'));
  await act(async () => links.mock.lastCall![1]({ url: 'wrenfold://book/7' }));
  expect(readStack()?.routes.map(({ name }) => name)).toEqual(['index', 'book/[id]']);
});
