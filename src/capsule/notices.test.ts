/*
 * Plays notices and background tasks through the capsule's public calls and checks, to the
 * millisecond, when they leave the shared state. The fake clock moves Date.now and the timers
 * together, so each deadline is read just before and just after it. Nothing is drawn, so the tests
 * themselves report that typing has begun and ended.
 */
import {
  dismissNotice,
  getCapsuleState,
  noticePresenting,
  noticeSettled,
  notify,
  type NoticeOptions,
  removeTask,
  resetCapsule,
  upsertTask,
  yieldNotices,
} from '@/capsule';

beforeEach(() => {
  jest.useFakeTimers();
  resetCapsule();
});
afterEach(() => jest.useRealTimers());

/**
 * The null detail keeps notify from splitting the text, and `inbox: false` skips keepEntry; a
 * test's own options come last and win.
 */
const say = (text: string, options: NoticeOptions = {}) =>
  notify(text, { detail: null, inbox: false, ...options });
const shown = () => getCapsuleState().notice;
const pass = (ms: number) => jest.advanceTimersByTime(ms);

/** Calls what the capsule calls while it types the notice, which takes `ms`. */
const typeFor = (ms: number) => {
  const { id } = shown()!;
  noticePresenting(id);
  pass(ms);
  noticeSettled(id);
};

test('a notice nobody draws ends after 3 s; a drawn one 3 s after its last letter, or 8 s at most', () => {
  say('one');
  pass(2999);
  expect(shown()?.title).toBe('one');
  pass(1);
  expect(shown()).toBeNull();

  say('two');
  typeFor(1000);
  pass(2999);
  expect(shown()?.title).toBe('two');
  pass(1);
  expect(shown()).toBeNull();

  // Typing takes 6000 of the 8000 ms allowed in all, so 2000 remain instead of 3000.
  say('three');
  typeFor(6000);
  pass(1999);
  expect(shown()?.title).toBe('three');
  pass(1);
  expect(shown()).toBeNull();
});

test.each([
  ['after the line was typed', true],
  ['while the line is being typed', false],
])('a newer notice cuts the old one %s', (_, typed) => {
  say('old');
  const { id } = shown()!;
  noticePresenting(id);
  pass(1000);
  if (typed) noticeSettled(id);
  pass(500);
  say('new');
  if (!typed) {
    pass(500);
    noticeSettled(id);
  }
  // Typed: settled at 1000, so the end is at 1900, and 'new' came at 1500. Still typing: the 900
  // ms start only when the line settles.
  pass(typed ? 399 : 899);
  expect(shown()?.title).toBe('old');
  pass(1);
  expect(shown()).toMatchObject({ title: 'new', index: 0, total: 0 });
  pass(3000);
  expect(shown()).toBeNull();
});

test('a run counts its notices; four that wait become one', () => {
  ['a', 'b', 'c', 'd'].forEach((title) => say(title));
  const run = [];
  while (shown()) {
    const { title, index, total } = shown()!;
    typeFor(0);
    const before = Date.now();
    jest.advanceTimersToNextTimer();
    run.push([title, index, total, Date.now() - before]);
  }
  // 'a' was alone when it came up, so it has no place and stays 3000 ms; 'd' has nobody left
  // behind it.
  expect(run).toEqual([
    ['a', 0, 0, 3000],
    ['b', 2, 4, 2000],
    ['c', 3, 4, 2000],
    ['d', 0, 0, 3000],
  ]);

  say('on show');
  say('b', { tone: 'success', route: '/b' });
  say('c', { tone: 'error', group: 'c' });
  say('c', { tone: 'error', group: 'c' });
  say('d');
  say('e');
  // Both 'c' share one waiting entry, so four entries wait, with counts 1 + 2 + 1 + 1 = 5.
  dismissNotice();
  expect(shown()).toMatchObject({ tone: 'error', route: null, total: 0 });
  expect(shown()?.title).toContain('5');
  dismissNotice();
  expect(shown()).toBeNull();
});

test('notices of one group count up in place, and a new line gets its time again', () => {
  const found = { group: 'found', mergeLabel: (n: number) => `${n} found` };
  say('first');
  say('Owl found', { ...found, route: '/owl' });
  say('Fox found', { ...found, detail: 'fox', route: '/fox' });
  dismissNotice();
  expect(shown()).toMatchObject({ title: '2 found', detail: 'fox', route: '/fox' });

  typeFor(100);
  pass(2900);
  // Comes with 100 ms left. The changed title must be typed again, so only the 8000 ms cap holds
  // until it settles.
  say('Bear found', { ...found, detail: 'bear', route: '/bear' });
  expect(shown()).toMatchObject({ title: '3 found', detail: 'bear', route: '/bear' });
  pass(1000);
  noticeSettled(shown()!.id);
  pass(2999);
  expect(shown()?.title).toBe('3 found');
  pass(1);
  expect(shown()).toBeNull();
});

test('a switch of tabs drops what shows and waits; an ended notice takes no more calls', () => {
  say('one');
  const { id } = shown()!;
  say('two');
  yieldNotices();
  expect(shown()).toBeNull();
  say('three');
  // The id is that of the dropped 'one' while 'three' shows, so both calls return early.
  noticePresenting(id);
  noticeSettled(id);
  pass(3000);
  expect(shown()).toBeNull();
});

test('a finished task lingers until something else takes the capsule', () => {
  const task = (id: string, quiet = false) =>
    upsertTask({ id, kind: 'busy', quiet, title: id, detail: '' });
  const ids = () => getCapsuleState().tasks.map(({ id }) => id);

  task('sync');
  removeTask('sync');
  // A quiet task isn't drawn, so 'sync' may linger on beside it; 'import' below ends it at once.
  task('outbox', true);
  pass(1499);
  expect(ids()).toEqual(['sync', 'outbox']);
  pass(1);
  expect(ids()).toEqual(['outbox']);

  task('sync');
  removeTask('sync');
  task('import');
  expect(ids()).toEqual(['outbox', 'import']);

  removeTask('import');
  // Coming back under the same id cancels the pending removal.
  task('import');
  pass(1500);
  expect(ids()).toEqual(['outbox', 'import']);

  removeTask('import');
  say('done');
  expect(ids()).toEqual(['outbox']);
});
