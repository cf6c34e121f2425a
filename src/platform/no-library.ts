/**
 * Why a browser gives this tab no library. The database file serves one tab at a time, and one that is
 * asleep doesn't hear that it should let go. Without https nothing is kept at all, unless the service
 * runs on the same machine.
 */
export class NoLibrary extends Error {
  constructor(readonly why: 'elsewhere' | 'asleep' | 'insecure') {
    super(`the library is ${why}`);
  }
}
