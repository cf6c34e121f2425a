/*
 * Checks what the user of a phone may do, which news a family hears when its data changes, and
 * whose name stands under a log. The tests call the real functions against the local store, which
 * is emptied before each of them. Settings and snapshots go in through the setters and
 * `adoptFamilySnapshot`, and the results are read back with `getMyAccess` or, for news, with
 * `told`.
 */
import { insert } from '../../tests/support/rows';
import { told } from '../../tests/support/told';
import { resetLocalData } from '@/store/db';
import { kvSet } from '@/store/kv';

import {
  getMyAccess,
  setCachedChildId,
  setCachedChildPerms,
  setCachedMembership,
  setCachedPerms,
} from './access';
import { setChildAccountIds, signerLabel } from './family-members';
import { adoptFamilySnapshot, adoptInvites } from './family-snapshot';
import { type FamilyMember, type FamilySnapshot } from './wire/family';

const ALL = { log: true, inventory: true, plan: true, invite: true };

/**
 * `relation` repeats the id and `display_name` is empty, so the news below call people by their
 * id, as in `guest已加入家庭`.
 */
const member = (id: string, more: Partial<FamilyMember> = {}): FamilyMember => ({
  id,
  role: 'member',
  relation: id,
  display_name: '',
  perms: ALL,
  membership_status: 'active',
  ...more,
});

// `me` ties the member of that id to this phone. The child is needed because `canLog` is false in
// a family without children, whatever the permissions say.
beforeEach(async () => {
  await resetLocalData();
  await kvSet('user_id', 'me');
  await insert('children', { id: 'mia', name: 'Mia' });
});

test('what nobody has taken away is granted, and who waits may do nothing', async () => {
  // Nothing is stored yet, so the permissions fall back to `ALL`. Whoever isn't known to have the
  // role `member` counts as a manager.
  expect(await getMyAccess()).toMatchObject({ perms: ALL, isManager: true, canLog: true });
  await adoptFamilySnapshot(
    { members: [member('me', { perms: { ...ALL, plan: false } })] },
    { announce: false },
  );
  expect(await getMyAccess()).toMatchObject({ perms: { ...ALL, plan: false }, isManager: false });
  // Null counts as not mentioned, so `log` is granted. `plan` is granted again too: stored
  // permissions replace those of the member record as a whole and aren't merged with them.
  await setCachedPerms({ log: null, inventory: false });
  expect((await getMyAccess()).perms).toEqual({ ...ALL, inventory: false });
  // Waiting outranks the stored permissions, and `canLog` falls with `log`.
  await setCachedMembership('pending');
  expect(await getMyAccess()).toMatchObject({
    perms: { log: false, inventory: false, plan: false, invite: false },
    pending: true,
    isManager: false,
    canLog: false,
  });
});

test('a child’s device may do what the parents allow', async () => {
  // Of the stored permissions a child's device takes over `inventory` alone. `log` is always on
  // there, `plan` and `invite` always off.
  await setCachedPerms({ inventory: false });
  await setCachedChildId('mia');
  expect(await getMyAccess()).toMatchObject({
    perms: { log: true, inventory: false, plan: false, invite: false },
    childPerms: { plan: true, badges: true, manualLog: false },
    isChild: true,
    childId: 'mia',
    isManager: false,
    canLog: true,
  });
  // Here null means refused, unlike in `setCachedPerms`: a key that is present is turned into a
  // boolean, and only a missing one, such as `badges`, keeps its default.
  await setCachedChildPerms({ manual_log: true, plan: null });
  expect((await getMyAccess()).childPerms).toEqual({ plan: false, badges: true, manualLog: true });
  // `undefined` leaves the stored child in place, while null clears it and makes this a grown-up's
  // phone again.
  await setCachedChildId(undefined);
  expect((await getMyAccess()).isChild).toBe(true);
  await setCachedChildId(null);
  expect((await getMyAccess()).isChild).toBe(false);
});

const before: FamilySnapshot = {
  name: 'Home',
  members: [
    member('me', { relation: '爸爸' }),
    member('granny'),
    member('guest', { membership_status: 'pending' }),
  ],
  merge_incoming: null,
};
/**
 * Copies the list with one member altered, so `before` stays the same for every row of the table.
 */
const change = (id: string, more: Partial<FamilyMember>) =>
  before.members.map((one) => (one.id === id ? { ...one, ...more } : one));
const asOwner = { role: 'owner', relation: '爸爸' } as const;

// Each row gives the case, the fields that differ from `before`, and the exact news as title,
// detail and route. In `before` the user is an ordinary member, so a new applicant brings no news.
test.each<[string, Partial<FamilySnapshot>, (string | null)[][]]>([
  [
    'somebody is let in',
    { members: change('guest', { membership_status: 'active' }) },
    [['guest已加入家庭', '书架和打卡从现在起大家共享', '/family']],
  ],
  [
    'somebody leaves',
    { members: before.members.filter(({ id }) => id !== 'granny') },
    [['granny已离开家庭', '历史打卡的署名会原样保留', '/family']],
  ],
  [
    'applicants concern managers only',
    { members: [...before.members, member('new', { membership_status: 'pending' })] },
    [],
  ],
  [
    'a new role says it all',
    { members: change('me', { role: 'admin', perms: { ...ALL, log: false } }) },
    [['你已被设为管理员', '可以确认新成员，调整称谓和权限', '/family']],
  ],
  [
    'changed permissions are named',
    { members: change('me', { perms: { ...ALL, log: false, invite: false } }) },
    [['你的权限有调整', '阅读打卡：已关闭 · 邀请家人：已关闭', '/family']],
  ],
  [
    'a new name, and a merge that the owner decides on',
    {
      name: 'Nest',
      members: change('me', asOwner),
      merge_incoming: { id: 'm', from_name: 'Den' },
    },
    [
      ['你已成为超级管理员', '原来的超级管理员把家庭转给了你', '/family'],
      ['家庭改名为「Nest」', null, '/family'],
      ['「Den」家发来合并请求', '去设置页查看，由超级管理员确认或拒绝', '/family'],
    ],
  ],
])('the family hears once: %s', async (_, after, expected) => {
  // The first snapshot has nothing to be compared with, so it stays silent even with `announce`.
  // The changed one is adopted twice to show that the repetition adds nothing.
  await adoptFamilySnapshot(before, { announce: true });
  expect(await told()).toEqual([]);
  await adoptFamilySnapshot({ ...before, ...after }, { announce: true });
  await adoptFamilySnapshot({ ...before, ...after }, { announce: true });
  expect(await told()).toEqual(expected);
});

test('an invitation that comes back is news again', async () => {
  const invite = { id: 'i', family_name: 'Den' };
  // The first list brings news and the second repeats it. The empty one makes the phone forget the
  // invitation, so the last counts as new: two in all.
  for (const invites of [[invite], [invite], [], [invite]]) {
    await adoptInvites(invites, { announce: true });
  }
  expect(await told()).toHaveLength(2);
});

test('a log is signed with today’s name, unless somebody else was typed', () => {
  const members = [member('me', { relation: '妈妈', display_name: 'Ann' })];
  setChildAccountIds(['mia']);
  const signed = (user_id: string | null, user_name: string | null) =>
    signerLabel({ user_id, user_name }, members);
  // ` Ann ` matches the member's own name once trimmed, so today's 妈妈 replaces it. 外婆 is a
  // different name and stays as typed.
  expect([signed('me', ' Ann '), signed('me', null), signed('me', '外婆')]).toEqual([
    '妈妈',
    '妈妈',
    '外婆',
  ]);
  // A child's account and an unknown one without a name give no label. Without any account, the
  // typed name is all there is.
  expect([signed('mia', 'Mia'), signed('gone', ''), signed(null, '外婆')]).toEqual([
    null,
    null,
    '外婆',
  ]);
});
