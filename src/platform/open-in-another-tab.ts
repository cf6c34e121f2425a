/**
 * The database file serves one tab at a time; the others are told so. One that is asleep doesn't hear
 * that it should let go.
 */
export class OpenInAnotherTab extends Error {
  constructor(readonly why: 'elsewhere' | 'asleep') {
    super(`the library is ${why}`);
  }
}
