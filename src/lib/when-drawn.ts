/** Runs the task once the change made now has been seen; returns the way out. */
export function whenDrawn(task: () => void): () => void {
  // The first frame draws the change, by the second it is on the screen.
  let frame = requestAnimationFrame(() => {
    frame = requestAnimationFrame(task);
  });
  return () => cancelAnimationFrame(frame);
}
