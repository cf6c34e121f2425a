/*
 * Maps the names of glyphs to functions that draw them in a given colour. One table serves the
 * pill and another the segment, and both are filled by two helpers that fix an icon's size and,
 * for line icons, its stroke. A component for each table looks up the name and calls the function
 * with the colour.
 */
import { type ReactElement } from 'react';

import { type CapsuleGlyphName, type SegIconName } from '@/capsule';
import { LIGHT } from '@/constants/palette';

import {
  IconArchiveBox,
  IconBookOpen,
  IconCamera,
  IconCart,
  IconCheck,
  IconChevronDown,
  IconChevronLeft,
  IconChevronRight,
  IconClose,
  IconInbox,
  IconInfo,
  IconPencil,
  IconPlus,
  type IconProps,
  IconRefresh,
  IconScanWide,
  IconShare,
  IconWeChat,
} from '../icons';
import { type GlyphName, MIcon } from '../symbols';

type Draw = (color: string) => ReactElement;

const stroke = (Icon: (props: IconProps) => ReactElement, strokeWidth = 1.9, size = 22): Draw =>
  function strokeGlyph(color) {
    return <Icon size={size} strokeWidth={strokeWidth} color={color} />;
  };

const symbol = (name: GlyphName, size = 22): Draw =>
  function symbolGlyph(color) {
    return <MIcon name={name} size={size} color={color} />;
  };

/**
 * `notice-error` ignores the colour it is given and stays in `LIGHT.danger` on a pill of any tone.
 */
const GLYPHS: Record<CapsuleGlyphName, Draw> = {
  close: stroke(IconClose, 2.2, 20),
  inbox: stroke(IconInbox),
  auto: symbol('autoStories'),
  'notice-success': stroke(IconCheck, 2.6),
  'notice-error': () => stroke(IconInfo, 2)(LIGHT.danger),
  'notice-info': stroke(IconInbox),
  scan: stroke(IconScanWide),
  inventory: stroke(IconArchiveBox),
  refresh: stroke(IconRefresh, 2.2),
  plus: stroke(IconPlus, 2.2),
  camera: stroke(IconCamera),
  check: stroke(IconCheck, 2.4),
  back: stroke(IconChevronLeft, 2.2),
  book: stroke(IconBookOpen),
  next: stroke(IconChevronRight, 2.2),
  share: stroke(IconShare, 2),
  wechat: stroke(IconWeChat),
  cart: stroke(IconCart),
  down: stroke(IconChevronDown, 2.2),
  up: symbol('expandLess', 24),
  hourglass: symbol('hourglassEmpty'),
  timer: symbol('timer'),
  star: symbol('star'),
  follow: symbol('autoStories'),
  playlist: symbol('playlistAdd'),
  swap: symbol('swapHoriz'),
  tune: symbol('tune'),
  remove: symbol('delete'),
  newsstand: symbol('newsstand'),
  logout: symbol('logout'),
  save: symbol('save'),
  set: symbol('libraryBooks'),
};

/**
 * Taken from the table, so a new entry is listed here without another edit.
 */
export const CAPSULE_GLYPHS = Object.keys(GLYPHS) as CapsuleGlyphName[];

/**
 * A name that the table lacks at run time draws nothing instead of throwing.
 */
export const CapsuleGlyph = ({ name, color }: { name: CapsuleGlyphName; color: string }) =>
  GLYPHS[name]?.(color) ?? null;

/**
 * Reads `GLYPHS` while the module loads, so it has to stand below that table.
 */
const SEG_ICONS: Record<SegIconName | 'inbox', Draw> = {
  inbox: GLYPHS.inbox,
  busy: stroke(IconRefresh, 2.2),
  refresh: stroke(IconRefresh, 2.2, 20),
  edit: stroke(IconPencil, 2, 19),
  plus: stroke(IconPlus, 2.2, 20),
  delete: symbol('delete', 21),
  confirm: GLYPHS.camera,
  close: stroke(IconClose, 2.2, 18),
};

/**
 * Unlike `CapsuleGlyph`, this has no fallback: a name outside the table throws.
 */
export const SegIcon = ({ seg, color }: { seg: SegIconName | 'inbox'; color: string }) =>
  SEG_ICONS[seg](color);
