/*
 * Checks that holding a card in the strip enlarges it and that letting go brings it back to its
 * exact size.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { StyleSheet } from 'react-native';
import { type ReactTestInstance } from 'react-test-renderer';

import { type Child } from '@/store/children';

import { OnPhone } from '../../../tests/support/on-phone';
import { ChildrenStrip } from './children-strip';

/**
 * The name equals the id, so a card can be found by its label.
 */
const child = (id: string) => ({ id, name: id, birthday: null, avatar_url: null }) as Child;

/** How much larger than its own size a view is drawn. */
function scaleOf(view: ReactTestInstance | null): number {
  if (!view) return 1;
  const { transform = [] } = StyleSheet.flatten(view.props.style) ?? {};
  // Merges the list of transforms into one object: `[{ translateX: 0 }, { scale: 1.06 }]` gives
  // 1.06, and a list without a scale gives 1.
  const own = Object.assign({ scale: 1 }, ...transform).scale;
  // The tree holds components as well as the host views they render, often with the same style.
  // Counting just host views, whose type is a string, avoids multiplying one scale twice.
  return (typeof view.type === 'string' ? own : 1) * scaleOf(view.parent);
}

test('a card that was lifted is as large as before once it is dropped', async () => {
  const props = { times: new Map(), currentId: 'Mia', loading: false, isManager: true };
  render(<ChildrenStrip {...props} items={['Mia', 'Ben'].map(child)} onEdit={jest.fn()} />, {
    wrapper: OnPhone,
  });
  const scale = () => scaleOf(screen.getByLabelText(/Mia/));
  fireEvent(screen.getByLabelText(/Mia/), 'longPress');
  expect(scale()).toBe(1.06);
  fireEvent(screen.getByLabelText(/Mia/), 'pressOut');
  await waitFor(() => expect(scale()).toBe(1));
});
