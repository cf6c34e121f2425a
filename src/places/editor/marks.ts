import { LIGHT, WHITE } from '@/constants/palette';
import { clamp } from '@/lib/clamp';
import { signal } from '@/lib/signal';

export type MarkTool = 'arrow' | 'box' | 'text';

export const MARK_COLORS = [LIGHT.accent, WHITE, LIGHT.ink, '#D64545'] as const;

export interface Point {
  x: number;
  y: number;
}

/** Measured in pixels of the photo as it is shown. The two points of a text are the same. */
export interface PhotoMark {
  id: number;
  type: MarkTool;
  color: string;
  x1: number;
  y1: number;
  x2: number;
  y2: number;
  text: string;
}

export interface Drawing {
  marks: PhotoMark[];
  /** The stroke under the finger. */
  draft: PhotoMark | null;
  selectedId: number | null;
}

const EMPTY: Drawing = { marks: [], draft: null, selectedId: null };

const MOST_UNDO = 100;
const SHORTEST_STROKE = 12;
const STILL = 3;

function distanceToArrow({ x1, y1, x2, y2 }: PhotoMark, { x, y }: Point): number {
  const [dx, dy] = [x2 - x1, y2 - y1];
  const squared = dx * dx + dy * dy;
  const along = squared && clamp(((x - x1) * dx + (y - y1) * dy) / squared, 0, 1);
  return Math.hypot(x - x1 - along * dx, y - y1 - along * dy);
}

function isHit(mark: PhotoMark, { x, y }: Point): boolean {
  const { type, x1, y1, x2, y2 } = mark;
  if (type === 'text') return Math.abs(x - x1) < 60 && y > y1 - 14 && y < y1 + 32;
  if (type === 'arrow') return distanceToArrow(mark, { x, y }) < 16;
  const beyond = (value: number, a: number, b: number) =>
    value < Math.min(a, b) - 12 || value > Math.max(a, b) + 12;
  if (beyond(x, x1, x2) || beyond(y, y1, y2)) return false;
  // Only the box's sides are hit. Otherwise nothing could be drawn inside a large box.
  return Math.min(...[x - x1, x - x2, y - y1, y - y2].map(Math.abs)) < 14;
}

/** The mark at this point. Where several overlap, it is the one that was drawn last. */
export const hitTest = (marks: PhotoMark[], at: Point): PhotoMark | null =>
  marks.findLast((mark) => isHit(mark, at)) ?? null;

/** The marks that the user draws, moves and deletes on a photo. Changes can be undone. */
export function markBoard() {
  const drawing = signal(EMPTY);
  let undoable: PhotoMark[][] = [];
  let lastId = 0;
  let start: Point = { x: 0, y: 0 };
  let drag: { mark: PhotoMark; before: PhotoMark[]; moved: boolean } | null = null;

  const change = (to: Partial<Drawing>) => drawing.set({ ...drawing.get(), ...to });
  const remember = (marks: PhotoMark[]) => {
    undoable = [...undoable, marks].slice(-MOST_UNDO);
  };
  const edit = (marks: PhotoMark[], selectedId = drawing.get().selectedId) => {
    remember(drawing.get().marks);
    change({ marks, selectedId });
  };

  return {
    drawing,
    start(at: Point, type: MarkTool, color: string) {
      start = at;
      const { marks } = drawing.get();
      const mark = hitTest(marks, at);
      drag = mark && { mark, before: marks, moved: false };
      const { x, y } = at;
      const draws = !mark && type !== 'text';
      const draft = draws
        ? { id: ++lastId, type, color, x1: x, y1: y, x2: x, y2: y, text: '' }
        : null;
      change({ selectedId: mark?.id ?? null, draft });
    },
    move(dx: number, dy: number) {
      const { marks, draft } = drawing.get();
      if (drag) {
        const { mark } = drag;
        drag.moved ||= Math.hypot(dx, dy) > STILL;
        const { x1, y1, x2, y2 } = mark;
        const moved = { ...mark, x1: x1 + dx, y1: y1 + dy, x2: x2 + dx, y2: y2 + dy };
        change({ marks: marks.map((one) => (one.id === mark.id ? moved : one)) });
      } else if (draft) {
        change({ draft: { ...draft, x2: start.x + dx, y2: start.y + dy } });
      }
    },
    /** Answers whether the finger took hold of a mark. */
    end(): boolean {
      const { marks, draft } = drawing.get();
      const held = drag;
      drag = null;
      change({ draft: null });
      if (held?.moved) remember(held.before);
      if (draft && Math.hypot(draft.x2 - draft.x1, draft.y2 - draft.y1) > SHORTEST_STROKE) {
        edit([...marks, draft]);
      }
      return !!held;
    },
    /** Called when the system takes the touch away. Drops the stroke, or puts a moved mark back. */
    cancel() {
      if (drag) change({ marks: drag.before });
      drag = null;
      change({ draft: null });
    },
    write(text: string, { x, y }: Point, color: string) {
      const trimmed = text.trim();
      if (!trimmed) return;
      const mark = { type: 'text' as const, color, x1: x, y1: y, x2: x, y2: y, text: trimmed };
      edit([...drawing.get().marks, { id: ++lastId, ...mark }]);
    },
    deleteSelected() {
      const { marks, selectedId } = drawing.get();
      edit(
        marks.filter(({ id }) => id !== selectedId),
        null,
      );
    },
    undo() {
      const marks = undoable.pop();
      if (marks) change({ marks, selectedId: null });
    },
    deselect: () => change({ selectedId: null }),
    clear() {
      undoable = [];
      drag = null;
      drawing.set(EMPTY);
    },
  };
}

export type MarkBoard = ReturnType<typeof markBoard>;
