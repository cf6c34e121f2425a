/*
 * Checks two meetings of the reaction question with the rest of the app: it gives way when a page
 * opens over it, and an error notice appears on the sheet itself. The first test runs the host
 * inside a router, the second renders the sheet alone.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';

import { setUiLang } from '@/api/languages';
import { notify } from '@/capsule';
import { strings } from '@/strings';

import { OnPhone } from '../../../tests/support/on-phone';
import { insert, insertBooks } from '../../../tests/support/rows';
import { checkReaction } from './ask';
import { ReactionHost } from './reaction-host';
import { ReactionSheet } from './reaction-sheet';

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
  // The pages stay empty, so a text with "Mia" can only come from the question.
  const page = () => null;
  renderRouter({ _layout: Root, index: page, 'book/[id]': page }, { initialUrl: '/' });
  await act(() => checkReaction('log', 'moon', 'mia'));
  await screen.findByText(/Mia/);
  act(() => router.push('/book/5'));
  await waitFor(() => expect(screen.queryByText(/Mia/)).toBeNull());
});

test('why an answer could not be saved is said where it was given', async () => {
  // An earlier feeling opens the sheet unfolded, so its button says "done" and not "skip".
  const loved = { reaction: 'loved' as const, rating: null, reason_tags: [], reason_text: null };
  // Leaves the sheet open, as the error is expected on its button.
  const fail = () => void notify('Not saved', { tone: 'error' });
  const sheet = (
    <ReactionSheet visible uiLang="en" initial={loved} onSubmit={fail} onSkip={() => {}} />
  );
  render(sheet, { wrapper: OnPhone });
  fireEvent.press(await screen.findByLabelText(strings('en').reaction.done));
  await screen.findByLabelText('Not saved');
});
