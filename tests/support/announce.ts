/** Does nothing: tests have no screen reader, and a notice may come after its test has ended. */
export const announce = (_text: string): void => {};
