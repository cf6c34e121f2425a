/** Will ask whether a book that was just looked at goes on the shelf. */
export const ShelfAskHost = () => null;
