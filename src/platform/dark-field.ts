/** A phone draws no ring of its own around a field. */
export const darkField = {};
