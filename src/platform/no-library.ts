/**
 * Thrown when a browser's tab can't open the family's library, the database file.
 *
 * - `elsewhere`: another tab has it open, and only one at a time can.
 * - `asleep`: another tab has it open, was asked to let go of it, and didn't react.
 * - `insecure`: the page came without https. Browsers then store nothing, unless the service runs
 *   on the same machine.
 */
export class NoLibrary extends Error {
  constructor(readonly why: 'elsewhere' | 'asleep' | 'insecure') {
    super(`the library is ${why}`);
  }
}
