/*
 * Checks what a phone keeps, sends or wipes when people sign in and out, change family, merge two
 * families or delete an account. The first tests call `finishAuth` and `resetLocalScope` directly
 * on the database that the imports at the top share. The others open whole phones against a test
 * service, where `service.between` stands between a request and its answer: it can run the request
 * and then lose the answer, hold it back, put another in its place, or let something happen on the
 * phone meanwhile. The slots of `scope` play the user's reply and the count of unsent work. Most
 * outcomes are read from the number of children left and from the stored token.
 */
import { idOf } from '../../service/catalogue/books';
import { openPhone, type Phone } from '../../tests/support/phone';
import { plainPhoto } from '../../tests/support/photos';
import { insert } from '../../tests/support/rows';
import {
  answerOf,
  serviceForTest,
  strangersAnswer,
  type TestService,
} from '../../tests/support/service';

import { setCachedChildId } from './access';
import { keptMe } from './kept-me';
import {
  confirmLossSlot,
  currentScopeEpoch,
  finishAuth,
  type Loss,
  onLocalScopeWiped,
  resetLocalScope,
} from './scope';
import { subscribeAuth } from './token';
import { NOTHING_NEW } from './wire/sync';
import { PENDING_TITLE } from '@/lib/book-title';
import { kvGet, kvSet } from '@/store/kv';
import { hasFamilyData, resetLocalData } from '@/store/db';

/**
 * The plainest answer to a sign-in. It names no child, no absorbed family, no `same_users` and no
 * last copy, so those branches of `finishAuth` stay out of play unless a row of a table adds them.
 */
const signedIn = {
  token: 'a token',
  user_id: 'mum',
  family_id: 'ours',
  membership_status: 'active' as const,
};

// The last column says whether the data stays. The rows go through `mustWipe`: the child is
// compared first, then a pending membership decides, and the family comes last. With no family
// stored, `hasFamilyData` decides, so data that belongs to nobody goes. The question is left at
// its default, `none`, so it is `ensureFamilyScope` that finds out by itself whether to wipe.
test.each([
  ['the same family', { active: 'ours' }, {}, true],
  ['another family', { active: 'theirs' }, {}, false],
  ['waiting to be let in again', { active: 'ours' }, { membership_status: 'pending' }, false],
  ['data that belongs to nobody', { active: null }, {}, false],
  ['a phone that becomes a child’s', { active: 'ours' }, { child_id: 'mia' }, false],
  ['the same child’s phone', { active: 'ours', child: 'mia' }, { child_id: 'mia' }, true],
  ['a child’s phone that becomes a parent’s', { active: 'ours', child: 'mia' }, {}, false],
] as const)('signing in to %s', async (_, before, result, keeps) => {
  // The row without a family relies on this to remove the `active_family_id` of the row before,
  // since a null is never written below.
  await resetLocalData();
  await insert('children', { id: 'mia', name: 'Mia' });
  if (before.active) await kvSet('active_family_id', before.active);
  await setCachedChildId('child' in before ? before.child : null);
  await finishAuth({ ...signedIn, ...result });
  expect(await hasFamilyData()).toBe(keeps);
  // The family and the user are written after the wipe, so they are those of the new sign-in
  // whether the data stayed or went.
  expect(await kvGet('active_family_id')).toBe('ours');
  expect(await kvGet('user_id')).toBe('mum');
});

// The family is the same in all rows, so `mustWipe` finds nothing to wipe, and the question
// depends on the user alone. Mum is no newcomer and gran is an admin, so neither is asked. Dad is
// only a member, and aunt isn't in the list at all, so both are. After `none` the data stays,
// because only `accepted` sets `startsAnew`.
test.each<[string, string, Loss | 'not asked', boolean]>([
  ['the same member', 'mum', 'not asked', true],
  ['an admin, who may send it all', 'gran', 'not asked', true],
  ['a member, with nothing to lose', 'dad', 'none', true],
  ['a member who lets it go', 'dad', 'accepted', false],
  ['somebody new who keeps it', 'aunt', 'refused', true],
])('after one member signs in %s', async (_, userId, loss, keeps) => {
  await resetLocalData();
  // A child left in the cache would differ from the missing child of `signedIn`. Then `mustWipe`
  // would be true and even mum would be asked.
  await setCachedChildId(null);
  const members = { gran: 'admin', dad: 'member' };
  const known = Object.entries(members).map(([id, role]) => ({ id, role }));
  // `sendsForOthers` looks up the newcomer's role among these cached members. Mum can be left out,
  // because the same user is never looked up.
  await kvSet('family_members', JSON.stringify(known));
  await kvSet('active_family_id', 'ours');
  await kvSet('user_id', 'mum');
  await kvSet('my_families', '["of mum"]');
  await insert('children', { id: 'mia', name: 'Mia' });
  // The cast lets `not asked` through the types. The mock never returns it, since the count below
  // has to be 0 in those rows.
  const asked = jest.fn(async () => loss as Loss);
  confirmLossSlot.fill(asked);

  const signedInAs = await finishAuth({ ...signedIn, user_id: userId });
  expect(asked).toHaveBeenCalledTimes(loss === 'not asked' ? 0 : 1);
  expect(await hasFamilyData()).toBe(keeps);
  // A refusal returns null before anything is written, so mum's id and her list of families must
  // both still be there.
  const stays = loss === 'refused';
  expect(signedInAs === null).toBe(stays);
  expect(await kvGet('user_id')).toBe(stays ? 'mum' : userId);
  // `my_families` is one of the keys in `ABOUT_USER`. For gran and dad it goes although the
  // family's data may stay, because it tells about mum and not about the family.
  expect(await kvGet('my_families')).toBe(stays || userId === 'mum' ? '["of mum"]' : null);
  // The slot belongs to the module and outlives the row. Without this, the sign-in of the next
  // test could meet this row's answer.
  confirmLossSlot.fill(async () => 'none');
});

test('as soon as somebody is signed in, the phone signs for nobody else', async () => {
  await kvSet('user_id', 'dad');
  let user: Promise<string | null> | null = null;
  // The read starts at the moment the listener is told and not after `finishAuth` has ended, so it
  // sees what is stored just then. If the token were stored before the id, it would still find
  // `dad`.
  const stop = subscribeAuth(() => void (user = kvGet('user_id')));
  await finishAuth(signedIn);
  stop();
  expect(await user).toBe('mum');
});

test('a wipe reaches everybody twice, and one who fails stops nobody', async () => {
  await insert('children', { id: 'leo', name: 'Leo' });
  await kvSet('user_id', 'mum');
  const heard = jest.fn();
  // The faulty listener is registered before the good one, so the good one is only reached if the
  // error is caught for each listener separately.
  onLocalScopeWiped(() => {
    throw new Error('a faulty store');
  });
  onLocalScopeWiped(heard);
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  const epoch = currentScopeEpoch();
  await resetLocalScope();
  // `resetLocalScope` moves the epoch before and after its work, and `wipeLocalScope` moves it
  // inside the transaction and once more behind it. That makes 1 + 2 + 1 = 4, provided that the
  // wipe succeeds at the first try. Another round in `wipeAgreed` would add two more.
  expect(currentScopeEpoch()).toBe(epoch + 4);
  // Listeners hear of the wipe inside the transaction and again after it, so what they took up in
  // between is dropped as well.
  expect(heard).toHaveBeenCalledTimes(2);
  expect(await hasFamilyData()).toBe(false);
  // `keepIdentity` spares the user's id: this wipe is for somebody who stays signed in.
  expect(await kvGet('user_id')).toBe('mum');
  expect(keptMe.get()).toBeNull();
});

describe('with the service', () => {
  let service: TestService;
  let phone: Phone;
  beforeEach(async () => {
    service = await serviceForTest();
    phone = await openPhone(service);
    await phone.signIn('13800000001');
  });
  afterEach(async () => {
    phone.close();
    await service.close();
  });

  // The child is entered after signing out, so this phone alone has her. The slot answers as a
  // user would who refuses whenever something is unsent.
  test('another family’s sign-in takes nothing unsent away without a question', async () => {
    await phone.syncs();
    await phone.session.logout();
    await phone.children.upsertChild({ name: 'Mia', birthday: null });
    phone.scope.confirmLossSlot.fill(async () =>
      (await phone.sync.pendingCount()) ? 'refused' : 'none',
    );
    await phone.signIn('13800000002');
    expect(await phone.token.getToken()).toBeNull();
    // The first logout is the one above. The second ends the session that the service had opened
    // for the refused sign-in, since the service can't know by itself that the phone turned it
    // down.
    await service.answered('POST /auth/logout', 2);
    expect(service.service.db.all('SELECT id FROM sessions WHERE revoked_at IS NULL')).toEqual([]);

    // The former user gets in without a question, and the sync sends Mia. After that nothing is
    // pending, the slot says `none`, and the other account may take the phone over.
    await phone.signIn('13800000001');
    await phone.syncs();
    await phone.signIn('13800000002');
    expect(await phone.children.countChildren()).toBe(0);
    expect((await phone.session.fetchMe()).phone).toBe('13800000002');
  });

  test('who has changed the family on another phone signs in where this one has something to send', async () => {
    await phone.syncs();
    await phone.session.logout();
    await phone.children.upsertChild({ name: 'Mia', birthday: null });
    const other = await openPhone(service);
    await other.signIn('13800000001');
    await other.session.createFamily('Another');
    // The slot refuses whenever it is asked, so the sign-in can only be completed without a
    // question. For the same user that means that the answer names the family already on this
    // phone, and not the one just created on the other.
    phone.scope.confirmLossSlot.fill(async () => 'refused');
    await phone.signIn('13800000001');
    await phone.syncs();
    expect(await phone.children.countChildren()).toBe(1);
    other.close();
  });

  test('a download of everything takes no more than was agreed, however late it was written', async () => {
    const late = ['Mia'];
    phone.scope.countUnsentSlot.fill(async () => {
      const count = await phone.sync.pendingCount();
      // Mia is written after the count was taken, so the first round returns 0 although one change
      // would be lost. `splice` empties the list, so she is written only once. Otherwise each
      // later count would be outdated again, and the second reset below could not succeed.
      for (const name of late.splice(0)) await phone.children.upsertChild({ name, birthday: null });
      return count;
    });
    // The first round counts 0 and passes, but `localDataRev` has moved, so `mayGo` stops the
    // wipe. The second round counts 1, which is more than the agreed 0, and nothing is wiped.
    expect(await phone.scope.resetLocalScope(0)).toBe(false);
    expect(await phone.children.countChildren()).toBe(1);
    // Now one loss is agreed and one is counted. As 1 is not more than 1, the wipe goes ahead.
    expect(await phone.scope.resetLocalScope(1)).toBe(true);
    expect(await phone.children.countChildren()).toBe(0);
  });

  test('a sync that begins just before everything is downloaded anew leaves the phone with all of it', async () => {
    await phone.children.upsertChild({ name: 'Mia', birthday: null });
    await phone.syncs();
    const db = await phone.db.getDb();
    // Long enough for the reset to come up to the database, and then for the sync to get under
    // way, while the transaction still holds the others back.
    const pause = () => new Promise((resolve) => setTimeout(resolve, 50));
    let anew: Promise<boolean> | undefined;
    // The wipe waits for its turn at the database, and the sync's answer comes right after it.
    await db.withExclusiveTransaction(async () => {
      // Kept, but not awaited here: the wipe needs the database that this transaction holds, so
      // waiting for it inside would never end.
      anew = phone.scope.resetLocalScope();
      await pause();
      void phone.sync.sync();
      await pause();
    });
    await anew;
    await phone.syncs();
    // The sync began after the first move of the epoch, but before the wipe. Only the move inside
    // the wipe's transaction makes its result outdated. If its cursor were stored after the wipe,
    // the next sync would ask only for what came later, and the count would be 0.
    expect(await phone.children.countChildren()).toBe(1);
  });

  test.each<[string, () => Promise<unknown>]>([
    ['signing in', () => phone.signIn('13800000001')],
    ['a look around as a guest', () => phone.guestEntry.enterGuest()],
  ])('%s forgets no family unasked that the service has lost', async (_, enter) => {
    // Mia has been sent, so nothing is pending, and the slot below would say `none`. It refuses
    // only because `countAllAsUnsent` marks her as unsent once the service turns out to have lost
    // the family.
    await phone.children.upsertChild({ name: 'Mia', birthday: null });
    await phone.syncs();
    // Opening a second test service puts its own `fetch` in place. This one leads back to the
    // service that still has the data.
    const { fetch } = globalThis;
    const revs = () => service.service.db.all(`SELECT rev FROM rows WHERE tab = 'children'`);
    const before = revs();
    phone.scope.confirmLossSlot.fill(async () =>
      (await phone.sync.pendingCount()) ? 'refused' : 'none',
    );

    const empty = await serviceForTest();
    expect((await phone.sync.sync()).error).toBeTruthy();
    await enter();
    expect(await phone.token.getToken()).toBeNull();
    expect(await phone.children.countChildren()).toBe(1);
    await empty.close();

    // The service has its data again.
    globalThis.fetch = fetch;
    await phone.signIn('13800000001');
    await phone.syncs();
    expect(await phone.children.countChildren()).toBe(1);
    // Mia was marked as unsent and may go out again, but a row that arrives unchanged must not get
    // a new `rev`.
    expect(revs()).toEqual(before);
  });

  test('an app that was deleted and installed again has a sign-in, but no data', async () => {
    const again = await openPhone(service);
    // Only the token is carried over, as the secure store may outlive the app. The new database
    // knows neither the user nor the family.
    await again.token.setToken(await phone.token.getToken());
    // While `/me` fails, the phone can't learn whose token it has. The log and the list are
    // therefore written before the user's id is known, and must carry it by the time they reach
    // the other phone.
    service.between = async ({ path }, answer) => (path === '/me' ? answerOf(503) : answer());
    await again.logs.addReadingLog(idOf('ducks'), null, 10);
    await again.lists.createBookList('For rainy days');
    expect((await again.sync.sync()).error).not.toBeNull();
    service.between = null;
    await again.syncs();

    await phone.syncs();
    const userId = await phone.kv.kvGet('user_id');
    expect(await phone.rows.rowsOf('reading_logs')).toMatchObject([{ user_id: userId }]);
    expect(await phone.rows.rowsOf('book_lists', "kind = 'family'")).toMatchObject([
      { created_by: userId },
    ]);

    await again.session.logoutWithoutService();
    expect(await again.token.getToken()).not.toBeNull();
    // The empty text is a stored choice and not null, so `chosenUrl` returns it and doesn't fall
    // back on the address kept beside the token. With an address, `logoutWithoutService` left the
    // token alone; without one it removes it.
    await again.server.setServerUrl('');
    await again.session.logoutWithoutService();
    expect(await again.token.getToken()).toBeNull();
    again.close();
  });

  test('a phone that has lost its settings stays signed in, and sends what it had', async () => {
    await phone.children.upsertChild({ name: 'Mia', birthday: null });
    const db = await phone.db.getDb();
    // This removes the service's address along with the user and the family. `getServerUrl` finds
    // the address again beside the token and stores it anew, so the next call has no reason to
    // sign out, and the sync still gets to the service.
    await db.run('DELETE FROM kv');
    await phone.session.logoutWithoutService();
    await phone.syncs();
    const sent = `SELECT data ->> 'name' AS name FROM rows WHERE tab = 'children'`;
    expect(service.service.db.all(sent)).toEqual([{ name: 'Mia' }]);
  });

  test('an answer that comes after signing out is kept by nobody', async () => {
    service.between = async ({ path }, answer) => {
      const answered = await answer();
      // The service has already answered, but the phone hasn't seen the answer yet. Whoever asked
      // still gets it, while nothing of it may be kept for the next user.
      if (path === '/me') await phone.token.setToken(null);
      return answered;
    };
    const asked = phone.session.fetchMe();
    await expect(asked).resolves.toMatchObject({ phone: '13800000001' });
    expect(phone.keptMe.get()).toBeNull();
    expect(await phone.kv.kvGet('my_families')).toBeNull();
  });

  test('the renewed token of a session that has ended is not kept', async () => {
    service.between = async ({ path }, answer) => {
      const answered = await answer();
      if (path === '/auth/renew') await phone.token.setToken(null);
      return answered;
    };
    await phone.session.fetchMe();
    // The renewal can still be under way when `fetchMe` returns, so the test waits for it before
    // it looks at the token.
    await service.answered('POST /auth/renew');
    expect(await phone.token.getToken()).toBeNull();
  });

  test('on a full phone, the session goes on under the token that is stored', async () => {
    const stored = await phone.token.getToken();
    // Resolves at the first attempt to store a token. Without it, the check could run before
    // anything was tried, and would prove nothing.
    const tried = new Promise<void>((resolve) => {
      jest.spyOn(phone.secrets, 'writeSecret').mockImplementation(async () => {
        resolve();
        throw new Error('No space left on device');
      });
    });
    await phone.session.fetchMe();
    await tried;
    expect(await phone.token.getToken()).toBe(stored);
  });

  test('a router that answers in the service’s place signs nobody in, and wipes nothing', async () => {
    await phone.children.upsertChild({ name: 'Mia', birthday: null });
    // Every request gets a 200 that the service never saw. The status alone must not pass for a
    // success: the calls have to fail as if the service were out of reach, before any scope is
    // changed.
    service.between = async () => answerOf(200);
    await expect(phone.session.login('mum', 'secret')).rejects.toThrow('连不上服务器');
    await expect(phone.session.createFamily()).rejects.toThrow('连不上服务器');
    expect(await phone.children.countChildren()).toBe(1);
  });

  test('a sync in the middle of a change of family signs nobody out', async () => {
    const signedIn = jest.fn();
    phone.token.subscribeAuth(signedIn);
    service.between = async ({ path }, answer) => {
      const answered = await answer();
      // At this point the service has already made the new family, while the phone still has its
      // former token. The sync that runs into this must not take it for the end of the session.
      if (path === '/family/create') await phone.sync.sync();
      return answered;
    };
    await phone.session.createFamily('Another');
    await phone.syncs();
    expect(signedIn).not.toHaveBeenCalledWith(false);
  });

  test('lost answers to a change of family leave the phone where it is, with all that is entered', async () => {
    const before = (await phone.session.fetchMe()).family.name;
    // The answers to lose, in this order. `lost[0]` is the next one, and it is taken off once it
    // is used. When the list is empty, `lost[0]` is undefined, matches no path, and everything
    // gets through. In each case the service has done its part before the answer is lost.
    const lost = ['/family/create', '/auth/rescope', '/auth/rescope', '/family/create'];
    service.between = async ({ path }, answer) => {
      const answered = await answer();
      if (path !== lost[0]) return answered;
      lost.shift();
      throw new Error('The network connection was lost');
    };
    await expect(phone.session.createFamily('Another')).rejects.toThrow();
    await phone.children.upsertChild({ name: 'Mia', birthday: null });
    await phone.places.createLocation('Hall', await plainPhoto());
    await phone.readings.oweReading('nameless', { intent: 'checkin' });
    expect((await phone.sync.sync()).error).toBeTruthy();
    await phone.syncs();

    const { family, families } = await phone.session.fetchMe();
    expect([family.name, families.length]).toEqual([before, 2]);
    expect(await phone.readings.owedReadings.list()).toHaveLength(1);
    // `UNION ALL` keeps equal rows. The child and the photo give the same family twice, and a
    // plain `UNION` would merge them into one row and hide a missing one.
    const arrived = `SELECT family_id FROM rows WHERE tab = 'children' UNION ALL
                     SELECT family_id FROM photos`;
    const ours = { family_id: family.id };
    expect(service.service.db.all(arrived)).toEqual([ours, ours]);
    // Asking again for this family doesn't make a second one.
    expect(await phone.session.createFamily('Another')).toMatchObject({ name: 'Another' });
    expect(await phone.children.countChildren()).toBe(0);
    expect((await phone.session.fetchMe()).families).toHaveLength(2);
  });

  test.each([
    ['', false],
    [', also in the place of what was given up and got through after all', true],
  ])('what is entered while the family changes stays with the one before%s', async (_, isSent) => {
    // By default this slot counts 0, and no change would ever seem to be lost. Here it has to see
    // what is really pending.
    phone.scope.countUnsentSlot.fill(phone.sync.pendingCount);
    // Everything is downloaded here, so the sync below only sends. That changes no data on the
    // phone, which has to notice all the same that fewer changes can be lost.
    await phone.syncs();
    // In this case Leo is unsent when the change of family begins, gets through before the answer,
    // and then Mia is written. One change is pending before and one after, so a comparison of
    // numbers alone would take Mia for the loss that was already accepted.
    if (isSent) await phone.children.upsertChild({ name: 'Leo', birthday: null });
    service.between = async ({ path }, answer) => {
      if (path !== '/family/create') return answer();
      if (isSent) await phone.syncs();
      const answered = await answer();
      await phone.children.upsertChild({ name: 'Mia', birthday: null });
      return answered;
    };
    const { family } = await phone.session.fetchMe();
    await phone.session.createFamily('Another');
    expect((await phone.session.fetchMe()).family.name).toBe('Another');
    expect(await phone.children.countChildren()).toBe(0);
    await phone.session.switchFamily(family.id);
    await phone.syncs();
    expect(await phone.children.countChildren()).toBe(isSent ? 2 : 1);
  });

  test('a browser that asks for another family twice gets one', async () => {
    service.between = async ({ path }, answer) => {
      const first = await answer();
      // Runs the same request a second time and passes on the second answer. The two families
      // counted below are the user's first one and a single new one.
      return path === '/family/create' ? answer() : first;
    };
    expect(await phone.session.createFamily('Another')).toMatchObject({ name: 'Another' });
    expect((await phone.session.fetchMe()).families).toHaveLength(2);
  });

  test('a deleted account leaves nothing behind, its inbox included, but only once it is deleted', async () => {
    phone.capsule.notify('From Mum');
    await phone.syncs();
    await phone.children.upsertChild({ name: 'Mia', birthday: null });
    // The request never reaches the service, and the phone gets an empty answer instead. That
    // doesn't prove that the account is gone, so everything has to stay.
    service.between = async ({ path }, answer) =>
      path === '/me/deactivate' ? new Response('') : answer();
    await expect(phone.session.deactivateAccount()).rejects.toThrow();
    expect(await phone.children.countChildren()).toBe(1);

    service.between = async ({ path }, answer) => {
      const answered = await answer();
      // This time the account really is deleted and only the answer is lost. The phone has to find
      // that out and clean up all the same.
      if (path === '/me/deactivate') throw new Error('The network connection was lost');
      return answered;
    };
    await phone.session.deactivateAccount();
    const db = await phone.db.getDb();
    const left = await db.getAll<{ key: string }>(`SELECT key FROM kv WHERE key LIKE 'inbox%'`);
    expect(left).toEqual([]);
    expect(await phone.db.hasFamilyData()).toBe(false);
    expect(await phone.token.getToken()).toBeNull();
  });

  // The columns are the account that signs in before the end is heard of, if any, and the number
  // of children left. In the third row nobody is signed in at the end, just as in the first, but
  // the data is that of another user. A missing token is therefore not enough to allow the wipe,
  // and `forgetAccount` compares the user's id.
  test.each([
    ['its last phone, signed out by then, keeps nothing', null, 0],
    ['whoever has signed in since keeps everything', '13800000002', 1],
    ['whoever has come and gone since does so too', '13800000003', 1],
  ])('an account’s end that is heard of late: %s', async (_, next, children) => {
    await phone.children.upsertChild({ name: 'Mia', birthday: null });
    service.between = async ({ path }, answer) => {
      const answered = await answer();
      if (path !== '/me/deactivate') return answered;
      // The service refuses this sync, since the account is gone, and so the phone signs out.
      await phone.sync.sync();
      if (!next) throw new Error('The network connection was lost');
      await phone.signIn(next);
      await phone.children.upsertChild({ name: 'Leo', birthday: null });
      if (next === '13800000003') await phone.session.logout();
      return answered;
    };
    const ended = phone.session.deactivateAccount();
    await (next ? expect(ended).rejects.toThrow('superseded') : ended);
    expect(await phone.children.countChildren()).toBe(children);
  });

  test('a child’s device stays the child’s when the service moves it by itself', async () => {
    const child = await phone.children.upsertChild({ name: 'Mia', birthday: null });
    await phone.syncs();
    await phone.family.agreeChildDeviceConsent(child, '2026-11-05');
    const { code } = await phone.family.createChildPairCode(child);
    const tablet = await openPhone(service);
    await tablet.session.pairChildDevice(code);
    // `adoptFamily` passes no child on to `ensureFamilyScope`. Without `keepsChild` the cached
    // child would be replaced by null, and the tablet would no longer count as a child's.
    await tablet.session.rescopeSession();
    expect(await tablet.access.getMyAccess()).toMatchObject({
      isChild: true,
      childId: child,
      isManager: false,
    });
    tablet.close();
  });

  /** Gran's phone has asked for her family to become part of this one. */
  async function withGran() {
    const gran = await openPhone(service);
    await gran.signIn('13800000002');
    await gran.syncs();
    const { family } = await phone.session.fetchMe();
    await gran.family.requestMerge(family.invite_code, 'theirs');
    // A function, so that each test decides what happens before the merge. Gran's phone isn't told
    // here; it finds out by itself later.
    const accept = async () => {
      const { merge } = (await phone.session.fetchMe()).family;
      await phone.family.respondMerge(merge!.id, 'accept');
    };
    return { gran, family, accept };
  }

  test('what a phone had yet to send moves along when its family becomes part of another', async () => {
    const { gran, family, accept } = await withGran();
    await gran.children.upsertChild({ name: 'Leo', birthday: null });
    const shelf = await gran.places.createLocation('Hall', await plainPhoto());
    // More than the service takes at once.
    const db = await gran.db.getDb();
    // The logs are written as unsent by `dirty`. `sendAlong` collects up to 500 rows at once, so
    // 1100 logs take at least three rounds.
    await db.run(
      `WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 1100)
       INSERT INTO reading_logs (id, book_id, read_at, dirty)
       SELECT 'log' || i, 'owl', '2026-03-01T19:00:00', 1 FROM n`,
    );
    await accept();

    // The first try to send the changes to the other family fails, and none may be lost by that.
    service.between = async ({ path }, answer) => {
      // The sync before the rescope has to get through, as gran's phone learns of the merge by it.
      // The first one after it fails, and `between` is cleared first so that only this one does.
      if (path !== '/sync' || !service.heard.includes('POST /auth/rescope')) return answer();
      service.between = null;
      throw new Error('The network connection was lost');
    };
    expect((await gran.sync.sync()).error).toBeTruthy();
    await gran.syncs();
    expect(gran.told()[0]).toContain(family.name);
    for (const one of [phone, gran]) {
      await one.syncs();
      expect((await one.children.listChildren()).map(({ name }) => name)).toEqual(['Leo']);
    }
    const logs = `SELECT COUNT(*) AS n FROM rows WHERE tab = 'reading_logs'`;
    // Exactly 1100: fewer would mean that rows were settled without being sent, more that a
    // repeated batch was stored twice.
    expect(service.service.db.get(logs)).toEqual({ n: 1100 });
    const places = `SELECT data ->> 'photo_url' AS photo FROM rows WHERE id = ?`;
    expect(service.service.db.get(places, shelf)).toEqual({ photo: expect.any(String) });
    gran.close();
  });

  test('a hotspot that says no in the middle of a merge takes nothing away', async () => {
    const { gran, accept } = await withGran();
    await gran.children.upsertChild({ name: 'Leo', birthday: null });
    await accept();
    // `send` gives up what the service refuses for good, and the rows then count as settled. These
    // statuses come from a stranger, so they must not be taken for such a refusal, or Leo would be
    // wiped without having arrived. `NOTHING_NEW` picks out the requests that `sendAlong` makes.
    for (const status of [403, 404, 413]) {
      service.between = async ({ path, body }, answer) =>
        path === '/sync' && body.since === NOTHING_NEW ? strangersAnswer(status) : answer();
      expect((await gran.sync.sync()).error).toBeTruthy();
    }
    service.between = null;
    await gran.syncs();
    await phone.syncs();
    expect(await phone.children.countChildren()).toBe(1);
    gran.close();
  });

  test('what else a phone keeps goes on in the new family, as does what is written on the way', async () => {
    const { gran, accept } = await withGran();
    const { id } = await gran.books.addLocalBook({ isbn: '9787530000014', title: PENDING_TITLE });
    await gran.readings.oweReading(id, { intent: 'checkin' });
    await gran.pages.savePageEvidenceDraft({ bookId: id, images: ['page'] });
    await accept();
    const written = ['Leo', 'Mia'];
    service.between = async ({ path, body }, answer) => {
      const answered = await answer();
      // `pop` runs only for syncs that start from `NOTHING_NEW`: after the first of them Mia is
      // written, after the second Leo, and then the list is empty. Each child comes too late for
      // the batch just sent, so `sendAlong` has to go round again.
      const name = path === '/sync' && body.since === NOTHING_NEW && written.pop();
      if (name) await gran.children.upsertChild({ name, birthday: null });
      return answered;
    };
    await gran.syncs();
    await phone.syncs();
    const names = (await phone.children.listChildren()).map(({ name }) => name);
    expect(names.sort()).toEqual(['Leo', 'Mia']);
    const [book] = await phone.rows.rowsOf('books', `isbn = '9787530000014'`);
    // The other family has this book under an id of its own. The owed reading and the draft must
    // survive the wipe, which `keepWork` is for, and must point to the new id afterwards.
    expect(book!.id).not.toBe(id);
    expect(await gran.readings.owedReadings.list()).toMatchObject([{ bookId: book!.id }]);
    expect(await gran.pages.getPageEvidenceDraft(book!.id as string)).not.toBeNull();
    gran.close();
  });

  test('a change of family that meets a merge takes nothing away', async () => {
    const { gran, accept } = await withGran();
    await gran.children.upsertChild({ name: 'Leo', birthday: null });
    await accept();
    service.between = async ({ path }, answer) => {
      const answered = await answer();
      // The phone asks for a new family without knowing that its own has just been absorbed, and
      // doesn't hear the answer. Leo must still end up in the merged family.
      if (path === '/family/create') throw new Error('The network connection was lost');
      return answered;
    };
    await expect(gran.session.createFamily('Another')).rejects.toThrow();
    await gran.syncs();
    await phone.syncs();
    expect(await phone.children.countChildren()).toBe(1);
    gran.close();
  });

  // The slot refuses in both rows. Gran is the same user and her family is among the absorbed
  // ones, so `finishAuth` takes the unsent changes along without asking. For another account the
  // question comes, and the refusal leaves the phone signed out with Leo still unsent.
  test.each([
    ['who had signed out with it', '13800000002', true],
    ['but not by somebody else', '13800000004', false],
  ])('after a merge, what was unsent is taken along by a sign-in, %s', async (_, who, isSent) => {
    const { gran, accept } = await withGran();
    await gran.session.logout();
    await gran.children.upsertChild({ name: 'Leo', birthday: null });
    await accept();
    gran.scope.confirmLossSlot.fill(async () => 'refused');
    await gran.signIn(who);
    expect(await gran.token.getToken()).toEqual(isSent ? expect.any(String) : null);
    await phone.syncs();
    expect(await phone.children.countChildren()).toBe(isSent ? 1 : 0);
    gran.close();
  });

  // The columns are the child that the tablet is paired as afterwards, whether its log arrives,
  // and the children that the other home has already. `finishAuth` takes the tablet's user for the
  // same one if its id is the answer's `user_id` or among `same_users`. As a sibling's, it would
  // have to ask, and is refused.
  test.each([
    ['the same child’s', 'Leo', true, []],
    ['a sibling’s', 'Mia', false, []],
    ['a child’s with one in either home', 'Leo', true, ['Leo']],
  ])('after a merge, a tablet paired as %s brings what it alone has', async (...of) => {
    const [, pairedAs, isSent, children] = of;
    const { gran, accept } = await withGran();
    const pairsFor = async (name: string, parent = gran) => {
      const child = (await parent.children.listChildren()).find((one) => one.name === name)!;
      await parent.family.agreeChildDeviceConsent(child.id, '2026-11-05');
      return (await parent.family.createChildPairCode(child.id)).code;
    };
    for (const name of children) {
      await phone.children.upsertChild({ name, birthday: null });
      await phone.syncs();
      const other = await openPhone(service);
      await other.session.pairChildDevice(await pairsFor(name, phone));
      other.close();
    }
    for (const name of ['Leo', 'Mia']) await gran.children.upsertChild({ name, birthday: null });
    await gran.syncs();
    const tablet = await openPhone(service);
    await tablet.session.pairChildDevice(await pairsFor('Leo'));
    await tablet.syncs();
    await tablet.session.logout();
    // Written after signing out, so no other device has this log.
    await tablet.logs.addReadingLog(idOf('ducks'), null, 10);
    await accept();
    // Gran's phone has to be in the merged family first, because it makes the next pairing code.
    await gran.syncs();
    tablet.scope.confirmLossSlot.fill(async () => 'refused');
    await tablet.session.pairChildDevice(await pairsFor(pairedAs));
    expect(await tablet.token.getToken()).toEqual(isSent ? expect.any(String) : null);
    await phone.syncs();
    expect(await phone.rows.rowsOf('reading_logs')).toHaveLength(isSent ? 1 : 0);
    gran.close();
    tablet.close();
  });

  test('who signs out while a change of family is under way stays signed out', async () => {
    for (const isLost of [false, true]) {
      await phone.signIn('13800000001');
      service.between = async ({ path }, answer) => {
        const answered = await answer();
        if (path !== '/family/create') return answered;
        // All this happens between the service's answer and its arrival. The answer belongs to a
        // session that has ended, so it must not touch the second account or its child, whether it
        // arrives or gets lost.
        await phone.session.logout();
        await phone.signIn('13800000002');
        await phone.children.upsertChild({ name: 'Mia', birthday: null });
        if (isLost) throw new Error('The network connection was lost');
        return answered;
      };
      await expect(phone.session.createFamily('Another')).rejects.toThrow('superseded');
      expect((await phone.session.fetchMe()).phone).toBe('13800000002');
      expect(await phone.children.countChildren()).toBe(1);
    }
  });

  test('a member who was removed goes on in a family of their own, and is told', async () => {
    const { family } = await phone.session.fetchMe();
    const dad = await openPhone(service);
    await dad.signIn('13800000002');
    await dad.session.joinFamilyByCode(family.invite_code);
    expect((await dad.access.getMyAccess()).pending).toBe(true);
    const { members } = (await phone.session.fetchMe()).family;
    await phone.family.approveMember(members[1]!.id);
    await phone.children.upsertChild({ name: 'Mia', birthday: null });
    await phone.syncs();
    await dad.syncs();
    expect(await dad.children.countChildren()).toBe(1);

    await phone.family.removeMember(members[1]!.id);
    service.between = async ({ path }, answer) => {
      const answered = await answer();
      if (path !== '/auth/rescope') return answered;
      // Only the first answer is lost. The service has already moved dad by then, and the next
      // sync must still clear the phone and tell him.
      service.between = null;
      throw new Error('The network connection was lost');
    };
    expect((await dad.sync.sync()).error).toBeTruthy();
    await dad.syncs();
    expect(await dad.children.countChildren()).toBe(0);
    expect(dad.told()[0]).toBe(`你已不在「${family.name}」`);
    dad.close();
  });

  test('who was let in waits until the family’s books are there, however often that takes', async () => {
    const { family } = await phone.session.fetchMe();
    await phone.children.upsertChild({ name: 'Mia', birthday: null });
    await phone.syncs();
    const dad = await openPhone(service);
    await dad.signIn('13800000002');
    await dad.session.joinFamilyByCode(family.invite_code);
    await dad.session.fetchMe();
    // A member who waits isn't told how much the family has. If the phone kept counts of zero, the
    // shelf would look empty.
    expect(await dad.kv.kvGet('family_overview')).toBeNull();
    const { members } = (await phone.session.fetchMe()).family;
    await phone.family.approveMember(members[1]!.id);

    service.between = async ({ path }, answer) => {
      if (path !== '/sync') return answer();
      service.between = null;
      throw new Error('The network connection was lost');
    };
    // The first round loses the sync's answer: dad has been let in, but nothing is there yet, so
    // he still counts as waiting. The second round brings Mia, and only then does the waiting end.
    for (const children of [0, 1]) {
      await dad.session.fetchMe();
      await dad.sync.waitForSyncIdle();
      expect((await dad.access.getMyAccess()).pending).toBe(children === 0);
      expect(await dad.children.countChildren()).toBe(children);
    }
    dad.close();
  });

  test('an answer for the former account changes nothing for the one that has signed in since', async () => {
    let arrives = () => {};
    const asked = new Promise<void>((resolve) => {
      service.between = async ({ path }, answer) => {
        const reply = await answer();
        if (path !== '/auth/rescope') return reply;
        resolve();
        // `asked` is resolved just before this, but whoever awaits it goes on only after the
        // current step. `arrives` is therefore set by the time the test calls it.
        await new Promise<void>((go) => (arrives = go));
        return reply;
      };
    });
    const late = phone.session.rescopeSession();
    await asked;
    await phone.signIn('13800000003');
    // Read while the late answer is still held back, so it is the new account's family that must
    // be unchanged afterwards.
    const family = await phone.kv.kvGet('active_family_id');
    arrives();
    await expect(late).rejects.toThrow('superseded');
    expect(await phone.kv.kvGet('active_family_id')).toBe(family);
  });
});
