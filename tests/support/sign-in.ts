import { sendSmsCode } from '@/api/account';
import { setServerUrl } from '@/api/server';
import { loginWithSms } from '@/api/session';
import { syncFresh } from '@/sync';

import { type TestService } from './service';

/** Signs this test's own phone in; another number is another family. */
export async function signIn(service: TestService, phone = '13800000001'): Promise<void> {
  await setServerUrl(service.api);
  const { dev_code: code } = await sendSmsCode(phone);
  await loginWithSms({ phone, code: code! });
}

/** From now on, the user may log readings, but not change the shelf or the plans. */
export async function mayOnlyLog({ service }: TestService): Promise<void> {
  const perms = JSON.stringify({ inventory: false, plan: false, invite: false });
  service.db.run(`UPDATE members SET role = 'member', perms = ?`, perms);
  await syncFresh();
}
