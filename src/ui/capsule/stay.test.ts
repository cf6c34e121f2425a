import { beginStay, drawnOf, followMain, nextStay, settle, type Wanted } from './stay';

const pill = (text: string) => ({ text, glyph: 'scan', tone: 'dark' }) as const;
const idle: Wanted = {
  main: pill('Recent activity'),
  about: 'inbox',
  task: null,
  aside: null,
  unseen: 0,
  leaving: false,
};
const scan: Wanted = { ...idle, main: pill('Scan'), about: 'action' };
const saved: Wanted = { ...scan, main: pill('Saved'), about: 'notice' };
const work: Wanted = { ...idle, main: null, task: { kind: 'busy', title: 'Syncing' } };
const question: Wanted = { ...idle, main: null, task: { kind: 'confirm', title: 'Which one?' } };
const close = { label: 'Close', icon: 'close' } as const;

/** "typed": all texts are typed to their end. "later": what has changed has lasted. */
type Step = Partial<Wanted> | 'typed' | 'later';

/** What the capsule types after each step, and what stands beside it. */
function play(first: Wanted, steps: Step[], handed: Parameters<typeof beginStay>[1] = null) {
  let wanted = first;
  let stay = nextStay(beginStay(wanted, handed), wanted);
  return steps.map((step) => {
    if (step === 'later') stay = followMain(stay, wanted);
    else if (step !== 'typed') wanted = { ...wanted, ...step };
    stay = nextStay(stay, wanted);
    if (step === 'typed') {
      const { target, taskState } = drawnOf(stay, wanted);
      stay = {
        ...settle(stay, target),
        taskSaysNothing: taskState !== 'expanded' || wanted.leaving,
      };
    }
    // A drawing that changes nothing must end the drawing.
    expect(nextStay(stay, wanted)).toBe(stay);
    const { target, taskState, asideOpen, unreadOpen, isEmpty } = drawnOf(stay, wanted);
    const from = stay.start?.spins ? `${stay.start.text} > ` : '';
    const beside = [
      taskState !== 'hidden' && taskState,
      asideOpen && stay.aside.label,
      unreadOpen && `${stay.unseen} unread`,
      isEmpty && 'empty',
    ];
    return [`${from}${target}`, ...beside.filter(Boolean)].join(' + ');
  });
}

test.each<[string, Wanted, Step[], string[]]>([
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

test('the segment of a sheet’s capsule stays open until the page’s own has spoken', () => {
  const start = { ...pill('Back'), spins: false };
  const steps: Step[] = [{}, 'typed', { aside: null }];
  const from = { start, seg: 'edit' } as const;
  expect(play({ ...scan, aside: close }, steps, from)).toEqual([
    'Scan + Close',
    'Scan + Close',
    'Scan',
  ]);
});
