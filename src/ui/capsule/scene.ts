import {
  type CapsuleGlyphName,
  type CapsuleMode,
  type CapsuleState,
  type CapsuleTask,
  type Notice,
  type PageAction,
  resolve,
  type SegIconName,
} from '@/capsule';
import { type UiStrings } from '@/strings';

import { type CapsuleTone } from './capsule-button';
import { fitNotice, fitOneLine, lineRoom } from './fit-one-line';

/** What the main pill says, and how. */
export interface PillLook {
  text: string;
  /** What screen readers say instead of `text`, which may be cut. Null: they say `text`. */
  name: string | null;
  glyph: CapsuleGlyphName;
  tone: CapsuleTone;
  /** Something is under way: the glyph turns. */
  spins: boolean;
  dim: boolean;
  /** How wide the text may be: a longer one is written smaller. Null when it is cut instead. */
  room: number | null;
  /** The place of a notice that is one of several in a row, such as "2/3". Otherwise empty. */
  counter: string;
  /** There is more to a notice than its line says: a detail, a page, or the rest of its text. */
  chevron: boolean;
  /** How many unseen entries the inbox has while the pill stands for the inbox. Otherwise 0. */
  unseen: number;
}

export const EMPTY_LOOK: PillLook = {
  text: '',
  name: null,
  glyph: 'inbox',
  tone: 'dark',
  spins: false,
  dim: false,
  room: null,
  counter: '',
  chevron: false,
  unseen: 0,
};

/** The second, smaller thing to do, at the main pill's side. */
export interface Aside {
  label: string;
  icon: SegIconName;
}

/** All that the capsule is to say now. */
export interface Scene {
  about: 'notice' | CapsuleMode['mode'];
  /** Null while work or a question has the capsule for itself. */
  main: PillLook | null;
  /** Work or a question: in a pill of its own, or at the main pill's side. */
  task: CapsuleTask | null;
  aside: Aside | null;
  unseen: number;
  /** The capsule goes: it deletes its texts first. */
  leaving: boolean;
}

interface Surroundings {
  t: UiStrings['capsule'];
  width: number;
  leaving: boolean;
}

/** How much of the width an action's text leaves free, for its glyph and the edges. */
const AROUND_ACTION = 120;

export function sceneOf(state: CapsuleState, { t, width, leaving }: Surroundings): Scene {
  const { mode, notice, ...now } = resolve(state);
  const { unseen } = state;
  const action = mode === 'action' ? now.action : null;
  const task = action ? workBeside(action, state) : now.task;
  const aside = action && asideOf(action, notice, t);
  const lineWidth = lineRoom(width, !!task || !!aside);
  const room = Math.min(lineWidth, width - AROUND_ACTION);

  let main: PillLook | null = null;
  if (notice) main = { ...noticeLook(notice, lineWidth), tone: action?.tone ?? 'dark' };
  else if (action) main = { ...actionLook(action), room };
  else if (mode === 'inbox') main = { ...EMPTY_LOOK, text: t.inboxTitle, unseen, room };
  return { about: notice ? 'notice' : mode, main, task, aside, unseen, leaving };
}

/** The work that shows beside a page's action. Null while the page itself is busy. */
const workBeside = (action: PageAction, { tasks }: CapsuleState): CapsuleTask | null =>
  (!action.busy && tasks.find(({ kind, quiet }) => kind === 'busy' && !quiet)) || null;

function asideOf(
  { dismiss }: PageAction,
  notice: Notice | null,
  t: UiStrings['capsule'],
): Aside | null {
  if (notice) return { label: t.dismissNotice, icon: 'close' };
  return dismiss ? { label: dismiss.label, icon: dismiss.icon ?? 'close' } : null;
}

function actionLook(action: PageAction): PillLook {
  const { label, icon = 'inbox', tone = 'dark', busy = false, busyLabel, dim = false } = action;
  const text = (busy && busyLabel) || label;
  return { ...EMPTY_LOOK, text, glyph: busy ? 'refresh' : icon, tone, spins: busy, dim };
}

const FONT_SIZE = 17;
const COUNTER = 39;
const CHEVRON = 33;

/** A notice in one line; a chevron says that there is more behind it. */
export function noticeLook(notice: Notice, lineWidth: number): PillLook {
  const { title, detail, route, tone, index, total } = notice;
  const counter = total > 1 ? `${index}/${total}` : '';
  const width = lineWidth - (counter ? COUNTER : 0);
  const chevron = !!detail || !!route || fitOneLine(title, width, FONT_SIZE) !== title;
  const text = fitNotice(title, width - (chevron ? CHEVRON : 0), FONT_SIZE);
  return { ...EMPTY_LOOK, text, name: title, glyph: `notice-${tone}`, counter, chevron };
}
