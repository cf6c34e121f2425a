/*
 * Drives useLoad, useAction and useOnOpen with promises that the tests settle by hand, so that
 * late answers and repeated taps come in a fixed order. pending() keeps them in the order in which
 * the work began: answers[0] belongs to the first start. moveScopeEpoch plays the change to
 * another family.
 */
import { act, renderHook } from '@testing-library/react-native';

import { failureSlot } from './failure';
import { moveScopeEpoch } from './scope';
import { useAction } from './use-action';
import { useLoad } from './use-load';
import { useOnOpen } from './use-on-open';

type Answer = { resolve: (value: string) => void; reject: (error: unknown) => void };

/** Work that ends when the test says so. */
function pending() {
  const answers: Answer[] = [];
  const start = () => new Promise<string>((resolve, reject) => answers.push({ resolve, reject }));
  return { answers, start };
}

test('only the newest load delivers, a failed one keeps what is shown, another family starts anew', async () => {
  const { answers, start } = pending();
  const page = renderHook(({ of }: { of: string }) => useLoad(start, of), {
    initialProps: { of: 'mia' },
  });
  // Reads result.current at each call, as a value taken once would stay that of an old render.
  const shown = () => [page.result.current.data, page.result.current.loading];

  page.rerender({ of: 'leo' });
  // Leo's load is the second one. Mia's answer comes after it and is dropped, because the cleanup
  // of her effect has set `newest` to false.
  await act(async () => answers[1]!.resolve('Leo'));
  await act(async () => answers[0]!.resolve('Mia'));
  expect(shown()).toEqual(['Leo', false]);

  // Each reload needs its own act. Two in one would be batched, so that `turn` went from 1 to 3
  // with a single load, and answers[3] would not exist.
  act(() => page.result.current.reload());
  act(() => page.result.current.reload());
  await act(async () => answers[3]!.reject(new Error('offline')));
  await act(async () => answers[2]!.resolve('an older Leo'));
  expect(shown()).toEqual(['Leo', false]);
  expect(page.result.current.error).toEqual(new Error('offline'));

  // The key is still 'leo', but the epoch before it differs, so the outcome is back at turn 0
  // while `turn` is 3.
  act(moveScopeEpoch);
  expect(shown()).toEqual([undefined, true]);
});

test('taps on several rows all act, each once at a time', async () => {
  const { answers, start } = pending();
  const { result } = renderHook(() =>
    useAction(
      (_, _id: string) => start(),
      (id) => id,
    ),
  );
  // The second 'owl' comes before the next render, so the set in the ref has to refuse it, not
  // `busy`.
  act(() => ['owl', 'cat', 'owl'].forEach((id) => result.current.run(id)));
  expect(answers).toHaveLength(2);
  await act(async () => answers[0]!.resolve('done'));
  expect(result.current.busy).toBe(true);
  await act(async () => answers[1]!.resolve('done'));
  expect(result.current.busy).toBe(false);
});

test('a tap acts once at a time, and tells its failure unless the family has changed', async () => {
  const told: unknown[] = [];
  failureSlot.fill((error) => void told.push(error));
  const { answers, start } = pending();
  const { result, unmount } = renderHook(() => useAction(start));
  act(() => result.current.run());
  act(() => result.current.run());
  expect([answers.length, result.current.busy]).toEqual([1, true]);
  await act(async () => answers[0]!.reject('full'));
  expect([told, result.current.busy]).toEqual([['full'], false]);

  act(() => result.current.run());
  act(moveScopeEpoch);
  await act(async () => answers[1]!.reject('of another family'));
  expect(told).toEqual(['full']);

  // Begun after the epoch moved, so its failure is told even though the page is gone.
  act(() => result.current.run());
  unmount();
  await act(async () => answers[2]!.reject('after leaving the page'));
  expect(told).toEqual(['full', 'after leaving the page']);
});

test('a form is filled when its sheet opens, and not by what loads behind it', () => {
  const filled: string[] = [];
  const sheet = renderHook(
    ({ visible, note }: { visible: boolean; note: string }) =>
      useOnOpen(visible, () => filled.push(note)),
    { initialProps: { visible: false, note: 'old' } },
  );
  sheet.rerender({ visible: true, note: 'new' });
  sheet.rerender({ visible: true, note: 'newer' });
  sheet.rerender({ visible: false, note: 'newer' });
  sheet.rerender({ visible: true, note: 'newest' });
  expect(filled).toEqual(['new', 'newest']);
});
