import { inTurn } from './in-turn';
import { scopeGuard } from './scope';
import { signal, useSignal } from './signal';

type Change<T> = (told: T) => T;

interface State<T> {
  answer: T | null;
  /**
   * Changes that were saved after the present answer was asked for, so it may not contain them yet.
   */
  saved: { change: Change<T>; at: number }[];
  saving: Change<T>[];
}

const changed = <T extends object>({ saved, saving }: State<T>, told: T | null): T | null =>
  told && [...saved.map(({ change }) => change), ...saving].reduce<T>((was, to) => to(was), told);

/**
 * Holds an answer of the service for pages that can also change it. An answer shows what was true
 * when it was asked for, so all choices that the user has made since are laid over it. A choice
 * that the service refuses is taken back.
 */
export function answered<T extends object>() {
  const state = signal<State<T>>({ answer: null, saved: [], saving: [] });
  const set = (part: Partial<State<T>>) => state.set({ ...state.get(), ...part });
  const inOrder = inTurn();
  let now = 0;
  let newest = 0;

  /** For a change that the service has made already. */
  const patch = (change: Change<T>) =>
    set({ saved: [...state.get().saved, { change, at: ++now }] });

  return {
    state,
    get: () => changed(state.get(), state.get().answer),
    patch,
    /**
     * Call this right before asking the service, and call the function that it returns with the
     * answer. That function ignores the answer and returns false if a later question was answered
     * first.
     */
    ask() {
      const asked = ++now;
      return (answer: T): boolean => {
        if (asked < newest) return false;
        newest = asked;
        set({ answer, saved: state.get().saved.filter(({ at }) => at > asked) });
        return true;
      };
    },
    /**
     * Shows a choice at once, and saves it after all earlier ones. If the phone changes to another
     * family before its turn comes, it isn't saved.
     */
    async choose<A>(change: Change<T>, save: () => Promise<A>): Promise<A> {
      const step = scopeGuard();
      set({ saving: [...state.get().saving, change] });
      try {
        const answer = await inOrder(() => step(Promise.resolve()).then(() => step(save())));
        patch(change);
        return answer;
      } finally {
        set({ saving: state.get().saving.filter((one) => one !== change) });
      }
    },
    forget() {
      newest = ++now;
      state.set({ answer: null, saved: [], saving: [] });
    },
  };
}

type Answered<T extends object> = ReturnType<typeof answered<T>>;

/** Shows `remembered`, what the phone knows from before, until the service has answered. */
export function useAnswered<T extends object>(of: Answered<T>, remembered: T | null = null) {
  const state = useSignal(of.state);
  return changed(state, state.answer ?? remembered);
}
