/*
 * Pins down `planSetVolumes`: what a folded list previews, when a volume counts as begun, and
 * which volumes a random pick prefers. The helpers build numbered volumes and reading states, so
 * that each case spells out only what differs.
 */
import { planSetVolumes, type VolumeItem } from './plan-volumes';

/**
 * The keys of `change` are volume numbers and start at 1. The changes are spread last, so they win
 * over the defaults.
 */
const volumes = (count: number, change: Record<number, Partial<VolumeItem>> = {}): VolumeItem[] =>
  Array.from({ length: count }, (_, at) => ({
    id: `v${at + 1}`,
    title: `Volume ${at + 1}`,
    no: at + 1,
    missing: false,
    away: null,
    ...change[at + 1],
  }));
const read = (last: string, page: number | null = null, finished = false) => ({
  count: 1,
  last,
  page,
  finished,
});
const ids = (items: VolumeItem[]) => items.map(({ id }) => id);

test('a short set shows all, a long one what matters now', () => {
  expect(ids(planSetVolumes(volumes(6), new Map()).preview)).toHaveLength(6);
  const stats = new Map([
    ['v3', read('2026-03-02')],
    ['v8', read('2026-01-01', 12)],
  ]);
  // Volume 3 has the newest date, so the search for the next one starts at 4, passes it because it
  // is missing, and stops at 5.
  const plan = planSetVolumes(volumes(10, { 4: { missing: true }, 8: { pages: 40 } }), stats);
  expect(plan).toMatchObject({ folded: true, readCount: 2, awayCount: 1, next: { id: 'v5' } });
  // Volume 8 is begun, 5 comes next, 4 is missing, and 3 was read last.
  expect(ids(plan.preview)).toEqual(['v3', 'v4', 'v5', 'v8']);
});

test('a volume is begun until its last page or its end was told', () => {
  const items = volumes(3, { 1: { pages: 20 }, 2: { pages: 20 } });
  const stats = new Map([
    ['v1', read('2026-01-01', 20)],
    ['v2', read('2026-01-01', 19)],
    ['v3', read('2026-01-01', 5, true)],
  ]);
  // Page 20 of 20 is the end, 19 of 20 is not, and `finished` settles volume 3 although its page
  // count is unknown.
  const { inProgress } = planSetVolumes(items, stats);
  expect(items.map(inProgress)).toEqual([false, true, false]);
});

test('picking at random prefers what is here and new', () => {
  const items = volumes(4, { 2: { missing: true }, 3: { placeholder: true } });
  // In these cases the preferred group has a single member, so the result is fixed despite the
  // random choice. With 1 read, 4 is the one unread volume at home; once 4 is read too, only the
  // missing 2 is left. Volume 3 is a placeholder and is left out.
  const pick = (...done: string[]) =>
    planSetVolumes(items, new Map(done.map((id) => [id, read('2026-01-01')]))).randomPick();
  expect(pick('v1')).toBe('v4');
  expect(pick('v1', 'v4')).toBe('v2');
  expect(planSetVolumes([], new Map()).randomPick()).toBeNull();
});
