/*
 * Checks that the page without a camera offers a photo or a typed title for a book, and nothing
 * but the photo library for a shelf.
 */
import { render, screen } from '@testing-library/react-native';

import { strings } from '@/strings';

import { OnPhone } from '../../../tests/support/on-phone';
import { openingOf } from '../visit/params';
import { openVisit } from '../visit/visit';
import { NoCamera } from './no-camera';

const { scan, lookup } = strings('zh');

test.each([
  ['a book', {}, [`${lookup.photoEntry} · ${scan.fromLibrary}`, scan.typeBook]],
  ['a shelf', { shoot: 'location' }, [scan.fromLibrary]],
])('without a camera there are other ways to %s', async (_, params, ways) => {
  const visit = openVisit(await openingOf(params), params);
  // Any access but 'askable' makes the page show the other ways.
  const camera = { access: 'none' as const, ask: () => {}, openSettings: null };
  render(<NoCamera visit={visit} state={visit.get()} camera={camera} />, { wrapper: OnPhone });
  for (const text of [scan.noCamera, ...ways]) screen.getByText(text);
  // The exact count also catches a way that should not be there.
  expect(screen.getAllByRole('button')).toHaveLength(ways.length + 1);
  visit.end();
});
