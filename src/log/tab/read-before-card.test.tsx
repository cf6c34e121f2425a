/*
 * Renders the card with three books from two sources and checks that its text names each source
 * once, in the order of first appearance.
 */
import { render, screen } from '@testing-library/react-native';

import { OnPhone } from '../../../tests/support/on-phone';
import { ReadBeforeCard } from './read-before-card';

test('books that were read before two imports name both lists', () => {
  const sources = ['xiaohuasheng', 'Ours.csv', 'Ours.csv'];
  const books = sources.map((source, at) => ({ id: `${at}`, title: '', cover_url: null, source }));
  render(<ReadBeforeCard books={books} onOpenBook={() => {}} />, { wrapper: OnPhone });
  expect(screen.queryByText(/小花生、Ours\.csv，/)).not.toBeNull();
});
