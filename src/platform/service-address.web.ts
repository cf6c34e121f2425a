/** The browser gets the app from its service. */
export const serviceAddress = `${window.location.origin}/api`;
