/*
 * Runs consent against a test service to show that it counts on the phone at once, uploads with a
 * later sync, and holds for one family only.
 */
import { createFamily } from '@/api/session';

import { serviceForTest } from '../../tests/support/service';
import { signIn } from '../../tests/support/sign-in';
import { acceptChildProfileConsent, needsChildProfileConsent } from './child-consent';
import { syncFresh } from './engine';

test('a parent agrees before a family’s first child is described, and the service hears of it', async () => {
  const service = await serviceForTest();
  await signIn(service);
  expect(await needsChildProfileConsent()).toBe(true);
  // Accepting stores the consent before uploading it and swallows the upload's error, so it must
  // succeed offline.
  service.between = async () => Promise.reject(new Error('offline'));
  await acceptChildProfileConsent();
  expect(await needsChildProfileConsent()).toBe(false);
  const told = () => service.service.db.all('SELECT version FROM consents');
  expect(told()).toEqual([]);

  service.between = null;
  await syncFresh();
  await service.idle();
  expect(told()).toHaveLength(1);
  // Consents are kept by family id, so the new family has none.
  await createFamily('Grandma’s');
  expect(await needsChildProfileConsent()).toBe(true);
  await service.close();
});
