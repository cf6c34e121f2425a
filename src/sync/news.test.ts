/*
 * Checks which news from the service reaches the user, in which words and with which route, and
 * that nothing is told twice. The tests hand made-up answers straight to the `adopt…` functions,
 * or to `findNews` and then an `announce…` function, and read the outcome with `told()`. Since
 * `told()` returns only what has come since its last call, the order of calls within a test
 * matters. Before each test the local data is reset to one parent with one child, Mia.
 */
import { type Broadcast, type ChildNotice } from '@/api/wire/sync';
import { getCapsuleState } from '@/capsule';
import { resetLocalData } from '@/store/db';
import { kvSet } from '@/store/kv';

import { setClock } from '../../tests/support/clock';
import { insert, insertBooks } from '../../tests/support/rows';
import { told } from '../../tests/support/told';

import { adoptBroadcasts, resolveLink } from './broadcasts';
import { adoptBuiltinCopy, builtinText } from './builtin-copy';
import { adoptChildNotices } from './child-notices';
import { findNews } from './page-news';
import { announceMergedSets, announceWishEvents } from './family-events';
import { adoptComplaintUpdates, adoptCredentialChanges } from './service-news';
import { getMyAccess } from '@/api/access';
import { setCurrentUiLang } from '@/strings';

beforeEach(async () => {
  await resetLocalData();
  await kvSet('user_id', 'mum');
  await kvSet('active_family_id', 'ours');
  await insert('children', { id: 'mia', name: 'Mia' });
  // Drops whatever an earlier test has left to be told.
  await told();
});

const titles = async () => (await told()).map(([title]) => title);

describe('messages of the service', () => {
  const today: Broadcast = { id: 'today', title: { zh: '今天' }, at: '2026-05-01 08:00:00' };
  const old: Broadcast = { id: 'old', title: { zh: '旧的' }, at: '2026-04-01 08:00:00' };
  // The clock stands on the day of `today`, so `old` is a month old.
  beforeEach(() => setClock('2026-05-01T12:00:00'));
  afterEach(() => jest.useRealTimers());

  test('each comes once, and a new phone doesn’t announce old ones', async () => {
    await adoptBroadcasts([today, old], [], []);
    // Both messages are kept, but only the recent one counts as unseen and gives a notice.
    expect(getCapsuleState()).toMatchObject({ unseen: 1, notice: { title: '今天' } });
    expect(await titles()).toEqual(['旧的', '今天']);
    await adoptBroadcasts([today, old], [], []);
    expect(await titles()).toEqual([]);
  });

  test('one that is withdrawn leaves the inbox and never comes back', async () => {
    await adoptBroadcasts([today], [], []);
    // The second argument lists withdrawn ids. The call after it sends the message again without
    // that list, so the phone must have remembered the withdrawal.
    await adoptBroadcasts([today], ['today'], []);
    await adoptBroadcasts([today], [], []);
    expect(await titles()).toEqual([]);
  });

  test('bulletins stay pinned for as long as they are sent', async () => {
    const bulletin = {
      id: 'b',
      title: { zh: '维护' },
      ends_ts: 9,
      link: 'app:book/9787000000010',
      button: { zh: '看看' },
    };
    await adoptBroadcasts([], [], [bulletin]);
    // `ends_ts` is in seconds and `endsAt` in milliseconds, so 9 becomes 9000.
    expect(getCapsuleState().pins).toMatchObject([
      { title: '维护', route: '/open-book?isbn=9787000000010', action: '看看', endsAt: 9000 },
    ]);
    // Without a list of broadcasts the pins stay, although the list of bulletins is empty. Only
    // the next call, where all lists are given, clears them.
    await adoptBroadcasts(undefined, [], []);
    expect(getCapsuleState().pins).toHaveLength(1);
    await adoptBroadcasts([], [], []);
    expect(getCapsuleState().pins).toEqual([]);
  });

  // A link leads somewhere only if it is https or a known `app:` name with a well-formed id:
  // capitals in an article's id or a book number starting with 9777 give null. `app:constructor`
  // makes sure that names which every object inherits are not taken for known ones.
  test.each([
    ['https://wrenfold.example/a', 'https://wrenfold.example/a'],
    ['http://wrenfold.example/a', null],
    ['javascript:alert(1)', null],
    ['app:scan_inventory', '/scan?mode=inventory'],
    [
      'app:article/0b6e1b5a-1111-4222-8333-444444444444',
      '/article/0b6e1b5a-1111-4222-8333-444444444444',
    ],
    ['app:article/0B6E1B5A-1111-4222-8333-444444444444', null],
    ['app:book/9777000000010', null],
    ['app:list/../../me', null],
    ['app:constructor', null],
  ])('%s leads to %s', async (link, route) => {
    expect(resolveLink(link, await getMyAccess())).toBe(route);
  });
});

test('parents hear what a child changed on its own device, three at a time', async () => {
  const notice = (id: string, more: Partial<ChildNotice> = {}): ChildNotice => ({
    id,
    kind: 'manual_log',
    child_id: 'mia',
    n: 2,
    ...more,
  });
  const detail = { minutes: 15, focuses: [] };
  const notices = [
    notice('a', { kind: 'plan', detail }),
    ...['b', 'c', 'd', 'e'].map((id) => notice(id)),
  ];
  await adoptChildNotices(notices, { announce: true });
  // Five notices come in and three are told: the plan and two of the four logs. The second call
  // tells nothing, so the two left over count as dealt with and don't follow later.
  expect(await told()).toEqual([
    ['Mia调整了阅读计划', '每天 15 分钟 · 不设侧重', '/(tabs)/plan'],
    ...Array(2).fill(['Mia自己记了 2 次阅读', expect.any(String), '/(tabs)/logs']),
  ]);
  await adoptChildNotices(notices, { announce: true });
  expect(await told()).toEqual([]);
});

test('a new phone tells no old complaints, but always who changed the sign-in', async () => {
  const complaint = (id: string) => ({ id, kind: 'book', action: 'restricted' });
  // The first call on a new phone only notes what is there. Of the next five, `a` is known and `b`
  // has no action yet, which leaves three to tell.
  await adoptComplaintUpdates([complaint('a')]);
  await adoptComplaintUpdates([
    { ...complaint('b'), action: null },
    ...['a', 'c', 'd', 'e'].map(complaint),
  ]);
  expect(await told()).toEqual(Array(3).fill(['你的投诉有结果了', expect.any(String), '/reports']));
  // Unlike complaints, a changed sign-in is told at the very first call.
  await adoptCredentialChanges([{ id: 'x', kind: 'phone', masked: '138****0001' }]);
  expect(await told()).toEqual([['登录手机号已改成 138****0001', expect.any(String), '/sessions']]);
});

test('a child’s wish reaches the parents, and their answer the child', async () => {
  await insertBooks({ id: 'bear', title: 'Bear' });
  await insert('wishlist', { id: 'w', book_id: 'bear', child_id: 'mia', review_status: 'pending' });
  const wish = { id: 'w', book_id: 'bear', child_id: 'mia', rev: 2 };
  const hear = async (row: object, isChild: boolean) => {
    const changes = { wishlist: [{ ...wish, ...row }] };
    const answer = { cursor: 1, id_map: {}, changes };
    // Nothing here stores the answer, so the local wish stays `pending` for all three cases.
    await announceWishEvents((await findNews(answer, { historic: false, isChild })).wishes);
    return told();
  };
  // The id `new` has no local row, which makes it a fresh request. The next case uses the known,
  // still pending wish and stays silent.
  expect(await hear({ id: 'new', review_status: 'pending' }, false)).toMatchObject([
    [expect.stringContaining('Mia想读'), expect.any(String), '/book/bear'],
  ]);
  expect(await hear({ review_status: 'pending' }, false)).toEqual([]);
  expect(await hear({ review_status: 'declined', review_reason: 'other' }, true)).toMatchObject([
    [expect.stringContaining('先不看'), null, '/book/bear'],
  ]);
});

test('the service may replace a text, in the language that is read', async () => {
  await adoptBuiltinCopy({
    contrib_badge: { enabled: false, zh: { many: '{n} 枚，{n}！', one: ' ' } },
  });
  // A text can be switched off and still be replaced. Each `{n}` is filled in, and a text of
  // blanks counts as none.
  const text = await builtinText('contrib_badge');
  expect([text.enabled, text.get('many', { '{n}': 3 }), text.get('one')]).toEqual([
    false,
    '3 枚，3！',
    null,
  ]);
  setCurrentUiLang('en');
  // Only Chinese was sent, and it is not used as a substitute for English.
  expect((await builtinText('contrib_badge')).get('many')).toBeNull();
  // The language outlives the test, and the next one expects Chinese.
  setCurrentUiLang('zh');
});

test('only a set that all families share is said to help the others', async () => {
  await insertBooks({ id: 'shared', meta_source: 'catalog' }, { id: 'own', meta_source: 'manual' });
  await announceMergedSets(['shared', 'own'].map((into) => ({ title: 'Ours', into })));
  const helps = expect.stringContaining('别的家庭');
  expect((await told()).map(([, detail]) => detail)).toEqual([helps, null]);
});
