import { type EdgeInsets } from 'react-native-safe-area-context';

/** Between a camera page's title and its cover frame. */
export const COVER_FRAME_TOP = 20;

const COVER_HEIGHT = 1.45;

interface Window {
  width: number;
  height: number;
}

interface Page {
  /** The camera's part of the page while barcodes are read. */
  stage: { least: number; part: number; below: number; most: number };
  /** How long the scan line takes from one end of the frame to the other. */
  sweepMs: number;
}

export const SCAN_PAGE: Page = {
  stage: { least: 300, part: 0.54, below: 372, most: 560 },
  sweepMs: 1800,
};
/** The camera's picture is smaller here, to leave room for the offer of a whole set. */
export const OFFER_PAGE: Page = { ...SCAN_PAGE, stage: { ...SCAN_PAGE.stage, below: 456 } };
export const AWAY_PAGE: Page = {
  stage: { least: 280, part: 0.48, below: 400, most: 520 },
  sweepMs: 1600,
};

export const pageInsets = ({ top, bottom }: Pick<EdgeInsets, 'top' | 'bottom'>) => ({
  top: Math.max(top, 54),
  bottom: Math.max(bottom, 16) + 18,
});

/** In a low window the picture fills the left half, since the controls stand beside it. */
export const halfOf = ({ width, height }: Window) => ({ width: width / 2, height });

export function stageHeight({ height }: Window, { stage }: Page): number {
  const wanted = Math.min(Math.round(stage.part * height), height - stage.below, stage.most);
  return Math.max(wanted, stage.least);
}

const LEAST_FRAME = 112;
const frameRoom = (stage: number, top: number) => stage - top - 200;

export const barcodeFrame = ({ width }: Window, stage: number, top: number) => ({
  width: Math.min(width - 104, 292),
  height: Math.max(LEAST_FRAME, Math.min(176, frameRoom(stage, top))),
});

/** Whether the text under the title fits above the frame when that has its least height. */
export const hasSecondLine = (stage: number, top: number) => frameRoom(stage, top) >= LEAST_FRAME;

/** As large as a cover can be in the `room` that the page leaves it. */
export function coverFrame({ width: window }: Window, room: number) {
  const width = Math.min(window - 48, 420);
  const height = Math.max(150, Math.min(Math.round(COVER_HEIGHT * width), Math.round(room)));
  return { width, height };
}

/** The sizes of the strip, on which the cards of the shots stand side by side. */
export const STRIP = { side: 22, gap: 8, chip: 70 };

/** How many cards on the strip are in sight: the newest, unless the user scrolls back. */
export function shotsInSight({ width }: Window, doneCount: number): number {
  const { side, gap, chip } = STRIP;
  const room = width - 2 * side - (doneCount > 0 ? chip + gap : 0);
  return Math.round((room + gap) / (chip + gap));
}
