import { type CapsuleTask, type SegIconName } from '@/capsule';

import { type PillStart } from './main-pill';
import { type PillLook } from './scene';

/** The second, smaller thing to do, at the main pill's side. */
export interface Aside {
  label: string;
  icon: SegIconName;
}

/** What the capsule is to show now. */
export interface Wanted {
  /** None while work or a question has the capsule for itself. */
  main: PillLook | null;
  about: 'notice' | 'action' | 'inbox';
  task: Pick<CapsuleTask, 'kind' | 'title'> | null;
  aside: Aside | null;
  unseen: number;
  /** The capsule goes: it deletes its texts first. */
  leaving: boolean;
}

/** How far the capsule has come with it. What goes keeps its look until it is gone. */
export interface Stay {
  look: PillLook;
  /** The main pill is there: a little later than it is wanted. */
  main: boolean;
  /** What the main pill has typed to its end. */
  said: string;
  /** Whose look the main pill takes over. */
  start: PillStart | null;
  /** The segment that a sheet's capsule left open. */
  handedSeg: SegIconName | null;
  /** The work that a pill of its own tells of. */
  runs: string;
  taskSaysNothing: boolean;
  /** Counts the times that such a pill became the main one. */
  turn: number;
  aside: Aside;
  unseen: number;
}

interface HandedLook {
  start: PillStart | null;
  seg: SegIconName | null;
}

export const beginStay = (wanted: Wanted, handed: HandedLook | null): Stay => ({
  look: wanted.main ?? { text: '', glyph: 'inbox', tone: 'dark' },
  main: !!wanted.main,
  said: '',
  start: handed?.start ?? null,
  handedSeg: handed?.seg ?? null,
  runs: '',
  taskSaysNothing: true,
  turn: 0,
  aside: wanted.aside ?? { label: '', icon: 'close' },
  unseen: wanted.unseen,
});

const runsAlone = ({ task }: Wanted, main: boolean): string =>
  task?.kind === 'busy' && !main ? task.title : '';

/** The stay as it goes on; the same object when nothing changes. */
export function nextStay(last: Stay, wanted: Wanted): Stay {
  const wantsMain = !!wanted.main;
  const next: Stay = {
    ...last,
    look: wanted.main ?? last.look,
    main: last.start?.spins ? wantsMain : last.main,
    aside: wanted.aside ?? last.aside,
    unseen: wanted.unseen || last.unseen,
  };
  next.runs = runsAlone(wanted, next.main);
  if (last.runs && !wanted.task && wantsMain && !wanted.leaving) {
    // Work has ended: its pill becomes the main one, and types on from its title.
    next.turn = last.turn + 1;
    next.start = { text: last.runs, glyph: 'refresh', tone: 'dark', spins: true };
    next.main = true;
  }
  return isSame(last, next) ? last : next;
}

const isSame = <T extends object>(one: T, other: T): boolean =>
  (Object.keys(one) as (keyof T)[]).every((key) => {
    const [a, b] = [one[key], other[key]];
    return Object.is(a, b) || (isPlain(a) && isPlain(b) && isSame<object>(a, b));
  });

const isPlain = (value: unknown): value is object => typeof value === 'object' && value !== null;

/** The main pill comes or goes, once it is clear that this lasts. */
export const followMain = (stay: Stay, wanted: Wanted): Stay =>
  nextStay({ ...stay, main: !!wanted.main }, wanted);

/** The main pill has typed its text. */
export const settle = (stay: Stay, said: string): Stay => ({
  ...stay,
  said,
  start: null,
  handedSeg: null,
});

/** What is drawn of it. */
export function drawnOf(stay: Stay, wanted: Wanted) {
  const { main, look, said, handedSeg } = stay;
  const { task, aside, about, leaving } = wanted;
  const target = leaving || !main ? '' : look.text;
  const rests = target !== '' && said === target;
  const taskState = !task ? 'hidden' : main ? 'collapsed' : 'expanded';

  const staysAside = about !== 'notice' && (!!handedSeg || (leaving && said !== ''));
  const asideOpen = !!aside && main && (rests || staysAside);
  const hasRoom = rests && !asideOpen && taskState === 'hidden';
  const taskSeg: SegIconName = task?.kind === 'confirm' ? 'confirm' : 'busy';
  return {
    target,
    rests,
    taskState,
    asideOpen,
    unreadOpen: about === 'action' && hasRoom && wanted.unseen > 0,
    taskSeg,
    /** What the next capsule finds at this one's side. */
    seg: asideOpen ? aside.icon : taskState === 'collapsed' ? taskSeg : null,
    isEmpty: leaving && said === '' && stay.taskSaysNothing,
  } as const;
}
