import { listenerSet } from '@/lib/signal';

import { readStack, type Stack } from './stack';

/** A notification was followed: the inbox opens once the user is back from its page. */
interface InboxReturnArm {
  /** The pages that lay there before. */
  origin: Set<string>;
  /** The page that the notification opened, once seen. */
  target: string | null;
  at: number;
}

/** A page that has not opened by then is not coming. */
const TARGET_WITHIN_MS = 2000;
const MOST_ARMS = 7;

let arms: InboxReturnArm[] = [];
const requests = listenerSet();

const keysOf = (stack: Stack) => new Set(stack.routes.map(({ key }) => key));

/** Called before the notification's page is pushed. */
export function armInboxReturn(): void {
  const stack = readStack();
  if (stack) armFrom(stack);
}

export function armFrom(stack: Stack, at = Date.now()): void {
  const seen = arms.filter(({ target }) => target).slice(-MOST_ARMS);
  arms = [...seen, { origin: keysOf(stack), target: null, at }];
}

/** Told of every change of the stack; answers the page that the user has come back to. */
export function noteStack(stack: Stack, now = Date.now()): string | null {
  const focused = stack.focused.key;
  const keys = keysOf(stack);
  let isBack = false;
  arms = arms.filter((arm) => {
    if (arm.target) {
      if (keys.has(arm.target)) return true;
      isBack ||= arm.origin.has(focused);
      return false;
    }
    if (now - arm.at > TARGET_WITHIN_MS) return false;
    if (!arm.origin.has(focused)) arm.target = focused;
    return true;
  });
  return isBack ? focused : null;
}

export const resetInboxReturn = (): void => void (arms = []);

/** The user is back from a web page that a notification had opened. */
export const requestInboxReturn = requests.call;
export const onInboxReturnRequest = requests.add;
