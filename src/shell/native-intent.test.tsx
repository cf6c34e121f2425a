/*
 * Checks what a link does when it reaches the running app while two more pages lie over the first
 * one. Each case pushes a sheet's page and a page over it, then hands a link to the app and reads
 * the stack.
 */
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

test.each([
  ['sheets that were left open', '/family', '/member/3'],
  ['the camera over the bookcases', '/locations', '/scan'],
] as const)('a link’s page takes the place of %s', async (_, sheet, over) => {
  const links = jest.spyOn(Linking, 'addEventListener');
  const sheets = { family: page, 'member/[id]': page, locations: page };
  const pages = { index: page, ...sheets, scan: page, 'book/[id]': page };
  const intent = { redirectSystemPath } as never;
  renderRouter({ _layout: Root, '+native-intent': intent, ...pages }, { initialUrl: '/' });
  act(() => router.push(sheet));
  act(() => router.push(over));
  // The last listener added to `Linking` is called by hand, as if the phone had delivered the
  // link. The async `act` lets the resulting navigation settle before the stack is read.
  await act(async () => links.mock.lastCall![1]({ url: 'wrenfold://book/7' }));
  expect(readStack()?.routes.map(({ name }) => name)).toEqual(['index', 'book/[id]']);
});
