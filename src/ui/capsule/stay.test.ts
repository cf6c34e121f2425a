/*
 * Plays scenes through the stay functions and compares what would be drawn after each step,
 * written as one short line of text. `play` holds the scene and the stay: a partial scene is
 * merged into the scene, while "typed" and "later" stand in for the typing and the delay, so that
 * no timers are needed. Each step goes through `nextStay` before `drawnOf` describes the result.
 * The last test uses `sceneOf` instead, to check that equal scenes leave the stay untouched.
 */
import { getCapsuleState, notify, type PageAction } from '@/capsule';
import { strings } from '@/strings';

import { EMPTY_LOOK, type Scene, sceneOf } from './scene';
import { beginStay, drawnOf, followMain, nextStay, settle } from './stay';

const pill = (text: string) => ({ ...EMPTY_LOOK, text });
const task = (kind: 'busy' | 'confirm', title: string) => ({ id: kind, kind, title, detail: '' });
const idle: Scene = {
  main: pill('Recent activity'),
  about: 'inbox',
  task: null,
  aside: null,
  unseen: 0,
  leaving: false,
};
const scan: Scene = { ...idle, main: pill('Scan'), about: 'action' };
const saved: Scene = { ...scan, main: pill('Saved'), about: 'notice' };
const work: Scene = { ...idle, main: null, task: task('busy', 'Syncing') };
const question: Scene = { ...idle, main: null, task: task('confirm', 'Which one?') };
const close = { label: 'Close', icon: 'close' } as const;

/** "typed": all texts are fully typed. "later": the scene has stayed the same for a moment. */
type Step = Partial<Scene> | 'typed' | 'later';

/** What the capsule types after each step, and what stands beside it. */
function play(first: Scene, steps: Step[], handed: Parameters<typeof beginStay>[1] = null) {
  let scene = first;
  // `beginStay` leaves `workTitle` empty, even when the first scene is work. This first `nextStay`
  // fills it in, and without the title the main pill couldn't later type on from that work.
  let stay = nextStay(beginStay(scene, handed), scene);
  return steps.map((step) => {
    if (step === 'later') stay = followMain(stay, scene);
    else if (step !== 'typed') scene = { ...scene, ...step };
    stay = nextStay(stay, scene);
    if (step === 'typed') {
      const { target, taskState } = drawnOf(stay, scene);
      // Typing to the end also covers deleting: once the scene leaves, the target is empty, so
      // `said` becomes empty too. A task's pill has text only while it is expanded and the capsule
      // stays.
      stay = {
        ...settle(stay, target),
        taskSaysNothing: taskState !== 'expanded' || scene.leaving,
      };
    }
    // When nothing changes it must be the same object, or React would draw again without end.
    expect(nextStay(stay, scene)).toBe(stay);
    const { target, taskState, asideOpen, unreadOpen, isEmpty } = drawnOf(stay, scene);
    // Only a start taken from ended work spins. One handed over by a sheet's capsule doesn't, so
    // it never shows up as "Back > ".
    const from = stay.start?.spins ? `${stay.start.text} > ` : '';
    const beside = [
      taskState !== 'hidden' && taskState,
      asideOpen && stay.aside.label,
      unreadOpen && `${stay.unseen} unread`,
      isEmpty && 'empty',
    ];
    // The target stays in the list even when it is empty, which is why a lone task pill reads " +
    // expanded" with nothing before the plus.
    return [`${from}${target}`, ...beside.filter(Boolean)].join(' + ');
  });
}

// Each case has one expected text per step, and none for the first scene itself. In "types on from
// work", new work first gives "Recent activity + collapsed", because `hasMain` is still true.
// "later" clears it and the task expands. With `hasMain` false, `workTitle` is "Syncing", from
// which "Saved" then starts.
test.each<[string, Scene, Step[], string[]]>([
  [
    'a notice over an action takes its segment, and gives it back',
    { ...scan, aside: close },
    [
      'typed',
      { ...saved, aside: { ...close, label: 'Dismiss' } },
      'typed',
      { ...scan, aside: close },
      'typed',
    ],
    ['Scan + Close', 'Saved', 'Saved + Dismiss', 'Scan', 'Scan + Close'],
  ],
  [
    'work beside an action has a pill of its own once nothing else is offered',
    { ...scan, task: work.task },
    ['typed', work, 'later', 'typed', { ...scan, task: work.task }, 'later'],
    [
      'Scan + collapsed',
      'Scan + collapsed',
      ' + expanded',
      ' + expanded',
      ' + expanded',
      'Scan + collapsed',
    ],
  ],
  [
    'the main pill types on from work that has ended',
    work,
    ['typed', idle, 'typed', work, 'later', 'typed', saved],
    [
      ' + expanded',
      'Syncing > Recent activity',
      'Recent activity',
      'Recent activity + collapsed',
      ' + expanded',
      ' + expanded',
      'Syncing > Saved',
    ],
  ],
  [
    'nobody takes over from a question',
    question,
    ['typed', idle, 'later', 'typed'],
    [' + expanded', '', 'Recent activity', 'Recent activity'],
  ],
  [
    'news wait until the action has said its name, and make way for its segment',
    { ...scan, unseen: 3 },
    [{}, 'typed', { aside: close }, { aside: null, unseen: 0 }],
    ['Scan', 'Scan + 3 unread', 'Scan + Close', 'Scan'],
  ],
  [
    'a capsule that leaves deletes its text, then closes its segment',
    { ...scan, aside: close },
    ['typed', { leaving: true }, 'typed'],
    ['Scan + Close', ' + Close', ' + empty'],
  ],
  [
    'a pill that goes before its time is up says no more',
    scan,
    ['typed', question, scan, 'later'],
    ['Scan', 'Scan + collapsed', 'Scan', 'Scan'],
  ],
])('%s', (_, first, steps, says) => {
  expect(play(first, steps)).toEqual(says);
});

// The handed segment keeps "Close" open in the first step, before "Scan" is typed. Typing then
// clears `handedSeg`, but the text now rests, which holds the segment open until the scene drops
// it.
test('the segment of a sheet’s capsule stays open until the page’s own has spoken', () => {
  const steps: Step[] = [{}, 'typed', { aside: null }];
  const from = { label: 'Back', glyph: 'save', seg: 'edit' } as const;
  expect(play({ ...scan, aside: close }, steps, from)).toEqual([
    'Scan + Close',
    'Scan + Close',
    'Scan',
  ]);
});

// `sceneOf` builds new objects on each call, so the stay can only remain the same object if looks
// and asides are compared by their values. The loop covers both sources of the aside: the notice's
// own close button, then the action's "Edit".
test('a scene that is drawn twice ends the drawing', () => {
  const onPress = () => {};
  const action: PageAction = {
    key: 'book',
    label: 'Read',
    dismiss: { label: 'Edit', onPress },
    onPress,
  };
  const { capsule: t } = strings('en');
  notify('Saved', { inbox: false });
  for (const { notice } of [getCapsuleState(), { notice: null }]) {
    const state = { ...getCapsuleState(), action, notice };
    const draw = () => sceneOf(state, { t, width: 390, leaving: false });
    const stay = beginStay(draw(), null);
    expect(nextStay(stay, draw())).toBe(stay);
  }
});
