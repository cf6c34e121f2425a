import { callStore } from './store-calls';

/** Lets a browser test call the store as it runs in a browser. */
export function StorePage() {
  Object.assign(globalThis, { callStore });
  return null;
}
