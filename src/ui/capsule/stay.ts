import { type CapsuleGlyphName, type SegIconName } from '@/capsule';

import { type Aside, EMPTY_LOOK, type PillLook, type Scene } from './scene';

/** The look of the pill that the main one takes over from. */
export type PillStart = Pick<PillLook, 'text' | 'glyph' | 'tone' | 'spins'>;

/**
 * How far the capsule has come with its scene. What goes keeps its look until it is gone. Taps are
 * left out: their functions are new in each drawing, and each change of a stay draws again.
 */
export interface Stay {
  look: PillLook;
  /** The main pill is there: a little later than the scene wants it. */
  hasMain: boolean;
  /** What the main pill has typed to its end. */
  said: string;
  /** What the main pill takes over from: a sheet's capsule, or work that has ended. */
  start: PillStart | null;
  /** The segment that a sheet's capsule left open. */
  handedSeg: SegIconName | null;
  /** Of the work that has a pill of its own; empty when there is none. */
  workTitle: string;
  taskSaysNothing: boolean;
  /** Counts the times that the pill of work became the main one. */
  turn: number;
  aside: Aside;
  unseen: number;
}

/** What the capsule of a sheet looked like. */
export interface HandedLook {
  label: string | null;
  glyph: CapsuleGlyphName | null;
  seg: SegIconName | null;
}

export function beginStay({ main, aside, unseen }: Scene, handed: HandedLook | null): Stay {
  const { label: text, glyph, seg = null } = handed ?? {};
  const tone = main?.tone ?? 'dark';
  return {
    look: main ?? EMPTY_LOOK,
    hasMain: !!main,
    said: '',
    start: text && glyph ? { text, glyph, tone, spins: false } : null,
    handedSeg: seg,
    workTitle: '',
    taskSaysNothing: true,
    turn: 0,
    aside: aside ?? { label: '', icon: 'close' },
    unseen,
  };
}

/** The stay as it goes on; the same object when nothing changes. */
export function nextStay(last: Stay, scene: Scene): Stay {
  const { main, task, leaving } = scene;
  const next: Stay = {
    ...last,
    look: main ?? last.look,
    // What takes over from work is there at once, and goes at once.
    hasMain: last.start?.spins ? !!main : last.hasMain,
    aside: scene.aside ?? last.aside,
    unseen: scene.unseen || last.unseen,
  };
  next.workTitle = task?.kind === 'busy' && !next.hasMain ? task.title : '';
  if (last.workTitle && !task && main && !leaving) {
    // Work has ended: its pill becomes the main one, and types on from its title.
    next.turn = last.turn + 1;
    next.start = { text: last.workTitle, glyph: 'refresh', tone: 'dark', spins: true };
    next.hasMain = true;
  }
  return isSame(last, next) ? last : next;
}

/** The main pill comes or goes, once it is clear that this lasts. */
export const followMain = (stay: Stay, scene: Scene): Stay =>
  nextStay({ ...stay, hasMain: !!scene.main }, scene);

/** The main pill has typed its text. */
export const settle = (stay: Stay, said: string): Stay => ({
  ...stay,
  said,
  start: null,
  handedSeg: null,
});

/** What is drawn of a stay. */
export function drawnOf(stay: Stay, scene: Scene) {
  const { hasMain, look, said, handedSeg } = stay;
  const { about, task, aside, leaving } = scene;
  const target = hasMain && !leaving ? look.text : '';
  const rests = target !== '' && said === target;
  const taskState = !task ? 'hidden' : hasMain ? 'collapsed' : 'expanded';
  const taskSeg = task?.kind === 'confirm' ? 'confirm' : 'busy';
  const asideOpen = !!aside && hasMain && (rests || staysOpen(stay, scene));
  return {
    mainOpen: hasMain || said !== '',
    /** What the main pill types towards; nothing while it comes and goes. */
    target,
    /** It has been typed. */
    rests,
    taskState,
    /** What the capsule before had in the place of the task's segment. */
    taskFrom: handedSeg !== taskSeg ? handedSeg : null,
    asideOpen,
    unreadOpen: about === 'action' && scene.unseen > 0 && rests && !asideOpen && !task,
    /** What the next capsule finds at this one's side. */
    seg: asideOpen ? aside.icon : taskState === 'collapsed' ? taskSeg : null,
    isEmpty: leaving && said === '' && stay.taskSaysNothing,
  } as const;
}

/** Open before the text is typed, where a sheet left it so; when leaving, until it is deleted. */
const staysOpen = ({ handedSeg, said }: Stay, { about, leaving }: Scene) =>
  about !== 'notice' && (!!handedSeg || (leaving && said !== ''));

const isSame = <T extends object>(one: T, other: T): boolean =>
  (Object.keys(one) as (keyof T)[]).every((key) => {
    const [a, b] = [one[key], other[key]];
    return Object.is(a, b) || (isPlain(a) && isPlain(b) && isSame<object>(a, b));
  });

const isPlain = (value: unknown): value is object => typeof value === 'object' && value !== null;
