/** Empty, since phones draw no ring around a field that has the focus. */
export const darkField = {};
