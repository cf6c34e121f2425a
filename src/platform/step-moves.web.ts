import { type MoveBy } from './step-moves';

export type { MoveBy } from './step-moves';

/** In a browser, the arrow keys move what the handle drags. */
export const stepMoves = (move: MoveBy) =>
  ({
    tabIndex: 0,
    onKeyDown(event: KeyboardEvent) {
      const steps = { ArrowUp: -1, ArrowDown: 1 }[event.key] as -1 | 1 | undefined;
      if (!steps) return;
      event.preventDefault();
      move(steps);
    },
  }) as object;
