import { sendSmsCode } from '@/api/account';
import { setServerUrl } from '@/api/server';
import { loginWithSms } from '@/api/session';

import { type TestService } from './service';

/** Signs this test's own phone in; another number is another family. */
export async function signIn(service: TestService, phone = '13800000001'): Promise<void> {
  await setServerUrl(service.api);
  const { dev_code: code } = await sendSmsCode(phone);
  await loginWithSms({ phone, code: code! });
}
