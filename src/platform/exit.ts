/** Only some phones let an app end itself. */
export const exitApp: (() => void) | null = null;
