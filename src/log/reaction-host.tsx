/** Will ask how the child liked the book that was just read. */
export const ReactionHost = () => null;
