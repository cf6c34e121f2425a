/*
 * Tests what the capsule shows for a given mix of page action and tasks, and how its state reaches
 * listeners. The tests set the state through the public functions, then check it with resolve,
 * capsuleWillSplit or a snapshot. That state is shared by the whole module, so it is emptied
 * before each test.
 */
import {
  capsuleWillSplit,
  type CapsuleTask,
  clearPageAction,
  getCapsuleState,
  notify,
  type PageAction,
  resetCapsule,
  resolve,
  setCapsuleStandIn,
  setPageAction,
  subscribeCapsule,
  upsertTask,
} from '@/capsule';

const scan: PageAction = { key: 'shelf#1', label: 'Scan', onPress: () => undefined };
const task = (id: string, change: Partial<CapsuleTask> = {}): CapsuleTask => ({
  id,
  kind: 'busy',
  title: id,
  detail: '',
  ...change,
});

beforeEach(() => {
  // Needed beside the reset, which leaves the page's action in place.
  clearPageAction(scan.key);
  resetCapsule();
});

afterAll(resetCapsule);

// The columns are the name, the page's action, the tasks, then the expected mode, task id and
// split. With two tasks at work, the first one added is shown.
test.each<[string, PageAction | null, CapsuleTask[], string, string | undefined, boolean]>([
  ['nothing', null, [], 'inbox', undefined, false],
  ['only quiet work', null, [task('a', { quiet: true })], 'inbox', undefined, false],
  ['work', null, [task('a'), task('b')], 'busy', 'a', false],
  ['an action', scan, [], 'action', undefined, false],
  ['an action beside work', scan, [task('a')], 'action', undefined, true],
  ['a busy action beside work', { ...scan, busy: true }, [task('a')], 'action', undefined, false],
  ['a question', scan, [task('a'), task('q', { kind: 'confirm' })], 'confirm', 'q', false],
  [
    'a question beside an urgent action',
    { ...scan, urgent: true },
    [task('q', { kind: 'confirm' })],
    'action',
    undefined,
    false,
  ],
])('the capsule stands for %s', (_, action, tasks, mode, taskId, splits) => {
  if (action) setPageAction(action);
  tasks.forEach(upsertTask);
  const resolved = resolve(getCapsuleState());
  expect([resolved.mode, resolved.task?.id]).toEqual([mode, taskId]);
  expect(capsuleWillSplit()).toBe(splits);
});

test('a covered screen cannot take the new one’s action away, and the stand-in gives it back', () => {
  setPageAction(scan);
  setPageAction({ ...scan, key: 'book#2', label: 'Read' });
  // The action on show now belongs to another key, so clearing the old key must change nothing.
  clearPageAction(scan.key);
  const back = { ...scan, label: 'Back' };
  setCapsuleStandIn(back);
  expect(getCapsuleState().action).toBe(back);
  setCapsuleStandIn(null);
  expect(getCapsuleState().action?.label).toBe('Read');
  // The shared setup clears only scan's key, so this one has to go here.
  clearPageAction('book#2');
});

test('the snapshot is one object until something changes, and a listener that throws stops nobody', () => {
  jest.spyOn(console, 'warn').mockImplementation();
  const seen: number[] = [];
  const leaves = [
    subscribeCapsule(({ tasks }) => {
      // Throws only once there is a task, so subscribing succeeds. It is added first, to show that
      // the listener after it is still called.
      if (tasks.length > 0) throw new Error('a listener');
    }),
    subscribeCapsule(({ tasks }) => void seen.push(tasks.length)),
  ];
  // useSyncExternalStore compares snapshots by identity; a new object on each call would make it
  // render without end.
  expect(getCapsuleState()).toBe(getCapsuleState());
  const before = getCapsuleState();
  upsertTask(task('a'));
  expect(before.tasks).toHaveLength(0);
  // The 0 comes from subscribing, the 1 from the added task.
  expect(seen).toEqual([0, 1]);
  leaves.forEach((leave) => leave());
  notify('said', { inbox: false });
  expect(seen).toEqual([0, 1]);
});
