/** Resolves once the system's camera or album has left the screen. Only iPhones need the time. */
export const pickerLeaves = async (): Promise<void> => undefined;
