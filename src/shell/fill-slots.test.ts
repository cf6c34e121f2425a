/*
 * Loads the root layout for its side effects and checks that no declared slot is left unfilled.
 */
import './root-layout';

jest.mock('@/lib/slot', () => {
  /** Where the slots that nobody has filled yet were declared. */
  const empty = new Map<object, string | undefined>();
  const slot = (fallback: () => unknown) => {
    const made = { call: fallback, fill: () => void empty.delete(made) };
    // The third line of the stack is the caller of `slot`, so a failing test prints where the
    // unfilled slot was declared.
    empty.set(made, new Error().stack?.split('\n')[2]);
    return made;
  };
  return { slot, empty };
});

test('the root layout fills every slot', () => {
  const { empty } = jest.requireMock<{ empty: Map<object, string> }>('@/lib/slot');
  expect([...empty.values()]).toEqual([]);
});
