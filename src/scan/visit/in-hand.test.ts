/*
 * Checks that covers still to be identified survive the end of the app: a visit writes them to the
 * key-value store, and a second copy of the job modules, started on the same database, must find
 * them as tasks.
 */
import { waitFor } from '@testing-library/react-native';
import { AppState } from 'react-native';

import type * as Covers from '@/jobs/covers-in-hand';
import type * as Jobs from '@/jobs/cover-jobs';
import { kvGet } from '@/store/kv';

import { rowsOf } from '../../../tests/support/rows';
import { scanningFamily } from '../../../tests/support/scan-visit';
import { databaseFolder } from '../../../tests/support/sqlite';
import { addShot, patchShot } from './queue';

const family = scanningFamily();

/** Restarts the app on the same data, and lists the covers that it still has to identify. */
async function afterRestart() {
  let started!: typeof Covers & typeof Jobs;
  // The fresh module registry leaves behind what the first copy held in memory, so only stored
  // data can reach the second. That copy has to be pointed at the same database folder.
  jest.isolateModules(() => {
    jest.requireActual('../../../tests/support/sqlite').useDatabaseFolder(databaseFolder());
    const covers = jest.requireActual<typeof Covers>('@/jobs/covers-in-hand');
    started = { ...covers, ...jest.requireActual<typeof Jobs>('@/jobs/cover-jobs') };
  });
  await started.resumeCoversInHand();
  return (await started.listCoverTasks()).map(({ id, photoUri }) => [id, photoUri]);
}

test('covers that wait for their turn outlast a browser’s page that is loaded anew', async () => {
  AppState.currentState = 'active';
  const { visit } = await family.open({ mode: 'inventory' });
  const photo = (of: string) => `data:image/jpeg;base64,${of}`;
  for (const id of ['moss', 'thunder', 'whale']) {
    addShot(visit, { id, kind: 'cover', uri: photo(id) });
  }
  patchShot(visit, 'moss', { uri: photo('again') });
  patchShot(visit, 'thunder', { status: 'done' });
  // Storing runs in the background, so this polls. Only the state after the last patch lacks
  // `thunder` but has `whale`, so the new photo of `moss` is in it too.
  await waitFor(async () => {
    const kept: { id: string }[] = JSON.parse((await kvGet('covers_in_hand')) ?? '[]');
    expect(kept.map(({ id }) => id)).toEqual(['moss', 'whale']);
  });
  expect(await afterRestart()).toEqual([
    ['moss', photo('again')],
    ['whale', photo('whale')],
  ]);
  await waitFor(async () => expect(await rowsOf('kv', `key LIKE 'page_photo:%'`)).toEqual([]));
});
