import { inTurn } from './in-turn';
import { scopeGuard } from './scope';
import { signal, useSignal } from './signal';

type Change<T> = (told: T) => T;

interface State<T> {
  answer: T | null;
  /** What the answer can't know of: it was asked for before that was saved. */
  saved: { change: Change<T>; at: number }[];
  saving: Change<T>[];
}

const changed = <T extends object>({ saved, saving }: State<T>, told: T | null): T | null =>
  told && [...saved.map(({ change }) => change), ...saving].reduce<T>((was, to) => to(was), told);

/**
 * What the service tells, for pages on which it can be changed. An answer tells what held when it was
 * asked for: what has been chosen since goes over it, until the service refuses it.
 */
export function answered<T extends object>() {
  const state = signal<State<T>>({ answer: null, saved: [], saving: [] });
  const set = (part: Partial<State<T>>) => state.set({ ...state.get(), ...part });
  const inOrder = inTurn();
  let now = 0;
  let newest = 0;

  /** For what the service has done already. */
  const patch = (change: Change<T>) =>
    set({ saved: [...state.get().saved, { change, at: ++now }] });

  return {
    state,
    get: () => changed(state.get(), state.get().answer),
    patch,
    /** Call it right before a question, and what it returns with the answer: false if a later one was quicker. */
    ask() {
      const asked = ++now;
      return (answer: T): boolean => {
        if (asked < newest) return false;
        newest = asked;
        set({ answer, saved: state.get().saved.filter(({ at }) => at > asked) });
        return true;
      };
    },
    /** Shows a choice at once, and saves it after those before it, unless the family changes meanwhile. */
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

export type Answered<T extends object> = ReturnType<typeof answered<T>>;

/** Until there is an answer, what the phone remembers stands in for it. */
export function useAnswered<T extends object>(of: Answered<T>, remembered: T | null = null) {
  const state = useSignal(of.state);
  return changed(state, state.answer ?? remembered);
}
