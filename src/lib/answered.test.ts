/*
 * Checks that a refused choice is undone on its own while an accepted one beside it stays.
 */
import { answered } from './answered';

const refused = () => Promise.reject(new Error('refused'));

test('a choice that is refused takes back itself, and nothing that was chosen around it', async () => {
  const perms = answered<Record<string, boolean>>();
  perms.ask()({ log: true, plan: true, invite: true });
  const noLog = perms.choose((was) => ({ ...was, log: false, plan: false }), refused);
  const noInvite = perms.choose(
    (was) => ({ ...was, invite: false }),
    async () => {},
  );
  // Both changes show at once, since `choose` lays each over the answer before it first waits for
  // anything.
  expect(perms.get()).toEqual({ log: false, plan: false, invite: false });
  await expect(noLog).rejects.toThrow('refused');
  expect(perms.get()).toEqual({ log: true, plan: true, invite: false });
  await noInvite;
  expect(perms.get()).toEqual({ log: true, plan: true, invite: false });
});
