/*
 * Plays whole touches on a mark board and compares the marks that are left. The tests cover which
 * touches draw, take hold of or drop a mark, and what undo and cancel bring back.
 */
import { markBoard, type MarkTool } from './marks';

const RED = '#D64545';

function board() {
  const marks = markBoard();
  // Plays one touch from start to end. Here dx and dy count from where the touch began, and the
  // answer is whether it took hold of a mark.
  const stroke = (type: MarkTool, x: number, y: number, dx: number, dy: number) => {
    marks.start({ x, y }, type, RED);
    marks.move(dx, dy);
    return marks.end();
  };
  const drawn = () =>
    marks.drawing.get().marks.map(({ type, x1, y1, x2, y2 }) => [type, x1, y1, x2, y2]);
  return { ...marks, stroke, drawn };
}

test('strokes become marks, which can be taken hold of by their lines', () => {
  const { stroke, drawn, write, drawing } = board();
  // Exactly 12 long, and a stroke has to be longer than that to stay.
  stroke('box', 10, 10, 12, 0);
  expect(drawn()).toEqual([]);
  stroke('box', 10, 10, 200, 200);
  // A stroke that begins inside the box draws a new mark…
  expect(stroke('arrow', 60, 110, 100, 0)).toBe(false);
  // …but one that begins on the box's side, on the arrow or on the text takes hold of that mark.
  expect(stroke('arrow', 21, 110, 5, 0)).toBe(true);
  // Starts 15 below the arrow's line, within its reach of 16. The chosen tool plays no part once a
  // mark is hit.
  expect(stroke('text', 100, 125, 0, -10)).toBe(true);
  write('  ', { x: 300, y: 300 }, RED);
  write(' here ', { x: 300, y: 300 }, RED);
  expect(stroke('box', 355, 330, 0, 0)).toBe(true);
  expect(drawing.get().selectedId).toBe(drawing.get().marks.at(-1)!.id);
  expect(drawn()).toEqual([
    ['box', 15, 10, 215, 210],
    ['arrow', 60, 100, 160, 100],
    ['text', 300, 300, 300, 300],
  ]);
});

test('each change is taken back by itself, the last hundred of them', () => {
  const { stroke, drawn, undo, deleteSelected, cancel, start, move } = board();
  stroke('box', 10, 10, 50, 50);
  // A drag of 3 shifts the box but is too short to count as a change, so no undo step returns to x
  // = 10.
  stroke('box', 10, 30, 3, 0);
  stroke('box', 13, 30, 20, 0);
  deleteSelected();
  expect(drawn()).toEqual([]);
  undo();
  undo();
  expect(drawn()).toEqual([['box', 13, 10, 63, 60]]);
  undo();
  undo();
  expect(drawn()).toEqual([]);
  // The boxes stand 40 apart so that no stroke starts on the one before.
  for (let at = 0; at < 101; at += 1) stroke('box', 10 + 40 * at, 10, 20, 20);
  // The 101st change pushes out the oldest step, the empty drawing, so one box survives.
  for (let at = 0; at < 101; at += 1) undo();
  expect(drawn()).toEqual([['box', 10, 10, 30, 30]]);
  start({ x: 10, y: 15 }, 'box', RED);
  move(40, 40);
  cancel();
  expect(drawn()).toEqual([['box', 10, 10, 30, 30]]);
});
