/** Nobody listens, also when a notice outlasts its test. */
export const announce = (_text: string): void => {};
