const EVERY_MS = 8000;
const MOST_MS = 60_000;

/** How a load has ended: the import's status, or null when it failed. */
type Outcome = string | null;

/**
 * Loads the import again and again until it is done, and less often while loading fails. `before`
 * returns the status that was last shown, which stays valid after a failed load.
 */
export function startPoll(load: () => Promise<Outcome>, before: () => Outcome) {
  let failures = 0;
  let timer: ReturnType<typeof setTimeout> | null = null;
  let loading = false;
  let ended = false;

  const tick = async () => {
    timer = null;
    loading = true;
    const status = await load();
    loading = false;
    if (ended) return;
    failures = status === null ? failures + 1 : 0;
    if ((status ?? before()) !== 'running') return;
    timer = setTimeout(() => void tick(), Math.min(EVERY_MS * 2 ** failures, MOST_MS));
  };
  void tick();

  return {
    /** Call this when the import may be running again. */
    poke() {
      if (!ended && !loading && timer === null) void tick();
    },
    end() {
      ended = true;
      if (timer !== null) clearTimeout(timer);
    },
  };
}
