/**
 * Runs the task once the change that was just made is on the screen. Returns a function that
 * cancels the task.
 */
export function whenDrawn(task: () => void): () => void {
  let timer: ReturnType<typeof setTimeout>;
  // The first frame draws the change, by the second it is on the screen. The task follows that
  // frame, rather than making it longer.
  let frame = requestAnimationFrame(() => {
    frame = requestAnimationFrame(() => {
      timer = setTimeout(task, 0);
    });
  });
  return () => {
    cancelAnimationFrame(frame);
    clearTimeout(timer);
  };
}
