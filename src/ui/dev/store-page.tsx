import { callStore } from './store-calls';

/** Lets a browser test call the functions of `src/store`, as they run in a browser. */
export function StorePage() {
  Object.assign(globalThis, { callStore });
  return null;
}
