/*
 * Presses the rendered chips and checks what ends up in the child's stored preferences: a new
 * block is added and an old one is lifted.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';

import { strings } from '@/strings';
import { waitForSyncIdle } from '@/sync';

import { blockedTags, getContentPrefs, setContentPref } from '../content/content-prefs';
import { SkipView } from './skip-view';

const { contentTags } = strings('zh');

test('what a parent marks stays out of the child’s plan, until the mark is taken off', async () => {
  await setContentPref('values', 'block', 'mia');
  // The `blocked` prop stays fixed, and this `save` ignores the new set and only runs the write.
  render(<SkipView blocked={new Set(['values'])} save={(_, write) => void write('mia')} />);
  fireEvent.press(screen.getByText(contentTags.scary));
  fireEvent.press(screen.getByText(contentTags.values));
  await waitFor(async () =>
    expect([...blockedTags(await getContentPrefs('mia'))]).toEqual(['scary']),
  );
  await waitForSyncIdle();
});
