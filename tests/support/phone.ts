import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import type * as Modules from './phone-modules';
import { type TestService } from './service';

export type Phone = typeof Modules & {
  signIn: (phoneNumber: string) => Promise<void>;
  /** Syncs, and throws an error if that fails. */
  syncs: () => Promise<void>;
  /** The titles of the notices in the inbox, the newest first. */
  told: () => string[];
  /** Empties the capsule, which might otherwise go on showing notices after the test. */
  close: () => void;
};

/**
 * Another phone, with its own database, memory and sign-in, beside the others of the test. Each has
 * its own copy of every module.
 */
export async function openPhone(service: TestService): Promise<Phone> {
  let modules!: typeof Modules;
  jest.isolateModules(() => (modules = jest.requireActual<typeof Modules>('./phone-modules')));
  const { sqlite, server, account, session, sync, capsule } = modules;
  sqlite.useDatabaseFolder(mkdtempSync(join(tmpdir(), 'wrenfold-phone-')));
  await server.setServerUrl(service.api);
  return {
    ...modules,
    async signIn(phoneNumber) {
      const { dev_code: code } = await account.sendSmsCode(phoneNumber);
      await session.loginWithSms({ phone: phoneNumber, code: code! });
    },
    async syncs() {
      const { error } = await sync.syncFresh();
      if (error) throw new Error(error);
    },
    told: () => capsule.getCapsuleState().inbox.map(({ title }) => title),
    close: capsule.resetCapsule,
  };
}
