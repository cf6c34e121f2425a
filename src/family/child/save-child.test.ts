/*
 * Checks that saveAvatar gives up with ScopeLeft, and sends no photo, when the scope changes
 * during the sync that comes before it.
 */
import { moveScopeEpoch, ScopeLeft } from '@/lib/scope';
import { upsertChild } from '@/store/children';
import { waitForSyncIdle } from '@/sync';

import { serviceForTest } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { saveAvatar } from './save-child';

test('a photo that waited while the family changed is neither sent nor told of', async () => {
  const service = await serviceForTest();
  await signIn(service);
  const id = await upsertChild({ name: 'Mia', birthday: null });
  await waitForSyncIdle();
  // Moves the epoch while the sync request is still unanswered, which is when saveAvatar is
  // waiting in its first guard. It then removes itself, so later requests pass unchanged.
  service.between = async ({ path }, answer) => {
    if (path === '/sync') moveScopeEpoch();
    service.between = null;
    return answer();
  };
  await expect(saveAvatar(id, { uri: '', base64: 'AAAA' })).rejects.toBeInstanceOf(ScopeLeft);
  expect(service.heard.filter((request) => request.endsWith('/avatar'))).toEqual([]);
  await waitForSyncIdle();
  await service.close();
});
