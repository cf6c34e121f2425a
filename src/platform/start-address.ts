/** The phone's router passes on the link that started the app. */
export const redirectStart = (_redirect: (path: string) => string): void => {};
