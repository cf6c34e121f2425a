/*
 * Runs the draft actions with the accepting job mocked, while the store, the strings and the inbox
 * are real. The first test looks at the lock on each draft, the second at the title and route of
 * the message.
 */
import { waitFor } from '@testing-library/react-native';

import { getCapsuleState } from '@/capsule';
import { acceptScanDraft } from '@/jobs/accept-draft';
import { type ScanDraft } from '@/jobs/scan-drafts';
import { PENDING_TITLE } from '@/lib/book-title';

import { insertBooks } from '../../../tests/support/rows';
import { acceptDraft } from './draft-actions';

jest.mock('@/jobs/accept-draft', () => ({ acceptScanDraft: jest.fn() }));

const draft = (id: string) => ({ id, kind: 'shelf', title: 'Fox' }) as ScanDraft;

test('a draft is settled once, whatever is tapped meanwhile', async () => {
  const accept = jest.mocked(acceptScanDraft);
  const done = { logged: true, logId: 'l', bookId: 'b' };
  // The answer takes 5 ms, so the second tap on `a` falls into the time when the first is still at
  // work.
  accept.mockImplementation(() => new Promise((resolve) => setTimeout(() => resolve(done), 5)));
  const taps = [draft('a'), draft('b'), draft('a')].map((one) => acceptDraft(one, false));
  await Promise.all(taps);
  expect(accept.mock.calls.map(([{ id }]) => id)).toEqual(['a', 'b']);

  // A failure has to free the draft again. The two calls from above, the failed one and the next
  // try make 4.
  accept.mockRejectedValueOnce(new Error('offline'));
  await acceptDraft(draft('a'), false);
  await acceptDraft(draft('a'), false);
  expect(accept).toHaveBeenCalledTimes(4);
});

test('a book is confirmed under the name that the other parent gave it first', async () => {
  // A book with the pending title counts as unnamed, so its message falls back on the draft's own
  // title, `Fox`.
  await insertBooks({ id: 'named', title: 'Bear' }, { id: 'waits', title: PENDING_TITLE });
  const accept = jest.mocked(acceptScanDraft);
  for (const [bookId, title] of [
    ['named', 'Bear'],
    ['waits', 'Fox'],
  ] as const) {
    // With `logged` false, the route is the bare book page without a `fillLog` part.
    accept.mockResolvedValueOnce({ logged: false, logId: null, bookId });
    await acceptDraft(draft(bookId), false);
    const said = { title: expect.stringContaining(title), route: `/book/${bookId}` };
    await waitFor(() => expect(getCapsuleState().inbox[0]).toMatchObject(said));
  }
});
