import { listenerSet } from '@/lib/signal';

import { readStack, type Stack } from './stack';

/** The user has followed a notification. Once they are back from its page, the inbox opens. */
interface InboxReturnArm {
  /** The pages that were open before. */
  origin: Set<string>;
  /** The page that the notification has opened. Null until it is in front. */
  target: string | null;
  at: number;
}

/** A notification's page that hasn't opened within this time is not coming. */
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

/**
 * To be called after every change of the stack. Returns the page in front if the user has come back
 * to it from a notification's page, otherwise null.
 */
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

/** To be called when the user is back from a web page that a notification has opened. */
export const requestInboxReturn = requests.call;
export const onInboxReturnRequest = requests.add;
