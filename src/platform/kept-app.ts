/** Does nothing: a phone has the whole app from the start. */
export const keepApp = async (_rest: () => Promise<unknown>): Promise<void> => {};
