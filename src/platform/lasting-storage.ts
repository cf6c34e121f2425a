/** A phone never clears what its apps keep. */
export const keepStorage = async (): Promise<void> => {};
