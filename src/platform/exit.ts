/** Ends the app. Null where an app can't do so, which is everywhere but on Android. */
export const exitApp: (() => void) | null = null;
