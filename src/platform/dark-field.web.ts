/** On a dark page, a browser in light colours would put a white ring around a field with the focus. */
export const darkField = { colorScheme: 'dark' } as object;
