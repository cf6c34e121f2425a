import { type CapsuleGlyphName, type CapsuleMode, type Notice } from '@/capsule';

import { type CapsuleTone } from './capsule-button';
import { fitNotice, fitOneLine, lineRoom } from './fit-one-line';

/** What the main pill says, when it is there. */
export interface PillLook {
  text: string;
  glyph: CapsuleGlyphName;
  tone: CapsuleTone;
}

/** A notice takes the main pill in every mode; else work and questions have a pill of their own. */
export const wantsMainPill = ({ mode, notice }: CapsuleMode) =>
  !!notice || (mode !== 'busy' && mode !== 'confirm');

export const hasTaskPill = ({ mode, action, busyCount }: CapsuleMode) =>
  mode === 'confirm' || (busyCount > 0 && !action?.busy && (mode === 'action' || mode === 'busy'));

export function pillLook(
  { mode, action, notice }: CapsuleMode,
  line: string,
  inboxTitle: string,
): PillLook {
  const tone = (mode === 'action' && action?.tone) || 'dark';
  if (notice) return { text: line, glyph: `notice-${notice.tone}`, tone };
  if (mode !== 'action' || !action) return { text: inboxTitle, glyph: 'inbox', tone };
  if (!action.busy) return { text: action.label, glyph: action.icon ?? 'inbox', tone };
  return { text: action.busyLabel || action.label, glyph: 'refresh', tone };
}

const FONT_SIZE = 17;
const COUNTER = 39;
const CHEVRON = 33;

/** A notice in one line; a chevron says that there is more behind it. */
export function noticeLine(
  { title, detail, route, total }: Notice,
  windowWidth: number,
  besideSegment: boolean,
) {
  const room = lineRoom(windowWidth, besideSegment) - (total > 1 ? COUNTER : 0);
  const fits = fitOneLine(title, room, FONT_SIZE) === title;
  if (fits && !detail && !route) return { text: title, width: room, chevron: false };
  const width = room - CHEVRON;
  return { text: fitNotice(title, width, FONT_SIZE), width, chevron: true };
}

/** A route as it stands in the address: without query, groups and closing slash. */
export const plainRoute = (route: string) =>
  route
    .split('?')[0]
    .replace(/\/\([^/]*\)/g, '')
    .replace(/(.)\/$/, '$1') || '/';
