/*
 * Checks the contribution badges in two halves. The first feeds hand-made records to the pure
 * functions that work out titles, next steps, cells and sheet texts. The second loads badges from
 * a test service and looks at what the user is told, what is stored, and what happens if the
 * family changes during a request. There, `service.between` sits between request and answer, so a
 * test can alter the answer or act while it is pending.
 */
import { setToken } from '@/api/token';
import { type ContribBadge, type FamilyBadges } from '@/api/wire/contributions';
import { moveScopeEpoch, tellLocalScopeWiped } from '@/lib/scope';
import { localDataRev, resetLocalData } from '@/store/db';
import { en } from '@/strings/en';

import { signIn } from '../../../tests/support/sign-in';
import { serviceForTest, type TestService } from '../../../tests/support/service';
import { told } from '../../../tests/support/told';
import { contribDetails, contribTimeline } from './contrib-details';
import { cachedBadges, loadBadges } from './family-badges';
import { actionVisible, haveOf, nextOf, recentContrib, withTitles } from './rules';
import { specialCells } from './special-cells';
import { contribHow } from './texts';

/**
 * The id is made from key and tier, so two badges without a tier need their own ids through
 * `more`.
 */
const badge = (key: string, tier: number | null, date: string, more = {}): ContribBadge => ({
  id: `${key}-${tier}`,
  key,
  tier,
  date,
  seen: true,
  ...more,
});

/**
 * Only two series have tiers here. Any other key, such as `c_covers`, stands for a series the
 * service doesn't describe.
 */
const record = (change: Partial<FamilyBadges>): FamilyBadges => ({
  badges: [],
  have: {},
  tiers: { c_first: [1, 10, 50, 200], c_reach: [1, 10] },
  guide_near: null,
  allround: { have: 2, need: 4 },
  founder_window: null,
  top: [],
  ...change,
});

test('a title comes with its badge, whatever the service says about titles', () => {
  // The title arrives with a date from 2020 but must take that of the tier 500 badge it belongs
  // to. The 50 notes earn no title.
  const badges = withTitles([
    badge('c_title_first', null, '2020-01-01'),
    badge('c_first', 500, '2025-05-05'),
    badge('c_notes', 50, '2025-05-05'),
  ]);
  expect(badges.map(({ id, date }) => `${id} ${date}`)).toEqual([
    'c_title_first 2025-05-05',
    'c_first-500 2025-05-05',
    'c_notes-50 2025-05-05',
  ]);
  expect(recentContrib({ badges })[0].id).toBe('c_title_first');
});

// Badges count as proof: with a count of 7 but the badge for 10 in hand, `have` is 10, so 40
// remain and progress is 10 / 50. A count of 12 is ahead of the badge and is used as it is, giving
// 12 / 50.
test.each([
  ['ahead of its badges', 12, { have: 12, tier: 50, remaining: 38, progress: 0.24 }],
  ['behind its badges', 7, { have: 10, tier: 50, remaining: 40, progress: 0.2 }],
])('a count that is %s', (_, c_first, next) => {
  const badges = [badge('c_first', 10, '2025-02-02'), badge('c_first', 1, '2025-01-01')];
  const of = record({ badges, have: { c_first } });
  expect(nextOf(of, 'c_first')).toMatchObject(next);
  expect([haveOf(of, 'c_covers'), nextOf(of, 'c_covers')]).toEqual([0, null]);
  expect([actionVisible(record({}), 'c_first'), actionVisible(of, 'c_covers')]).toEqual([
    true,
    false,
  ]);
  // Picking the series selects its highest badge, so the mark for the current step falls on 10.
  // The step 50 is the next one and has no gap.
  const steps = contribTimeline(en, contribDetails(en, { kind: 'series', key: 'c_first' }, of), of);
  expect(steps.map(({ label, right }) => `${label} ${right}`)).toEqual([
    '1 ',
    '10 32 days · this one',
    '50 ',
  ]);
});

test('special badges: earned twice, on their way, and those that can’t be earned any more', () => {
  const book = { id: 'b', title: 'Thunder', cover_url: null };
  const safety = [
    badge('c_safety', null, '2025-01-01', { id: 's1', book, detail: { tag: 'scary' } }),
    badge('c_safety', null, '2025-03-01', { id: 's2', book: { ...book, id: 'c' } }),
  ];
  // There is neither a founder badge nor a founder window, and the expected cells have no
  // `c_founder` among them.
  const of = record({ badges: safety, guide_near: { have: 8, need: 20 } });
  expect(specialCells(en, of).map(({ key, sub }) => `${key}: ${sub}`)).toEqual([
    'c_safety: 2 times',
    'c_guide: 8 / 20 families',
    'c_idea: null',
    'c_allround: 2 of 4 kinds done',
    'c_title_first: 0 / 500',
    'c_title_named: 0 / 50',
    'c_title_covers: 0 / 50',
    'c_title_fixes: 0 / 50',
    'c_title_pages: 0 / 50',
    'c_title_volumes: 0 / 50',
  ]);
  // The second badge is picked, yet the books of both are listed. That one has no tag, hence the
  // null.
  const { books } = contribDetails(en, { kind: 'badge', badge: safety[1] }, of);
  expect(books.map(({ meta }) => meta)).toEqual(['First to flag “Scary & frightening”', null]);
  expect([contribHow(en, 'c_guide'), contribHow(en, 'c_title_first')]).toEqual([
    'A book your family first analyzed or identified was used by 20 other families',
    '500 books analyzed for the first time by your family',
  ]);
});

describe('from the service', () => {
  let service: TestService;
  beforeEach(async () => {
    await resetLocalData();
    service = await serviceForTest({ sample: true });
    await signIn(service);
    await told();
  });
  afterEach(async () => {
    await setToken(null);
    await service.close();
  });
  // Passes the real answer on with its badges marked as unseen, since the news is about unseen
  // badges.
  const unseen = async (_: unknown, answer: () => Promise<Response>) => {
    const real = await answer();
    const text = (await real.text()).replaceAll('"seen":true', '"seen":false');
    return { ...real, text: async () => text } as Response;
  };

  test('new badges are told once, all together', async () => {
    service.between = unseen;
    const before = localDataRev();
    // A loud and a quiet load at the same time must still lead to one message between them.
    await Promise.all([loadBadges('loud'), loadBadges()]);
    service.between = null;
    const since = localDataRev();
    expect(since).toBeGreaterThan(before);
    const [[title, , route], ...more] = await told();
    expect([title, route, more]).toEqual([
      expect.stringMatching(/^你家拿到了 \d+ 枚徽章$/),
      expect.stringMatching(/^\/milestones\?who=me&badge=/),
      [],
    ]);
    // A repeated load brings no further message and leaves the data revision where it was, so
    // nothing that watches the revision is woken for nothing.
    await loadBadges('loud');
    expect(await told()).toEqual([]);
    expect(localDataRev()).toBe(since);
    expect((await cachedBadges())!.badges.length).toBeGreaterThan(5);
  });

  test('an answer that comes after a change of family is nobody’s', async () => {
    let asked = 0;
    // The family changes while the first request is pending. The load for the next family passes
    // through here too, so the counter keeps the change from being triggered again.
    service.between = async (request, answer) => {
      asked += 1;
      if (asked === 1) {
        moveScopeEpoch();
        tellLocalScopeWiped();
        // The next family asks while this answer is still under way.
        loadBadges().catch(() => undefined);
      }
      return unseen(request, answer);
    };
    await expect(loadBadges('loud')).rejects.toThrow('superseded');
    // The next family must have sent a request of its own instead of joining the one still pending
    // for the family before.
    expect(asked).toBeGreaterThan(1);
  });
});
