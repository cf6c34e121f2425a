/*
 * Runs applyChanges for a child of a signed-in account and reads the picks and goals back from the
 * stores. The changes come in two calls, so the test also shows that the second keeps what the
 * first saved.
 */
import { bookPreview } from '@/api/books';
import { saveSharedBook } from '@/store/catalogue';
import { upsertChild } from '@/store/children';
import { DEFAULT_GOALS, getGoalsForChild, saveGoalsForChild } from '@/store/goals';
import { isPlanPicked } from '@/store/plan-picks';
import { ensureOnShelf } from '@/store/shelf';
import { waitForSyncIdle } from '@/sync';

import { idOf } from '../../../service/catalogue/books';
import { serviceForTest } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { type MonthAdjustment } from './adjustments';
import { applyChanges } from './apply-changes';

test('a nearer goal is written where it belongs, and the chosen books are picked', async () => {
  const service = await serviceForTest();
  await signIn(service);
  const child = await upsertChild({ name: 'Mia', birthday: null });
  const whale = idOf('baleine');
  await saveSharedBook((await bookPreview(whale)).book);
  await ensureOnShelf(whale);
  await saveGoalsForChild(child, { ...DEFAULT_GOALS, focuses: ['睡前安抚'] });
  const change = (...chosen: object[]) =>
    applyChanges(child, chosen as MonthAdjustment[], () => undefined);

  const books = { id: 'top', lever: 'picks', books: [{ book_id: whale }] };
  await change(books, { lever: 'goal', unit: 'times', suggest: 3 });
  // This call brings the other unit and no books. The 3 times a week, the pick and the focuses
  // saved beforehand all have to survive it.
  await change({ lever: 'goal', unit: 'minutes', suggest: 10 });
  expect(await isPlanPicked(whale, child)).toBe(true);
  expect(await getGoalsForChild(child)).toMatchObject({
    focuses: ['睡前安抚'],
    times_per_week: 3,
    minutes_per_session: 10,
  });
  // Sync work may still be running after the last call, so it has to settle before the service
  // closes.
  await waitForSyncIdle();
  await service.close();
});
