import { signal, useSignal } from '@/lib/signal';

/** The pages, by their route keys, over which the inbox is open. */
const open = signal<ReadonlySet<string>>(new Set());
/** The page in front. */
let focused: string | null = null;

/** An entry that opens a page has to do so within this time, or the inbox closes after all. */
const COVERED_WITHIN_MS = 800;
let expected: { key: string; timer: ReturnType<typeof setTimeout> } | null = null;

function keepOpen(keeps: (key: string) => boolean): void {
  const left = [...open.get()].filter(keeps);
  if (left.length < open.get().size) open.set(new Set(left));
}

function endExpectation(): string | null {
  const key = expected?.key ?? null;
  clearTimeout(expected?.timer);
  expected = null;
  return key;
}

export const inboxOpenOn = (key: string): boolean => open.get().has(key);
export const useInboxOpenOn = (key: string): boolean => useSignal(open).has(key);
export const useAnyInboxOpen = (): boolean => useSignal(open).size > 0;

export function openInboxOn(key: string): void {
  if (!inboxOpenOn(key)) open.set(new Set([...open.get(), key]));
}

export function closeInboxOn(key: string): void {
  if (expected?.key === key) endExpectation();
  keepOpen((other) => other !== key);
}

export const focusedInboxHost = (): string | null => focused;

export function markInboxHostFocused(key: string): () => void {
  focused = key;
  return () => {
    if (focused === key) focused = null;
  };
}

/** Keeps the inbox open below a page that is about to open. If none opens, the inbox closes. */
export function expectInboxCover(key: string): void {
  endExpectation();
  const miss = () => {
    expected = null;
    keepOpen((other) => other !== key);
  };
  expected = { key, timer: setTimeout(miss, COVERED_WITHIN_MS) };
}

/** Must be called after every change of the navigation stack. A closed page loses its inbox. */
export function noteInboxHostStack(keys: ReadonlySet<string>, focusedKey: string): void {
  const uncovered = endExpectation() === focusedKey ? focusedKey : null;
  keepOpen((key) => keys.has(key) && key !== uncovered);
}

export function resetInboxHosts(): void {
  endExpectation();
  focused = null;
  open.set(new Set());
}
