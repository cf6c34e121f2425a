import { type CapsuleGlyphName, type SegIconName } from '@/capsule';

import { type Aside, EMPTY_LOOK, type PillLook, type Scene } from './scene';

/** The look of the pill that the main one takes over from. */
export type PillStart = Pick<PillLook, 'text' | 'glyph' | 'tone' | 'spins'>;

/**
 * How far the capsule has come in showing its scene. A part that goes keeps its look until it is
 * gone. The functions for taps don't belong here: they are new in each drawing, so each drawing
 * would change the stay, and each change of the stay draws again.
 */
interface Stay {
  look: PillLook;
  /** Whether the main pill is there. It usually comes and goes a little later than in the scene. */
  hasMain: boolean;
  /** What the main pill has typed to its end. */
  said: string;
  /** What the main pill takes over from: a sheet's capsule, or work that has ended. */
  start: PillStart | null;
  /** The segment that a sheet's capsule left open. */
  handedSeg: SegIconName | null;
  /** The title of the work that has a pill of its own. Empty when there is none. */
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

/** Brings the stay in line with the scene. Returns the same object when nothing changes. */
export function nextStay(last: Stay, scene: Scene): Stay {
  const { main, task, leaving } = scene;
  const next: Stay = {
    ...last,
    look: main ?? last.look,
    // A main pill that takes over from work comes at once, and goes at once.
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

/** Lets the main pill come or go. To be called a moment after it has done so in the scene. */
export const followMain = (stay: Stay, scene: Scene): Stay =>
  nextStay({ ...stay, hasMain: !!scene.main }, scene);

/** To be called when the main pill has typed its text to the end. */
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
    /** True once the main pill has typed `target` to its end. */
    rests,
    taskState,
    /** The other icon that a sheet's capsule had in place of the task's segment, or null. */
    taskFrom: handedSeg !== taskSeg ? handedSeg : null,
    asideOpen,
    unreadOpen: about === 'action' && scene.unseen > 0 && rests && !asideOpen && !task,
    /** The segment at this capsule's side, from which the next capsule starts. */
    seg: asideOpen ? aside.icon : taskState === 'collapsed' ? taskSeg : null,
    isEmpty: leaving && said === '' && stay.taskSaysNothing,
  } as const;
}

/**
 * Whether the segment is open although the text isn't fully typed: because a sheet's capsule has
 * left one open, or because a leaving capsule still deletes its text. A notice's segment never is.
 */
const staysOpen = ({ handedSeg, said }: Stay, { about, leaving }: Scene) =>
  about !== 'notice' && (!!handedSeg || (leaving && said !== ''));

const isSame = <T extends object>(one: T, other: T): boolean =>
  (Object.keys(one) as (keyof T)[]).every((key) => {
    const [a, b] = [one[key], other[key]];
    return Object.is(a, b) || (isPlain(a) && isPlain(b) && isSame<object>(a, b));
  });

const isPlain = (value: unknown): value is object => typeof value === 'object' && value !== null;
